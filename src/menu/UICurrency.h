#pragma once

#include "engine/canvas/RectPlace.h"
#include "menu/CurrencyAnimation.h"

class UICurrencyFeedback;

/// One coin or gem on its way: it pops up, drifts a little aside, and is drawn into its goal along an arc.
class UICurrency final : public Component {
public:
    using CurrencyTypes = UICurrencyAnimationData::CurrencyTypes;
    static constexpr Vector3 startScale{1.7f, 1.7f, 1.7f}, gemScale{2, 2, 2}, destScale{1.2f, 1.2f, 1.2f};

    CurrencyAnimation AnimationData;  // the flight that it belongs to
    CurrencyTypes type = UICurrencyAnimationData::Soft;
    Vector3 destination;              // in the world
    bool IgnoreHeaderUpdate = false;  // its arrival brings the counter to the flight's end

    void Setup(CurrencyTypes kind, UICurrencyFeedback& owner, const Vector3& spawnPosition, const CurrencyAnimation& data);
    bool IsHardCurrency() const { return type == UICurrencyAnimationData::Hard; }

    void OnFrame() override;

private:
    void MoveTo(const Vector3& position);

    Ref<UICurrencyFeedback> currencyFeedback;
    float speed = 0, speedCurrent = 0;
    Vector3 firstDestination;
    bool reachedFirstDestination = false;
};
