#include "core/visual/SpriteDatabase.h"

REGISTER(SpriteDatabase) {
    Field("resources", &SpriteDatabase::resources);
}
