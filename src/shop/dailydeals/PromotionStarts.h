#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// When promotions with a bubble began, for the player who plays now; remembered on the device.
class PromotionStarts {
public:
    /// Another player may have come.
    void Load();
    void Add(const std::string& promotion);
    void Remove(const std::string& promotion);
    /// Takes out the oldest, and those that aren't `active` any more when it is known which are.
    void CleanUp(const std::vector<std::string>* active);
    /// False while one of them began so recently that daily deals step back.
    bool CanShowDailyDeal() const;

private:
    struct PromoActivationInfo {
        std::string promoId;
        std::uint32_t timestamp = 0;  // seconds since 1970
    };
    void SavePromoTimestamps() const;

    std::vector<PromoActivationInfo> PromoActivationInfoes;
};
