#pragma once

#include <vector>

#include "engine/picture/FlatRenderer.h"

/// Rings around the cup, each of which is a prize: 1 for the innermost.
class LuckyShotTarget final : public FlatRenderer {
public:
    float animationDelayAdditive = 0.2f;  // seconds between two rings that grow
    float animateRingHidingTime = 0.5f;
    bool isGolden = false;

    /// Around the cup; the rings are as the configuration has them and not seen yet.
    void Init(const Vector3& cup);
    /// Those whose prize is won are left out, and the next ones take their place.
    void Animate(float seconds, std::vector<int> alreadyWon);
    /// Draws a won ring in; the next one follows its edge.
    void RemoveAreaAnimated(int index);
    /// Its prize is taken: it flashes.
    void Play(int index);
    /// From now on it is golden shots: every ring turns to gold, with a flash.
    void PlayPremiumEffects();
    /// The ring at this distance from the cup, 0 for none.
    int GetTargetArea(float distance) const;
    int GetInnermostTargetArea() const { return rings.empty() ? 0 : rings.front().index; }

    void OnFrame() override;

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "picture"; }

private:
    struct LuckyShotTargetArea {
        int index = 0;
        float inner = 0, outer = 0, shown = 0;  // radii; `shown` is the outer one as it is seen now
        float extra = 0;                        // a ball just outside still counts
        Color color;
        float flash = 0;
    };
    Routine AnimateRingGeneration(int index, float delay, float seconds);
    Routine AnimateRingHiding(int index);
    LuckyShotTargetArea* Find(int index);
    /// A wall of light over the ring's edge.
    void AddLight(const LuckyShotTargetArea& ring);

    std::vector<LuckyShotTargetArea> rings;  // the innermost first
    Vector3 center;
    float glow = 0;
};
