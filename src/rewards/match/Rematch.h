#pragma once

/// The same match again, from the reward page.
class Rematch {
public:
    /// A new page: whoever has no coins gets an offer once more.
    void Begin() { isOfferSeen = false; }
    /// By a ticket or by coins.
    static bool IsAffordable();
    /// Into the queue; without coins to an offer first, and to the shop after that.
    void Ask();

private:
    bool isOfferSeen = false;
};
