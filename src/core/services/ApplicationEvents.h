#pragma once

#include "core/scene/SingletonComponent.h"
#include "engine/objects/Event.h"

namespace Corvalen::Core {

/// Tells the libraries when the application gains or loses focus, is paused or resumed, and quits.
/// Made on first use; subscribe on the main thread.
class ApplicationEvents final : public SingletonComponent<ApplicationEvents> {
public:
    Event<bool> Focused;
    Event<bool> Paused;
    Event<> Quitting;

    /// From the moment the application begins to quit, before Quitting is raised.
    static bool IsQuitting();

    void OnFocus(bool hasFocus) override { Focused.Raise(hasFocus); }
    void OnPause(bool pauseStatus) override { Paused.Raise(pauseStatus); }
    void OnQuit() override { Quitting.Raise(); }
};

}  // namespace Corvalen::Core
