#pragma once

#include "core/scene/Database.h"
#include "engine/canvas/Sprite.h"

/// The sprites that data name.
class SpriteDatabase final : public Database<Sprite> {};
