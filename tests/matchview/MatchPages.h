/*
 * Builds the world in which the pages of a match are tested: configuration, texts, a player with
 * known values, a game, and a match with its own player. The constructor does all of this, so a
 * test can show a page right away and add opponents as it likes. Tests count on the values set
 * here, such as id 1 and a soft currency of 1000, so a change to them changes what the tests must
 * expect.
 */
#pragma once

#include "GameOfTest.h"
#include "config/BuiltInConfiguration.h"
#include "config/ConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "engine/objects/Asset.h"
#include "engine/storage/Files.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/match/Match.h"
#include "protocol/Match.h"
#include "ui/UiWorld.h"
#include "ui/popups/UIFlyersRequestsManager.h"

/// The screens with the game's configuration, a player, and a match that nobody plays.
class MatchPages : public UiWorld {
public:
    explicit MatchPages(int width = 720, int height = 1280) : UiWorld(width, height) {
        Files::SetGameFolder(ASSETS);
        UseBuiltInConfiguration();
        // A file that can't be read is loaded as an empty text and doesn't stop the test here.
        // Each text is registered under its bare file name.
        for (const std::string file : {"gameplay.xml", "textStyles.xml"})
            Assets::LoadText(Files::Read(ASSETS "/data/" + file).value_or(""), file);
        CourseLayers::Define();
        player = &SceneObject::Create("Player").Add<PlayerData>();
        player->DefaultAvatarSprite = Sprite::Find("avatar_default");
        UserAvatar::SetDefaultAvatarSprite(Sprite::Find("avatar_default"));
        player->CoreDetails->Id = "Guest_1";
        player->CoreDetails->DisplayName = "Robin";
        player->ActivityDetails->SetLevel(3);
        player->CurrenciesData->SoftCurrency = 1000;
        game = &SceneObject::Create("Game").Add<GameOfTest>();
        SceneObject& object = SceneObject::Create("Match");
        object.Add<UIFlyersRequestsManager>();
        match = &object.Add<Match>();
        // The template has the same layout as the player made here. That player takes id 1, so
        // opponents must begin at 2.
        match->GolfPlayerTemplate = "golfPlayer";
        match->ThePlayer = Layout::Create("golfPlayer")->Get<GolfPlayer>();
        match->ThePlayer->InitializeThePlayer(1, "Robin");
        RunFrame();
    }

    /// A picture, after which nothing is drawn again.
    void Photograph(const std::string& name) {
        Capture(name);
        Picture::Rest();
    }

    // All but the name follows from the id: 4 gives the user Guest_4 and start position 4. Id 1
    // gives Guest_1, the player's own.
    static golf::golf_player Opponent(std::uint32_t id, const std::string& name) {
        golf::golf_player result;
        result.id = id;
        result.user_id = "Guest_" + std::to_string(id);
        result.display_name = name;
        result.start_position = static_cast<int>(id);
        return result;
    }

    Ref<PlayerData> player;
    Ref<GameOfTest> game;
    Ref<Match> match;
};
