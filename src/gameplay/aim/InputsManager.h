#pragma once

#include "engine/data/Enumeration.h"
#include "gameplay/aim/InputProvider.h"

class GolfPlayer;
class ShotCursor;

/// Draws back from the ball and lets go: the local player's shot.
class InputBall final : public Component, public IInputReceiver {
public:
    float ShotDelay = 0.1f;  // seconds at full power
    float ShotThreshold = 0.06f;
    float TouchBallAreaRadius = 100, MaxTouchDistance = 300;  // on a screen that is 750 wide

    Ref<ShotCursor> Cursor;  // what is seen of the gesture

    Vector3 CurrentDirection;     // flat, of length 1
    float CurrentShootPower = 0;  // 0..1
    bool IsDragging = false;
    bool IsShooting = false;            // let go, the shot comes in a moment
    Event<float, const Vector3&> Shot;  // power and direction, right after it

    /// Its own switch, which the connection works; a drag that runs is given up.
    void SetInputEnabled(bool enabled);
    bool IsInputEnable() const { return isInputEnabled; }

    // In pixels, on this screen
    float TouchRadius() const { return TouchBallAreaRadius * PixelsPerUnit(); }
    float FullPowerDistance() const;

    void OnInputDown(Vector2 position) override;
    void OnInputPressed(Vector2 position) override;
    void OnInputUp(Vector2 position) override;
    void OnInputCanceled() override { GiveUp(); }
    void OnStart() override;
    void OnPause(bool) override { GiveUp(); }

private:
    static float PixelsPerUnit();
    /// Of the drag that runs; nothing is shot.
    void GiveUp();
    void SetDragging(bool dragging);
    /// On the ground, away from the finger.
    static Vector3 DirectionFrom(Vector2 finger, const GolfPlayer& player);
    Routine OnShootDelayed(float power, Vector3 direction, float delay);

    bool isInputEnabled = false, canShoot = false;
    float tallScreenFactor = 0;  // 0: long screens have the same drag as others
};

/// A swipe around the ball turns the camera.
class InputCameraCircle final : public Component, public IInputReceiver {
public:
    bool IsDragging = false;

    void SetInputEnabled(bool enabled) { isInputEnabled = enabled; }
    void ResetInputValues();
    void OnInputDown(Vector2 position) override;
    void OnInputPressed(Vector2 position) override;
    void OnInputUp(Vector2 position) override;
    void OnInputCanceled() override { ResetInputValues(); }
    void OnStart() override;
    void OnFrame() override;
    void OnPause(bool) override { ResetInputValues(); }

private:
    /// Not while the camera flies to the tee.
    bool IsInputEnable() const;
    bool IsAimingInstead() const;
    /// Such a touch means the ball, also while it can't be shot. The way round a ball that is right there would be a wild one.
    static bool IsOnBall(const GolfPlayer& player, Vector2 touch);

    bool isInputEnabled = false;
    Vector2 center;                         // the ball where it last lay still, in pixels
    float lastTouchAngle = 0;               // degrees around it
    Vector2 lastTouchPosition;              // pixels
    float ballZone = 0, ballZoneSpeed = 0;  // in a rush: inches around a ball that is this slow; taps there stop the ball
};

/// What turns the camera; the camera is tuned for each.
enum class CameraInputType { Sliding, Circle };
VALUE_NAMES(CameraInputType, Sliding, Circle)

/// The switch of everything that a finger does on the course. Many work it; the last one counts.
class InputsManager final : public Manager<InputsManager> {
public:
    Ref<::InputBall> InputBall;
    Ref<::InputCameraCircle> InputCameraCircle;
    CameraInputType CurrentInputType = CameraInputType::Circle;

    void SetInputEnabled(bool enabled);  // MatchState::IsInputEnable tells it
    bool IsInputEnable() const { return isInputEnabled; }
    /// What both gestures ask first: paused, time over, or not playing.
    static bool CanNotUseInput(bool ownSwitch);
    /// The position itself, or the nearest one on the circle when it lies outside.
    static Vector2 CircleClamp(Vector2 position, Vector2 center, float radius);

    void OnStart() override;

private:
    void OnShootoutCompleted(std::uint32_t);

    bool isInputEnabled = false;
};
