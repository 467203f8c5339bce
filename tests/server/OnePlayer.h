#pragma once

#include "server/PlayedMatch.h"

/// The server with one player, who asks it something and hears the answer.
struct OnePlayer : ServerTable {
    PlayedMatch game{server};

    const golf::req& Ask(const golf::req& request, golf::req::type_enum answer) {
        game.Send(request);
        game.Tick(server.Now());
        const golf::req* heard = game.Last(answer);
        Expect(heard != nullptr, "no answer came");
        return *heard;
    }
    void Change(const std::function<void(Player&)>& change) {
        server.Run([&] { change(server.Find(game.Stored().Id())->player); });
    }
};
