#include "core/visual/SpriteDatabase.h"

REGISTER(SpriteDatabase) {
    FIELDS(resources);
}
