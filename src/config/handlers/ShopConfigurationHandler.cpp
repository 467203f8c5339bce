/*
 * Builds the sections of the shop and of the equipment, and files products and items into them.
 * Both handlers work alike: they read their sheet, keep the first section of each SectionID, then
 * go through a catalog of ConfigurationHandlers::Current() and add a pointer to the fitting
 * section. A product names its section itself, while an item finds it through the tag of its
 * group. The catalogs must be filled before these handlers run, and must outlive the sections that
 * point into them.
 */
#include "config/handlers/ShopConfigurationHandler.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/GolfABTests.h"
#include "config/document/Sheet.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "config/handlers/ProductsDataHandler.h"
#include "core/text/StringUtils.h"

namespace {

/// Null when no section has this id.
template <typename Section>
Section* FindSection(std::vector<Section>& sections, std::string_view id) {
    // The result points into the vector, so use it before another section is added.
    auto found = std::find_if(sections.begin(), sections.end(), [&](const Section& section) { return section.SectionID == id; });
    return found == sections.end() ? nullptr : &*found;
}

template <typename Section>
void AddSection(std::vector<Section>& sections, Section section) {
    // FindSection stops at the first match, so a second section with the same id would never get
    // any products or items.
    if (FindSection(sections, section.SectionID))
        Log::Warning("Section {} stands there twice, the first one counts", section.SectionID);
    else
        sections.push_back(std::move(section));
}

Sheet<ShopSectionConfig> ShopSectionSheet() {
    // The cell "shouldExist" is read into two fields: as an A/B test value for
    // shop_deal_revamp_mixed, and as a plain bool. ShouldExist passes the second as the default
    // when it asks the first.
    return Sheet<ShopSectionConfig>("shopSections", Gate::Range)
        .Column("sectionName", &ShopSectionConfig::SectionName)
        .Column("sectionDescription", &ShopSectionConfig::SectionDescription)
        .Column("sectionID", &ShopSectionConfig::SectionID)
        .Column("sectionTemplateName", &ShopSectionConfig::SectionTemplateName)
        .Column("itemTemplateName", &ShopSectionConfig::ItemTemplateName)
        .Column("showInPopup", &ShopSectionConfig::ShowInPopup)
        .Column("shouldExist", &ShopSectionConfig::ShopRevampAbTest, Name(AbTests::shop_deal_revamp_mixed))
        .Column("shouldExist", &ShopSectionConfig::ShopRevampAbTestDefaultValue);
}

Sheet<EquipmentsSectionConfig> EquipmentsSectionSheet() {
    return Sheet<EquipmentsSectionConfig>("equipmentsSections", Gate::Range)
        .Column("id", &EquipmentsSectionConfig::ID)
        .Column("sectionName", &EquipmentsSectionConfig::SectionName)
        .Column("sectionDescription", &EquipmentsSectionConfig::SectionDescription)
        .Column("sectionID", &EquipmentsSectionConfig::SectionID)
        .Column("sectionTemplateName", &EquipmentsSectionConfig::SectionTemplateName)
        .Column("itemTemplateName", &EquipmentsSectionConfig::ItemTemplateName)
        .Column("spaceBelow", &EquipmentsSectionConfig::SpaceBelow)
        .Column("forceSize", &EquipmentsSectionConfig::ForceSize);
}

}  // namespace

bool ShopSectionConfig::ShouldExist() const {
    // The group is looked up on every call and not kept, so an answer from before the groups were
    // known doesn't stick.
    return ShopRevampAbTest.GetGroupValue(GolfABTests::GetGroupForAbTest(AbTests::shop_deal_revamp_mixed), ShopRevampAbTestDefaultValue);
}

std::vector<const ShopSectionConfig*> ShopConfigurationHandler::SectionsOfPlayer() const {
    // These pointers lead into ShopSectionsList and are void once that list changes.
    std::vector<const ShopSectionConfig*> sections;
    for (const ShopSectionConfig& section : ShopSectionsList)
        if (section.ShouldExist()) sections.push_back(&section);
    return sections;
}

void ShopConfigurationHandler::OnConfigFileProcessed() {
    // All sections come first, because a product whose section isn't found below is left out
    // without a warning.
    for (ShopSectionConfig& section : ShopSectionSheet().Read()) AddSection(ShopSectionsList, std::move(section));

    for (const ProductData& product : ConfigurationHandlers::Current().ProductsDataConfigs->GetProductsDictionary()) {
        // An empty name would otherwise match a section whose own id is empty.
        if (product.ShopSection.empty()) continue;
        // Sections of other A/B groups get their products too, as the player's group is only asked
        // for later, in SectionsOfPlayer.
        if (ShopSectionConfig* section = FindSection(ShopSectionsList, product.ShopSection)) section->Purchases.push_back(&product);
    }
}

std::string EquipmentsSectionConfig::ToString() const {
    return Format("{} {} {} {} {} {} {} {}", ID, SectionName, SectionDescription, SectionID, SectionTemplateName, ItemTemplateName,
                  SpaceBelow, ForceSize);
}

void EquipmentsConfigurationHandler::OnConfigFileProcessed() {
    for (EquipmentsSectionConfig& section : EquipmentsSectionSheet().Read()) AddSection(EquipmentsSections, std::move(section));

    const auto& catalog = ConfigurationHandlers::Current().CustomizationConfigs;
    for (const CustomizationItemConfig& item : catalog->GetItems()) {
        const CustomizationItemGroupConfig* group = catalog->GetGroups().Find(item.GroupId);
        // Items of an unknown group, or of one without a tag, appear in no section. The null check
        // has to come first.
        if (!group || group->GroupTag.empty()) continue;
        // The comparison minds case: the tag "clubs" finds the section "Clubs", but not one called
        // "clubs".
        if (EquipmentsSectionConfig* section = FindSection(EquipmentsSections, StringExtensions::Capitalize(group->GroupTag)))
            section->ItemsDatas.push_back(&item);
    }
}
