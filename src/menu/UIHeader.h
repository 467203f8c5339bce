#pragma once

#include <map>
#include <string>

#include "config/RoomsAbove.h"
#include "config/player/CostData.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/data/Enumeration.h"
#include "menu/CurrencyAnimation.h"
#include "ui/screens/UIObject.h"

/// The bar at the top of the menu pages: coins, gems, the page's title, options and news.
///
/// Its counters show the player's balances. They count down by themselves when something is paid, and up while coins and gems fly in;
/// after any other change of a balance, whoever made it calls UpdateCurrency.
class UIHeader final : public UISharedObject, public IBalanceBar {
public:
    enum class Layout { AllButtons, ShowPageName, ShowPageNameAndIcon, HideNewsfeed, HideAll };

    Ref<ImageView> HardCurrencyIcon, SoftCurrencyIcon;
    Ref<Text> SoftCurrencyText, HardCurrencyText;
    Ref<Text> PageDescriptionText;
    Ref<ImageView> PageDescriptionIcon;
    Ref<SceneObject> OptionsElement, PageDescriptionElement, PageDescriptionIconConainer, NewsCurrencyButton;
    Ref<SceneObject> SoftCurrencyPlusButton, HardCurrencyPlusButton;
    Ref<ClipPlayer> SoftCurrencyAnim, HardCurrencyAnim, SoftCurrencyTextAnim, HardCurrencyTextAnim;
    Ref<RectPlace> rootRectTransform;  // what slides out and in
    Ref<Text> tfCoinsSlidingAnim, tfGemsSlidingAnim;
    Ref<SceneObject> goCoinsSlidingAnim, goGemsSlidingAnim;

    void UpdateCurrency();
    static std::string SetSoftText(uint64_t value);

    // Looks
    void SetupLayout(Layout layout);
    /// A text that is translated already.
    void SetPageDescriptionText(const std::string& title);
    void SetPageDescriptionIcon(Sprite* icon);
    /// For a screen that covers another one and gives back what it found.
    struct Look {
        bool isShown = false;
        Layout layout = Layout::HideAll;
        std::string title;
    };
    Look GetLook() const { return {IsShown(), layout, PageDescriptionText->GetText()}; }
    void Restore(const Look& look);
    /// The buttons beside the balances, which lead to the shop. They aren't there without one.
    void EnableSoftCurrencyButton(bool on);
    void EnableHardCurrencyButton(bool on);
    void EnableCurrencyButtons(bool on);
    /// A gain that slides out below the counters; 0 shows nothing.
    void PlaySlidingTextFeedback(int coinsAmount, int gemsAmount);

    // In and out of the picture
    /// In this layer, while something flies into it: the shade of a popup would lie over it. It can't be touched there. 0 puts it back.
    void StandAbovePopups(int offset);
    void SetHeaderOutOfScreen();
    void ResetHeaderOutOfScreen();
    void StartShowingHeader() { anchorY = ShownY; }
    void StartHidingHeader() { anchorY = HiddenY; }

    // Counting down; while it is hidden nothing happens
    void RemoveSoftCurrency(uint64_t initialValue, uint64_t finalValue) override;
    void RemoveHardCurrency(uint64_t initialValue, uint64_t finalValue) override;

    // Flights of coins and gems, see UICurrencyFeedback
    /// In the world, with the bar in its place.
    const Vector3& GetSoftCurrencyPosition() const { return softCurrencyPosForCurrencyFeedback; }
    const Vector3& GetHardCurrencyPosition() const { return hardCurrencyPosForCurrencyFeedback; }
    void SetupCurrencyAnim(const CurrencyAnimation& data);
    /// One of its sprites is there. With `ignoreTextupdate` the counter jumps to the flight's end.
    void AddSoftCurrencyOnArrive(const CurrencyAnimation& data, bool ignoreTextupdate);
    void AddHardCurrencyOnArrive(const CurrencyAnimation& data, bool ignoreTextupdate);
    /// Takes the flight screen away when nothing flies any more.
    void ResetAnims();
    /// The sprites of a flight, or of all, won't arrive any more: the counters show what they would have brought.
    void FinishCurrencyAnim(const CurrencyAnimation& data);
    void FinishCurrencyAnims();

    /// "SoftCurrency", "HardCurrency", "Pom" or "Promo": the one way to open the shop at a section.
    void GoToShopSection(const std::string& sectionName);
    /// To the section that sells it: the player hasn't enough.
    void GoToShopFor(CostData::CurrencyTypes currency);

    void Signal_OnBtSoftRelease();
    void Signal_OnBtHardRelease();
    void Signal_OnBtOptionRelease();

    void OnWake() override;
    void OnFrame() override;
    void InvokeShowStart() override;

protected:
    void Show() override;

private:
    static constexpr float ShownY = 134, HiddenY = 384, OutOfScreenY = 400;

    /// What differs between the two counters.
    struct Counter {
        Text& label;
        ClipPlayer &bounce, &pop;
        std::string (*write)(uint64_t value);
        uint64_t& shown;
        void Show(uint64_t value) const {
            shown = value;
            label.SetText(write(value));
        }
    };
    Counter Soft();
    Counter Hard();
    Counter CounterOf(UICurrencyAnimationData::CurrencyTypes currency) {
        return currency == UICurrencyAnimationData::Soft ? Soft() : Hard();
    }

    void PlaceAt(float y);
    void OpenShopFromBar(const std::string& section);
    void Arrive(const Counter& counter, UICurrencyAnimationData& data, bool jumps);
    static void CountUpTo(const Counter& counter, const UICurrencyAnimationData& data, uint64_t value);
    void Remove(UICurrencyAnimationData::CurrencyTypes currency, uint64_t initialValue, uint64_t finalValue);
    Routine CountDown(UICurrencyAnimationData::CurrencyTypes currency, uint64_t initialValue, uint64_t finalValue);

    Layout layout = Layout::HideAll;
    float anchorY = ShownY;
    Vector3 hardCurrencyPosForCurrencyFeedback, softCurrencyPosForCurrencyFeedback;
    bool shouldPlayCoinsSound = true;
    std::map<int, CurrencyAnimation> activeAnims;
    // By currency
    uint64_t shown[2] = {};
    RoutineHandle countingDown[2];  // payments
};
