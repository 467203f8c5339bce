#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "menu/doors/VideoLadder.h"

class Sprite;
namespace golf {
struct item_won;
}

/// The prizes for watching videos, as the shop and the free rewards show them.
namespace LadderPrizes {

/// What the next video brings; null when there is none.
const golf::item_won* Next(const golf::video_progressive* ladder);
/// `size` grows with each prize of one kind, from 1.
Sprite* Picture(const golf::item_won& prize, int size);
std::string Amount(const golf::item_won& prize);
bool IsBox(const golf::item_won& prize);
/// Coins and gems fly from there; a box opens.
void Collect(IVideoLadder::Prize& prize, const Vector3& from, bool isInShop);

}  // namespace LadderPrizes
