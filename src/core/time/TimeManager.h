#pragma once

#include "core/scene/Manager.h"
#include "core/scene/SingletonComponent.h"
#include "core/time/TimeSource.h"

/// What the game's time manager and that of the in-house library have in common.
class TimeKeeper {
public:
    bool avoidApplicationPause = false;
    KDT::Core::Signal onGamePaused, onGameResumed;  // of the master source

    TimeSource* MasterSource() const { return masterSource.Get(); }
    void SetMasterSource(TimeSource* value);

    void AddSource(TimeSource& source) { sources.Add(source); }
    void RemoveSource(TimeSource& source) { sources.Remove(source); }

protected:
    void Begin(TimeSource& master) { masterSource = &master; }
    /// The master goes on with the steps that the platform is set to.
    void TakeOverPlatformSteps();
    void UpdateSources();
    void PauseWithApplication(bool paused);
    double MasterTime() const { return masterSource ? masterSource->TotalTime() : 0; }
    float MasterDelta() const { return masterSource ? masterSource->DeltaTime() : 0; }

private:
    Ref<TimeSource> masterSource;
    KDT::Core::IntrusiveList<TimeSource> sources;  // in the order in which they were enabled
    bool appIsPaused = false;
};

template <typename Singleton, typename Source>
class TimeManagerOf : public Singleton, public TimeKeeper {
public:
    void OnWake() override {
        Singleton::OnWake();
        Begin(this->Object().template Add<Source>());
    }
    void OnStart() override { TakeOverPlatformSteps(); }
    void OnFrame() override { UpdateSources(); }
    /// Only a real pause stops time: a phone takes the focus away with every message that it shows.
    void OnPause(bool paused) override { PauseWithApplication(paused); }
};

/// The game's time. Made on first use; survives scene loads.
class TimeManager final : public TimeManagerOf<Manager<TimeManager>, TimeSource> {
public:
    /// Null only while the game ends.
    static TimeManager* Instance() { return GetOrCreate(true); }
    static double time() { return Instance() ? Instance()->MasterTime() : 0; }
    static float deltaTime() { return Instance() ? Instance()->MasterDelta() : 0; }
};

namespace Corvalen::Core {

class TimeSource final : public ::TimeSource {
protected:
    TimeKeeper* Keeper() const override;
    bool DrivesGame() const override { return false; }
};

/// The in-house library's own time: goes on while the game's time is paused.
class TimeManager final : public TimeManagerOf<SingletonComponent<TimeManager>, TimeSource> {
public:
    static double Time() { return Instance() ? Instance()->MasterTime() : 0; }
    static float DeltaTime() { return Instance() ? Instance()->MasterDelta() : 0; }
};

}  // namespace Corvalen::Core
