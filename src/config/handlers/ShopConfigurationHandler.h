#pragma once

#include <string>
#include <vector>

#include "config/document/ConfigurationABTestValue.h"
#include "config/handlers/ConfigHandler.h"

struct CustomizationItemConfig;
struct ProductData;

/// One section of the shop with its products.
struct ShopSectionConfig {
    std::string SectionName, SectionDescription;  // text keys
    std::string SectionID;
    std::string SectionTemplateName, ItemTemplateName;
    float ForceSize = 456, SpaceBelow = 0;
    bool ShowInPage = true, ShowInPopup = false;
    std::vector<const ProductData*> Purchases;  // in the order of the catalog
    ConfigurationABTestValue ShopRevampAbTest;
    bool ShopRevampAbTestDefaultValue = false;

    bool ShouldExist() const;
};

class ShopConfigurationHandler final : public ConfigHandler {
public:
    /// In the order of the sheet, those of other A/B groups among them.
    std::vector<ShopSectionConfig> ShopSectionsList;
    /// Those that exist for this player. Ask when a session has begun: only then the groups are known.
    std::vector<const ShopSectionConfig*> SectionsOfPlayer() const;

    void OnConfigFileProcessed() override;
};

/// One section of the player's equipment, with the items of one group.
struct EquipmentsSectionConfig {
    int ID = 0;
    std::string SectionName, SectionDescription;
    std::string SectionID;  // the group's tag with a capital
    std::string SectionTemplateName, ItemTemplateName;
    float SpaceBelow = 0, ForceSize = 0;
    std::vector<const CustomizationItemConfig*> ItemsDatas;

    std::string ToString() const;
};

class EquipmentsConfigurationHandler final : public ConfigHandler {
public:
    std::vector<EquipmentsSectionConfig> EquipmentsSections;

    void OnConfigFileProcessed() override;
};
