#pragma once

/// What missions hear of the player's things.
namespace ItemEvents {

/// Before the item counts as equipped. Nothing during a lucky shot, which equips things of its own.
void Equipped(int itemId);

}  // namespace ItemEvents
