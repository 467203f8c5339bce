#include "customization/looks/JointParentSetter.h"

REGISTER(AttachableMesh) {
    Field("AccessoriesParentName", &AttachableMesh::AccessoriesParentName);
    Field("OffsetPosition", &AttachableMesh::OffsetPosition);
    Field("OffsetEulerAngles", &AttachableMesh::OffsetEulerAngles);
    Field("LocalScale", &AttachableMesh::LocalScale);
}
REGISTER(JointParentSetter::ObjectToParentJoint) {
    using Joint = JointParentSetter::ObjectToParentJoint;
    Field("GOName", &Joint::GOName);
    Field("JointName", &Joint::JointName);
    Field("WorldPositionStays", &Joint::WorldPositionStays);
    Field("ManualLocalPosition", &Joint::ManualLocalPosition);
    Field("ManualLocalRotation", &Joint::ManualLocalRotation);
}
REGISTER(AutoLayerChilds) {}
REGISTER(JointParentSetter) {
    Field("AllObjectToParentJoints", &JointParentSetter::AllObjectToParentJoints);
    Field("AnimatorToBeTPosed", &JointParentSetter::AnimatorToBeTPosed);
    Field("TPoseAnimationName", &JointParentSetter::TPoseAnimationName);
    Field("AutoStart", &JointParentSetter::AutoStart);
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
