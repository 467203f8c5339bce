#pragma once

#include "core/services/ServiceProvider.h"

// How a room has things done by a higher room, which it can't know. It owns an interface; a component or another tracked object of the
// upper room implements it, and registers when it wakes:
//
//     void BoxesManager::OnWake() { ServeRoomsBelow<IBoxOwner>(this); }
//
//     if (IBoxOwner* boxes = RoomAbove<IBoxOwner>()) boxes->ResetBoxes();

/// Null while nobody has registered, or once whoever did is destroyed.
template <typename T>
T* RoomAbove() {
    return World::Exists() ? Corvalen::Core::ServiceImplementationHolder<T>::Implementation() : nullptr;
}

/// From now on this one answers; the one before is forgotten.
template <typename T>
void ServeRoomsBelow(T* implementation) {
    Corvalen::Core::ServiceImplementationHolder<T>::SetImplementation(implementation);
}
