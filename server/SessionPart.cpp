#include "server/SessionPart.h"

#include <vector>

namespace {

template <typename Function>
std::vector<Function>& Parts() {
    static std::vector<Function> parts;
    return parts;
}

}  // namespace

bool SessionPart::Add(Before before) {
    Parts<Before>().push_back(before);
    return true;
}

bool SessionPart::Add(Tell tell) {
    Parts<Tell>().push_back(tell);
    return true;
}

golf::session_state SessionPart::Begin(ServerCore& server, Player& player) {
    for (Before before : Parts<Before>()) before(server, player);
    golf::session_state state = player.state;
    Player now = player;
    for (Tell tell : Parts<Tell>()) tell(server, now, state);
    return state;
}
