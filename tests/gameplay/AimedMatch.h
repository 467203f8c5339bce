#pragma once

#include "MatchWorld.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"

/// One built hole with its match, and with all that a finger needs to aim.
struct AimedMatch : MatchWorld {
    explicit AimedMatch(std::string_view scene) : MatchWorld(scene), state(stage->Object().Add<Match>()) {
        const LogCapture withoutRoomsAbove;
        state.ThePlayer = player;
        aim = Layout::Create("aim");
        aim->KeepAcrossScenes();
        RunFor(0.1);
    }
    static InputBall& Finger() { return *InputsManager::Instance()->InputBall; }

    Match& state;
    Ref<SceneObject> aim;
};
