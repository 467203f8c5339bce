#include "engine/picture/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"

REGISTER(ParticleSystem::Burst) {
    FIELDS(time, count);
}

REGISTER(ParticleSystem, FlatRenderer) {
    FIELDS(duration, looping, playOnWake, delay, rate, bursts, maxParticles, emitting, shape, shapeScale, radius, angle, lifetime, speed,
           size, rotation, spin, startColor, startColors, colors, sizes, gravity, drag, wind, moveWithObject, stretch, liesFlat, nearer,
           realTime, texture, columns, rows, randomPicture);
    Method("Play", &ParticleSystem::PlayFromData);
    Method("Stop", &ParticleSystem::StopFromData);
    Method("Clear", &ParticleSystem::ClearFromData);
}

// Control

template <typename Action>
void ParticleSystem::OnAll(bool withChildren, Action action) {
    action(*this);
    if (!withChildren) return;
    for (ParticleSystem* system : Object().GetAllInChildren<ParticleSystem>(true))
        if (system != this) action(*system);
}

void ParticleSystem::Play(bool withChildren) {
    OnAll(withChildren, [](ParticleSystem& system) {
        if (system.playing && !system.paused && (system.looping || system.clock < system.duration)) return;
        if (!system.paused) {
            system.clock = -system.delay;
            system.owed = 0;
        }
        system.playing = true;
        system.paused = false;
    });
}

void ParticleSystem::Stop(bool withChildren, bool clear) {
    OnAll(withChildren, [clear](ParticleSystem& system) {
        system.playing = system.paused = false;
        if (clear) system.particles.clear();
    });
}

void ParticleSystem::Clear(bool withChildren) {
    OnAll(withChildren, [](ParticleSystem& system) { system.particles.clear(); });
}

void ParticleSystem::Pause(bool withChildren) {
    OnAll(withChildren, [](ParticleSystem& system) { system.paused = system.playing; });
}

void ParticleSystem::Simulate(float seconds, bool withChildren) {
    static constexpr float step = 1.0f / 30;
    OnAll(withChildren, [seconds](ParticleSystem& system) {
        system.Stop(false, true);
        system.Play(false);
        for (float left = seconds; left > 0; left -= step) system.Advance(std::min(left, step));
        system.paused = system.playing;
    });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    if (playing || !particles.empty()) return true;
    if (!withChildren) return false;
    std::vector<ParticleSystem*> all = Object().GetAllInChildren<ParticleSystem>(true);
    return std::any_of(all.begin(), all.end(), [this](const ParticleSystem* system) { return system != this && system->IsAlive(false); });
}

void ParticleSystem::OnEnable() {
    FlatRenderer::OnEnable();
    if (playOnWake) Play(false);
}

void ParticleSystem::OnDisable() {
    FlatRenderer::OnDisable();
    Stop(false, true);
}

void ParticleSystem::OnLateFrame() {
    if (paused || (!playing && particles.empty())) return;
    Advance(realTime ? FrameTime::RealDelta() : FrameTime::Delta());
}

// Life

void ParticleSystem::Advance(float delta) {
    float kept = std::max(0.0f, 1 - drag * delta);
    for (Particle& particle : particles) {
        particle.age += delta;
        particle.velocity.y -= gravity * delta;
        particle.velocity = (particle.velocity - wind) * kept + wind;
        particle.place += particle.velocity * delta;
        particle.rotation += particle.spin * delta;
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });

    if (!playing) return;
    float from = clock;
    clock += delta;
    if (looping && duration > 0) {
        while (clock >= duration) {
            EmitDue(from, duration);
            from = 0;
            clock -= duration;
        }
    }
    EmitDue(from, std::min(clock, duration));
    if (!looping && clock >= duration) playing = false;
}

void ParticleSystem::EmitDue(float from, float to) {
    if (to < 0 || from > to) return;
    float start = std::max(from, 0.0f);
    for (const Burst& burst : bursts)
        if (burst.time >= start && (burst.time < to || (burst.time == to && to == duration && !looping)) && emitting) Emit(burst.count);
    owed += emitting ? rate * (to - start) : 0;
    int count = static_cast<int>(owed);
    owed -= static_cast<float>(count);
    Emit(count);
}

namespace {

/// A way within the angle around forward.
Vector3 Within(float degrees, Random& random) {
    float tilt = degrees * Scalar::degreesToRadians * std::sqrt(random.Fraction()), turn = random.Fraction(0, 2 * Scalar::pi);
    return {std::sin(tilt) * std::cos(turn), std::sin(tilt) * std::sin(turn), std::cos(tilt)};
}

}  // namespace

void ParticleSystem::Emit(int count) {
    const SceneObject& object = Object();
    float scale = std::fabs(object.Scale().y);
    for (int i = 0; i < count && ParticleCount() < maxParticles; i++) {
        Vector3 place, way;
        switch (shape) {
            case EmitterShape::Sphere: way = random.Direction(), place = way * radius; break;
            case EmitterShape::Hemisphere: way = random.Direction(), way.y = std::fabs(way.y), place = way * radius; break;
            case EmitterShape::Cone: way = Within(angle, random), place = Vector3(way.x, way.y) * radius; break;
            case EmitterShape::Box:
                place = {random.Fraction(-0.5f, 0.5f), random.Fraction(-0.5f, 0.5f), random.Fraction(-0.5f, 0.5f)};
                way = Vector3::forward;
                break;
            case EmitterShape::Circle: {
                float turn = random.Fraction(0, 2 * Scalar::pi);
                way = {std::sin(turn), 0, std::cos(turn)};
                place = way * radius;
                break;
            }
            case EmitterShape::Edge: place = {random.Fraction(-0.5f, 0.5f), 0, 0}, way = Vector3::up; break;
        }
        place = Vector3::Scale(place, shapeScale);
        Vector3 velocity = way * random.Fraction(speed.x, speed.y);
        Color color = startColors.empty()
                          ? startColor
                          : startColor * startColors[static_cast<size_t>(random.Whole(0, static_cast<int>(startColors.size())))];
        float life = std::max(0.001f, random.Fraction(lifetime.x, lifetime.y)), side = random.Fraction(size.x, size.y);
        particles.push_back({moveWithObject ? place : object.ToWorldPoint(place),
                             moveWithObject ? velocity : object.Rotation() * velocity * scale, 0, life,
                             moveWithObject ? side : side * scale, random.Fraction(rotation.x, rotation.y), random.Fraction(spin.x, spin.y),
                             color, random.Whole(0, std::max(1, columns * rows))});
    }
}

// Looks

void ParticleSystem::Build(const Camera& eye) {
    const Quaternion& facing = eye.Object().Rotation();
    Vector3 right = liesFlat ? Vector3::right : facing * Vector3::right, up = liesFlat ? Vector3::forward : facing * Vector3::up;
    const SceneObject& object = Object();
    float scale = moveWithObject ? std::fabs(object.Scale().y) : 1;
    int pictures = std::max(1, columns * rows);
    for (const Particle& particle : particles) {
        float share = particle.age / particle.life;
        const Vector3 place = moveWithObject ? object.ToWorldPoint(particle.place) : particle.place, way = place - eye.Object().Position();
        const float closer = 1 - std::min(0.5f, nearer / std::max(way.Length(), 0.01f));  // seen at the same place and as large
        float half = particle.size * sizes.At(share) * scale / 2 * closer;
        float turn = particle.rotation * Scalar::degreesToRadians, cosine = std::cos(turn) * half, sine = std::sin(turn) * half;
        Vector3 across = right * cosine + up * sine, upwards = up * cosine - right * sine;
        if (stretch > 0) {
            Vector3 flight = Vector3::ProjectOnPlane(moveWithObject ? object.ToWorldVector(particle.velocity) : particle.velocity,
                                                     facing * Vector3::forward);
            if (flight.SquaredLength() > 1e-6f) {
                Vector3 along = flight.Normalized();
                upwards = along * half + flight * (stretch / 2);
                across = Vector3::Cross(along, facing * Vector3::forward) * half;
            }
        }
        int picture = randomPicture ? particle.picture : std::min(pictures - 1, static_cast<int>(share * static_cast<float>(pictures)));
        float width = 1.0f / static_cast<float>(columns), height = 1.0f / static_cast<float>(rows);
        Rect uv{static_cast<float>(picture % columns) * width, static_cast<float>(picture / columns) * height, width, height};
        AddQuad(eye.Object().Position() + way * closer, across, upwards, uv, ToColor32(particle.color * colors.At(share)));
    }
}
