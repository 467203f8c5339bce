#pragma once

#include "Feature.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "net/Question.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "protocol/Shop.h"
#include "ui/UiWorld.h"

/// The screens with the game's configuration, and everything that players own and wear; a player who has just begun.
class Wardrobe : public UiWorld {
public:
    Wardrobe() {
        UseBuiltInConfiguration();
        for (const char* file : {"data/looks.xml", "data/cards.xml"})
            Assets::LoadText(Files::Read(std::string(ASSETS "/") + file).value(), file);
        player = &SceneObject::Create("Player").Add<PlayerData>();
        SceneObject& equipment = SceneObject::Create("Equipment");
        equipment.Add<CharacterCustomizationManager>().ballDefaultMat = Material::Find("ball");
        catalogue = CharacterCustomizationManager::Instance();
        catalogue->Initialize();
        clubs = &equipment.Add<ClubsManager>();
        ball = &SceneObject::Create("BallItems", &equipment).Add<CharacterCustomizationHandler>();
        bag = &SceneObject::Create("Clubs", &equipment).Add<CharacterCustomizationHandler>();
        bag->ThisCharacter = FilterClub;
        worn = &equipment.Add<PlayerCustomizationDataManager>();
        worn->BallItems = ball;
        worn->Clubs = bag;
        RunFrame();

        state.products = {{.id = 0, .quantity = 1}, {.id = 1000, .quantity = 1}, {.id = 1500, .quantity = 1}};
        for (int club : {500, 600, 700, 812, 900}) state.products.push_back({.id = club, .quantity = 1});
        state.equipped_items = golf::customization_info{.clubs = {500, 600, 700, 812, 900}, .ball_items = {0, 1000, 1500}};
        StartSession();
    }

    /// In the order of the session start.
    void StartSession() {
        clubs->initialize();
        *player->UserProducts = UserProducts(state);
        CustomizationDataHolder::ReadPlayerDataFromServer(state);
    }
    void AnswerUpgrade(const std::string& club, golf::upgrade_product_result::result_enum result = golf::upgrade_product_result::success) {
        golf::req answer = golf::Message(golf::req::upgrade_product_result);
        answer.upgrade_product_result_data.Make() = {club, result};
        Question::Hear(answer);
    }
    void Own(int item) { player->UserProducts->UpdateProduct(item, golf::user_info_update::product, 1, false); }

    golf::session_state state;
    Ref<PlayerData> player;
    Ref<CharacterCustomizationManager> catalogue;
    Ref<ClubsManager> clubs;
    Ref<CharacterCustomizationHandler> ball, bag;
    Ref<PlayerCustomizationDataManager> worn;
};
