#include "customization/looks/JointParentSetter.h"

REGISTER(AttachableMesh) {
    FIELDS(AccessoriesParentName, OffsetPosition, OffsetEulerAngles, LocalScale);
}
REGISTER(JointParentSetter::ObjectToParentJoint) {
    FIELDS(GOName, JointName, WorldPositionStays, ManualLocalPosition, ManualLocalRotation);
}
REGISTER(AutoLayerChilds) {}
REGISTER(JointParentSetter) {
    FIELDS(AllObjectToParentJoints, AnimatorToBeTPosed, TPoseAnimationName, AutoStart);
}

bool AttachableMesh::Attach(const std::vector<Ref<SceneObject>>& possibleParents) {
    for (const Ref<SceneObject>& parent : possibleParents) {
        if (!parent || (!AccessoriesParentName.empty() && parent->name != AccessoriesParentName)) continue;
        Object().SetParent(parent.Get(), Keep::Local);
        Object().SetLocalPosition(OffsetPosition);
        Object().SetLocalEulerAngles(OffsetEulerAngles);
        Object().SetLocalScale(LocalScale);
        return true;
    }
    return false;
}

void JointParentSetter::OnWake() {
    if (AutoStart) AutoConfigure();
}

void JointParentSetter::AutoConfigure() {
    if (std::exchange(isConfigured, true)) return;
    if (AnimatorToBeTPosed) {
        AnimatorToBeTPosed->Play(TPoseAnimationName);
        AnimatorToBeTPosed->Update(0.016f);
    }
    const SceneObject& model = Object().Parent() ? *Object().Parent() : Object();
    for (const ObjectToParentJoint& wanted : AllObjectToParentJoints) {
        SceneObject* part = model.FindDeep(wanted.GOName);
        SceneObject* joint = model.FindDeep(wanted.JointName);
        if (!part || !joint) continue;
        part->SetParent(joint, Keep::World);
        if (!wanted.WorldPositionStays) {
            part->SetLocalPosition(wanted.ManualLocalPosition);
            part->SetLocalEulerAngles(wanted.ManualLocalRotation);
        }
        part->SetLayerInChildren(Object().layer);
        parented.emplace_back(part);
    }
}

int JointParentSetter::InstantiateAndAttachChildren(const std::vector<Ref<AttachableMesh>>& templates) {
    AutoConfigure();
    int count = 0;
    for (const Ref<AttachableMesh>& source : templates) {
        if (!source) continue;
        AttachableMesh& copy = SceneObject::Clone(*source);
        if (!copy.Attach(parented)) {
            copy.Object().DestroyNow();
            continue;
        }
        copy.Object().SetLayerInChildren(Object().layer);
        copy.Object().SetActive(false);
        count++;
    }
    return count;
}
