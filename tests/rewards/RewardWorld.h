#pragma once

#include "core/scene/DatabaseHandler.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/objects/Layers.h"
#include "gameplay/ball/BallPowerManager.h"
#include "matchview/MatchPages.h"
#include "protocol/Boxes.h"
#include "protocol/Request.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/cards/UIOpenBoxPage.h"

/// The screens, a player with his clubs and items, boxes, and the stage on which they are opened. Answers of the server come from the test.
class RewardWorld : public MatchPages {
public:
    explicit RewardWorld(int width = 720, int height = 1280) : MatchPages(width, height) {
        Layers::Define(12, "UI3D");
        Assets::LoadFolder(ASSETS "/data");
        SceneObject::Create("Databases").Add<DatabaseHandler>().databases = {Ref<Asset>(Assets::Find<Asset>("BoxDatabase"))};
        SceneObject& equipment = SceneObject::Create("Equipment");
        equipment.Add<CharacterCustomizationManager>().ballDefaultMat = Material::Find("ball");
        CharacterCustomizationManager::Instance()->Initialize();
        clubs = &equipment.Add<ClubsManager>();
        clubs->initialize();
        equipment.Add<BallPowerManager>().initialize();
        boxes = &SceneObject::Create("Boxes").Add<BoxesManager>();
        AddLayout("testStage", R"(
            <object>
              <Elements3D BoxesRoot="BoxesRoot" BoxesTemplate="openBoxScene" Cam="rewardCamera/CamRoot/UI3DCam"/>
              <rewardCamera name="rewardCamera"/>
              <object name="BoxesRoot" layer="UI3D" active="false"/>
            </object>)");
        Layout::Create("testStage");
        player->CurrenciesData->HardCurrency = 100;
        RunFrame();
    }

    static golf::user_timed_bag Bag(int slot, golf::user_timed_bag::status_enum status, unsigned id = 3101, unsigned seconds = 0) {
        golf::user_timed_bag bag;
        bag.slot = slot;
        bag.status = status;
        bag.id = id;
        bag.seconds_remaining = seconds;
        return bag;
    }
    static golf::item_won Won(int id, int quantity, int duplicate = 0) {
        golf::item_won won;
        won.items_id = id;
        won.quantity = quantity;
        won.duplicate_id = duplicate;
        return won;
    }

    /// The player taps the ready box in the first slot and then the box itself; the server hands this over.
    UIOpenBoxPage& OpenBox(const std::vector<golf::item_won>& items, unsigned box = 3101) {
        boxes->InitTimedBoxes({Bag(1, golf::user_timed_bag::ready, box)}, 0);
        boxes->currentSelectedSlot = 0;
        boxes->OpenTimedBox();
        RunFor(1.2f);
        TapAnywhere();
        AnswerWith(items);
        return *Screens().Get<UIOpenBoxPage>();
    }
    /// What was in a timed box.
    static void AnswerWith(const std::vector<golf::item_won>& items) {
        golf::req answer = Message(golf::req::open_timed_bag_for_slot_response);
        answer.open_timed_bag_for_slot_response_field.Make() = {.result = golf::open_timed_bag_for_slot_response::success,
                                                                .items_won = items};
        Question::Hear(answer);
    }
    static golf::req Message(golf::req::type_enum type) {
        golf::req message;
        message.type = type;
        return message;
    }
    void TapAnywhere() {
        Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        RunFrame();
        RunFrame();
    }

    /// Draws only this one frame: the others cost next to nothing.
    void Photograph(const std::string& name) {
        Capture(name);
        Picture::Rest();
    }

    uint64_t Coins() const { return player->CurrenciesData->SoftCurrency; }
    uint64_t Gems() const { return player->CurrenciesData->HardCurrency; }

    Ref<ClubsManager> clubs;
    Ref<BoxesManager> boxes;
};
