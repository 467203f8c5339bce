#pragma once

#include "notices/ProgressNotice.h"

/// A box has put something into the piggy bank.
class PiggyBankNotifData final : public GolfNotification::ProgressData {
public:
    PiggyBankNotifData(int before, int now, int total)
        : ProgressData(GolfNotification::NotificationType::PiggyBankProgress, static_cast<std::uint32_t>(before),
                       static_cast<std::uint32_t>(now), static_cast<std::uint32_t>(total)) {}
};

class UIPiggyBankProgressNotice final : public GolfNotification::ProgressNotice {
protected:
    void Fill(const GolfNotification::ProgressData&) override {}
};
