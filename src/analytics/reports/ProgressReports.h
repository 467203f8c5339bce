/*
 * Declares the component that reports progress, boxes and time spent on the customization tabs;
 * handlers that keep nothing between events are static, the others share the stored visit.
 */
#pragma once

#include <optional>

#include "config/BoxCategory.h"
#include "config/player/BoxItem.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/objects/Component.h"

class Achievement;

/// What players reach, get and put on.
class ProgressReports final : public Component {
public:
    void OnStart() override;

private:
    static void OnAchievementCompleted(const Achievement& achievement, int level);
    static void OnAchievementCollected(const Achievement& achievement, int level);
    static void OnSeasonRankUp();
    static void OnStarterKitActivation(int kit, int activations);
    static void OnChestOpened(BoxCategory category, const Prizes& contents, bool isAnother);

    void OnCustomizationEnter(UICustomizationTabsPage::CustomizationTabs tab);
    void OnCustomizationTabChange(UICustomizationTabsPage::CustomizationTabs tab);
    void OnCustomizationExit();
    void OnScreenLeft(const std::string& name);

    struct CustomizationData {
        UICustomizationTabsPage::CustomizationTabs CurrentTab;
        std::string Placement;
        double entryTimeStamp = 0;  // on the clock that stands still while the game is paused
    };
    // Empty while no visit is being timed. OnCustomizationEnter fills it even if one is open, and
    // OnCustomizationExit reports and empties it.
    std::optional<CustomizationData> customization;
};
