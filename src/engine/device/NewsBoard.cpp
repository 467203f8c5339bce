/*
 * Plays the news board: it keeps the counts and whether the board is showing, and tells the game's
 * listener of changes. StartNewsfeed has to come first, as ShowBoard refuses before it and
 * SetUnread then only stores the numbers.
 */
#include "engine/device/NewsBoard.h"

void NewsBoardStandIn::StartNewsfeed(NewsfeedSettings newSettings, Listener newListener) {
    settings = std::move(newSettings);
    listener = std::move(newListener);
    running = true;
    Services::Tell(listener.OnAvailabilityChanged, 0, available ? 1u : 0u);
    if (unread > 0) SetUnread(unread, unreadUrgent);
}

void NewsBoardStandIn::SetUnread(int newUnread, int urgent) {
    unread = newUnread;
    unreadUrgent = urgent;
    // The total never falls below the unread: 2 messages with 5 unread become 5, and stay 5 once
    // all are read.
    messages = std::max(messages, unread);
    if (running) Services::Tell(listener.OnUnreadMessagesCountChanged, 0, static_cast<uint32_t>(unread));
}

bool NewsBoardStandIn::ShowBoard() {
    if (!running || !available || showing) return false;
    // Claims success but leaves `showing` false, so a later DismissBoard does nothing.
    if (keepsSilent) return true;
    showing = true;
    Services::Tell(listener.OnBoardWillAppear, 0);
    Services::Tell(listener.OnBoardDidAppear, 0);
    if (screen) screen(true);
    if (unread > 0) SetUnread(0, 0);
    // With a screen, closing is left to a later DismissBoard.
    if (!staysOpen && !screen) DismissBoard();
    return true;
}

void NewsBoardStandIn::DismissBoard() {
    if (!showing) return;
    showing = false;
    if (screen) screen(false);
    Services::Tell(listener.OnBoardWillDisappear, 0);
    Services::Tell(listener.OnBoardDidDisappear, 0);
}

void NewsBoardStandIn::TapMessage(std::string action, std::string parameters, std::function<void(bool)> done) {
    Services::Answer([listener = listener, action = std::move(action), parameters = std::move(parameters), done = std::move(done)] {
        // The action is performed only after the check agreed; an empty callback counts as a no.
        bool performed = listener.OnValidateActionCheck && listener.OnValidateActionCheck(action, parameters) && listener.OnPerformAction &&
                         listener.OnPerformAction(action, parameters);
        if (done) done(performed);
    });
}
