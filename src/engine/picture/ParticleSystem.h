#pragma once

#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Curve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Random.h"
#include "engine/picture/FlatRenderer.h"
#include "engine/picture/Texture.h"

/// Where particles start and which way they fly: out of the middle, out of the half above, forward within an angle, forward from a box,
/// outwards from a flat circle, or upwards from a line across.
enum class EmitterShape { Sphere, Hemisphere, Cone, Box, Circle, Edge };
VALUE_NAMES(EmitterShape, Sphere, Hemisphere, Cone, Box, Circle, Edge)

/// Many small pictures that fly, turn, change and fade: sparks, dust, splashes, confetti. Ranges are (least, most).
class ParticleSystem final : public FlatRenderer {
public:
    // Emission
    float duration = 1;  // seconds of one round
    bool looping = false;
    bool playOnWake = true;
    float delay = 0;
    float rate = 10;  // particles a second
    struct Burst {
        float time = 0;
        int count = 10;
    };
    std::vector<Burst> bursts;
    int maxParticles = 500;
    bool emitting = true;  // off: those that fly go on, no new ones come

    EmitterShape shape = EmitterShape::Cone;
    Vector3 shapeScale{1, 1, 1};
    float radius = 0.1f, angle = 25;

    // A particle's start
    Vector2 lifetime{1, 1}, speed{1, 1}, size{0.2f, 0.2f}, rotation{0, 0}, spin{0, 0};  // degrees, degrees a second
    Color startColor = Color::white;
    std::vector<Color> startColors;  // one of them by chance, times the start colour

    // Its life
    Gradient colors;
    Curve sizes = Curve::Constant(1);
    float gravity = 0;  // units per second squared, downwards
    float drag = 0;     // part of the speed lost in a second
    Vector3 wind;
    bool moveWithObject = false;
    float stretch = 0;      // seconds of flight that it is drawn out to
    bool liesFlat = false;  // as a ring on water does, instead of facing the camera
    float nearer = 0;       // units towards the camera, so that the ground doesn't cut what rolls along it
    bool realTime = false;  // goes on while the game's time stands still

    std::shared_ptr<Texture> texture;
    int columns = 1, rows = 1;   // of the texture: pictures that are shown one after the other
    bool randomPicture = false;  // one of them for a whole life

    // All of these also work on the systems below it, unless told otherwise.
    void Play(bool withChildren = true);
    /// No new particles; those that fly live on unless they are cleared.
    void Stop(bool withChildren = true, bool clear = false);
    void Clear(bool withChildren = true);
    void Pause(bool withChildren = true);
    /// Starts anew and goes to the state after so many seconds, within the call; pauses there.
    void Simulate(float seconds, bool withChildren = true);
    /// Playing, whether or not particles are left.
    bool IsPlaying() const { return playing && !paused; }
    /// Particles fly or may still come.
    bool IsAlive(bool withChildren = true) const;

    void Emit(int count);
    int ParticleCount() const { return static_cast<int>(particles.size()); }

    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

protected:
    void Build(const Camera& eye) override;
    std::shared_ptr<Texture> MainTexture() const override { return texture; }

private:
    struct Particle {
        Vector3 place, velocity;
        float age, life, size, rotation, spin;
        Color color;
        int picture;
    };

    template <typename Action>
    void OnAll(bool withChildren, Action action);
    void Advance(float delta);
    void EmitDue(float from, float to);
    void PlayFromData() { Play(); }
    void StopFromData() { Stop(); }
    void ClearFromData() { Clear(); }
    template <typename T>
    friend class Registration;

    std::vector<Particle> particles;
    Random random{1};
    float clock = 0, owed = 0;
    bool playing = false, paused = false;
};
