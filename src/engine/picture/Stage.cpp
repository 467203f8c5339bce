#include "engine/picture/Stage.h"

Stage& Stage::Current() {
    static Stage stage;
    return stage;
}
