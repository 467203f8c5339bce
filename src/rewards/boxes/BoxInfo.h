#pragma once

#include <string>
#include <vector>

#include "config/handlers/BoxesConfigurationHandler.h"
#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"

/// Cards of one rarity that a box holds, in the shop's explanation of it.
class UIBoxCardsInfoItem final : public Component {
public:
    std::vector<Ref<SceneObject>> premiumCards, vipCards;  // previews; as many show as there are cards
    std::vector<Ref<SceneObject>> ParticleSystemByCount;   // the first for one card; one may stand for several counts
    Ref<Text> tfAmount, tfDescription;

    void Setup(const BoxConfig& box, bool vip);
};

/// A button that tells the chances in boxes: on a page of the web, or in a popup that leads there.
class OddsEntry final : public Component {
public:
    std::string EntryID, titleID, descID;  // a row of the sheet "oddsInfo"; keys of texts, which may be missing

    void Signal_OnInfoButtonClick();
};

class UIOddsInfoPopup final : public UIPopup {
public:
    Ref<Text> tfTitle, tfDescription;

    void Setup(const std::string& entryID, const std::string& titleID, const std::string& descID);
    void Signal_OnViewLinkRelease();

private:
    std::string entry;
};
