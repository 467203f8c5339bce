#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/animation/Animator.h"

/// Lets a part's animators follow chosen states of a master's; in all others of them they stay in their own. The animators of one object
/// are its layers, from 0 on in their order.
class DynamicAnimatorSyncher final : public Component {
public:
    struct LayerToLayer {
        int MasterLayer = 0, SlaveLayer = 0;
        std::vector<std::string> AnimationsToMirror;
        std::string SlaveDefaultAnimation;  // in all other states; none: it goes on with what it does
    };
    Ref<Animator> MasterAnimator;  // one of the master's
    std::vector<LayerToLayer> MasterToSlaveLayers;

    /// For developers: which layers follow which, and how closely.
    std::string ToString() const;

    void OnLateFrame() override;

private:
    void Follow(const LayerToLayer& layer, const Animator& master, Animator& slave);

    std::set<int> resting;  // layers of its own that were sent to their default
};
