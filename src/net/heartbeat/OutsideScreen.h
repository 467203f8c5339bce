#pragma once

/// Somebody else has the screen: a sign-in, an ad, a board of news. While one of these lives, the connection has no time limits. Held by
/// whoever waits for the answer, so that they come back however the waiting ends.
class OutsideScreen {
public:
    OutsideScreen();
    ~OutsideScreen();
    OutsideScreen(const OutsideScreen&) = delete;
    OutsideScreen& operator=(const OutsideScreen&) = delete;

private:
    static inline int open = 0;
};
