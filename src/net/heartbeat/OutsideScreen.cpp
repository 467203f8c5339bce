#include "net/heartbeat/OutsideScreen.h"

#include "net/heartbeat/Heartbeat.h"

OutsideScreen::OutsideScreen() {
    if (open++ == 0) OnTimeOutState::DisableConnectionTimeout();
}

OutsideScreen::~OutsideScreen() {
    if (--open == 0) OnTimeOutState::EnableConnectionTimeout();
}
