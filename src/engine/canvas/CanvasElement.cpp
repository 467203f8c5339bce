#include "engine/canvas/CanvasElement.h"

RectPlace& CanvasElement::Place() const {
    if (!*place) place = &RectPlace::Of(Object());
    return **place;
}
