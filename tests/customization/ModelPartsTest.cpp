#include "customization/Wardrobe.h"
#include "customization/looks/DynamicAnimatorSyncher.h"
#include "customization/looks/JointParentSetter.h"
#include "customization/looks/MaterialSharer.h"
#include "engine/picture/MeshRenderer.h"

namespace {

constexpr const char* model = R"(<object name="model">
  <object name="rig"><object name="hand" position="1 0 0"/></object>
  <object name="glove" position="3 0 0"/>
  <object name="hat"/>
  <object name="setter">
    <JointParentSetter><AllObjectToParentJoints>
      <glove GOName="glove" JointName="hand" ManualLocalPosition="0 1 0"/>
      <hat GOName="hat" JointName="head"/>
    </AllObjectToParentJoints></JointParentSetter>
  </object>
</object>)";

// Parts hang on the joints of a rig, and what packs bring hangs on those parts.
TEST(ModelParts, HangOnTheirJoints) {
    Wardrobe world;
    const Ref<SceneObject> source = Layout::Parse(model, "test");
    SceneObject& body = SceneObject::Clone(*source);
    source->DestroyNow();
    auto& setter = *body.GetInChildren<JointParentSetter>();
    struct Case {
        const char *name, *parent;
        int attached;
    };
    for (auto [name, parent, attached] : {Case{"ring", "glove", 1}, Case{"watch", "", 1}, Case{"feather", "hat", 0}}) {
        SCOPED_TRACE(name);
        auto& part = SceneObject::Create(name).Add<AttachableMesh>();
        part.AccessoriesParentName = parent;
        part.OffsetPosition = {0, 0, 2};
        EXPECT_EQ(setter.InstantiateAndAttachChildren({&part}), attached);
        EXPECT_EQ(body.FindDeep(name) != nullptr, attached == 1);
    }
    EXPECT_EQ(body.Find("rig/hand/glove")->LocalPosition(), (Vector3{0, 1, 0}));
    EXPECT_EQ(body.FindDeep("ring")->Position(), (Vector3{1, 1, 2}));
    EXPECT_FALSE(body.FindDeep("ring")->IsActive()) << "until it is worn";
}

TEST(ModelParts, MoveAlikeAndLookAlike) {
    Wardrobe world;
    Assets::LoadText(
        R"(<assets><AnimatorController name="both"><states><state name="Idle"/><state name="Wave"/><state name="Run"/></states></AnimatorController></assets>)",
        "test");
    SceneObject &master = SceneObject::Create("master"), &slave = SceneObject::Create("slave");
    for (SceneObject* one : {&master, &master, &slave}) one->Add<Animator>().SetController(Assets::Find<AnimatorController>("both"));
    auto& follower = slave.Add<DynamicAnimatorSyncher>();
    EXPECT_EQ(follower.ToString(), "Not initialized");
    follower.MasterAnimator = master.Get<Animator>();
    follower.MasterToSlaveLayers = {{.MasterLayer = 1, .AnimationsToMirror = {"Wave"}, .SlaveDefaultAnimation = "Idle"},
                                    {.MasterLayer = 2, .SlaveLayer = 3}};  // there is no such layer
    EXPECT_EQ(follower.ToString(), "Mirrored Layers: 1 -> 0 (1 clips), 2 -> 3 (0 clips)");
    for (auto [masterState, slaveState] : {std::pair{"Wave", "Wave"}, {"Run", "Idle"}, {"Wave", "Wave"}}) {
        master.GetAll<Animator>()[1]->Play(masterState);
        world.RunFrame();
        EXPECT_TRUE(slave.Get<Animator>()->IsIn(slaveState)) << masterState;
    }

    auto& own = master.Add<MeshRenderer>();
    auto& other = slave.Add<MeshRenderer>();
    own.SetSharedMaterials({Material::Find("ball")});
    other.SetSharedMaterials({Material::Find("ink")});
    auto& sharer = master.Add<MaterialSharer>();
    sharer.RendererToShareWith = {&other};
    sharer.OnMaterialChanged();
    EXPECT_EQ(other.SharedMaterial(), own.SharedMaterial());
}

}  // namespace
