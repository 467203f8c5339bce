#pragma once

#include <string>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/objects/SceneObject.h"

/// A part that comes with a content pack: where it goes on a model.
class AttachableMesh final : public Component {
public:
    std::string AccessoriesParentName;  // empty: the first parent that there is
    Vector3 OffsetPosition, OffsetEulerAngles, LocalScale{1, 1, 1};

    /// Below the fitting one; false when there is none.
    bool Attach(const std::vector<Ref<SceneObject>>& possibleParents);
};

/// Everything below its object is on the object's layer.
class AutoLayerChilds final : public Component {
public:
    void AutoLayer() { Object().SetLayerInChildren(Object().layer); }
    void OnWake() override { AutoLayer(); }
};

/// Hangs the parts of a model on the joints of its rig, once, and attachable meshes on those parts.
class JointParentSetter final : public Component {
public:
    struct ObjectToParentJoint {
        std::string GOName, JointName;
        bool WorldPositionStays = false;  // otherwise it gets the place below
        Vector3 ManualLocalPosition, ManualLocalRotation;
    };
    std::vector<ObjectToParentJoint> AllObjectToParentJoints;
    Ref<Animator> AnimatorToBeTPosed;  // moves the joints; stands in this state while the parts are hung on them
    std::string TPoseAnimationName;
    bool AutoStart = false;

    void AutoConfigure();
    /// Copies of the templates, switched off: what an item shows, it switches on. Gives how many found a place.
    int InstantiateAndAttachChildren(const std::vector<Ref<AttachableMesh>>& templates);

    void OnWake() override;

private:
    std::vector<Ref<SceneObject>> parented;
    bool isConfigured = false;
};
