#pragma once

struct MatchResultsData;

/// Coins for the place, and the awards of new levels. The server has given them with the results; here they are credited one by one on the
/// reward page, or all at once when the player doesn't get there.
namespace MatchEarnings {

/// With the results. Does nothing the second time.
void TakeIn(MatchResultsData& results);
/// Whatever wasn't credited yet.
void Credit(const MatchResultsData& results);

}  // namespace MatchEarnings
