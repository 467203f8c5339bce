#include "TestWorld.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/data/Log.h"
#include "engine/math/Color.h"

/// Stands for a widget whose values clips move.
class Picture final : public Component {
public:
    float alpha = 1;
    Color tint;
    std::string sprite;
    Vector2 offset;
    std::string heard;

    void SetOffset(const Vector2& value) { offset = value, moves++; }
    void Hear(std::string what) { heard += what + "; "; }
    void HearIdle() { Hear("idle"); }
    int moves = 0;
};
REGISTER(Picture) {
    FIELDS(alpha, tint, sprite);
    Field("offset", &Picture::SetOffset);
    METHODS(Hear, HearIdle);
}

namespace {

constexpr const char* clips = R"xml(<clips>
  <AnimationClip name="show">
    <tracks>
      <track what="alpha" keys="0 0, 1 1 Linear"/>
      <track what="offset" keys="0 0 -100, 1 0 0 Linear"/>
      <track path="Icon" what="position.x" keys="0 0, 0.5 10 Linear, 1 10"/>
      <track path="Icon" what="scale" keys="0 1, 0.5 2 Hold, 1 2"/>
      <track path="Icon" what="rotation" keys="0 0, 1 90 Linear"/>
      <track path="Icon" what="sprite" keys="0 sp_a, 0.5 sp_b"/>
      <track path="Icon" what="tint" keys="0 #000, 1 #FFF Linear"/>
      <track path="Glow" what="active" keys="0 false, 0.5 true"/>
    </tracks>
    <events> <event time="0" call="Hear(start)"/> <event time="0.5" call="Hear(half)"/> <event time="1" call="Hear(end)"/> </events>
  </AnimationClip>
  <AnimationClip name="hide"> <tracks> <track what="alpha" keys="0 1, 0.5 0 Linear"/> </tracks> </AnimationClip>
  <AnimationClip name="spin" end="Loop" length="1"> <events> <event time="0" call="Hear(round)"/> </events> </AnimationClip>
  <AnimationClip name="badge_idle" end="Loop" length="0.5"/>
  <AnimatorController name="badge">
    <any> <go to="Idle" on="ForceIdle"/> </any>
    <states>
      <state name="Idle" clip="badge_idle" entered="HearIdle">
        <ways> <go to="Entering" on="EnterFromRight"/> <go to="Gone" when="Over !Kept"/> </ways>
      </state>
      <state name="Entering" clip="hide" speed="2"> <ways> <go to="Idle"/> </ways> </state>
      <state name="Gone"/>
    </states>
  </AnimatorController>
</clips>)xml";

class AnimationTest : public testing::Test {
protected:
    AnimationTest() {
        Assets::LoadText(clips, "clips");
        icon.Add<Picture>();
        SceneObject::Create("Glow", &object);
    }
    ~AnimationTest() override { Assets::UnloadAll(); }

    AnimationClip& Clip(const char* name) { return *Assets::Find<AnimationClip>(name); }
    void Run(float seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 10 + 0.5f); i++) test.RunFrame(0.1);
    }

    TestWorld test;
    SceneObject& object = SceneObject::Create("Panel");
    Picture& picture = object.Add<Picture>();
    SceneObject& icon = SceneObject::Create("Icon", &object);
    ClipPlayer& player = object.Add<ClipPlayer>();
};

TEST_F(AnimationTest, ClipMovesEverythingItNames) {
    player.AddClip(Clip("show"));
    EXPECT_TRUE(player.Play());
    EXPECT_EQ(picture.alpha, 1) << "clips are written in their turn of the frame";
    Run(0.1f);
    EXPECT_EQ(picture.alpha, 0) << "the first frame shows the first picture";
    EXPECT_EQ(picture.heard, "start; ");
    Run(0.3f);
    Picture& small = *icon.Get<Picture>();
    EXPECT_NEAR(picture.alpha, 0.3f, 1e-5f);
    EXPECT_NEAR(picture.offset.y, -70, 1e-3f);
    EXPECT_NEAR(icon.LocalPosition().x, 6, 1e-4f);
    EXPECT_EQ(icon.LocalScale().x, 1);
    EXPECT_NEAR(icon.LocalEulerAngles().z, 27, 1e-3f);
    EXPECT_EQ(small.sprite, "sp_a");
    EXPECT_NEAR(small.tint.g, 0.3f, 0.01f);
    EXPECT_FALSE(object.Find("Glow")->IsActiveSelf());
    Run(0.3f);
    EXPECT_EQ(icon.LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(small.sprite, "sp_b");
    EXPECT_TRUE(object.Find("Glow")->IsActiveSelf());
    Run(0.5f);
    EXPECT_EQ(picture.heard, "start; half; end; ");
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(picture.alpha, 1) << "the last pose stays";
    EXPECT_EQ(player.State("show")->NormalizedTime(), 1);
    picture.alpha = 0.2f;
    Run(0.2f);
    EXPECT_EQ(picture.alpha, 0.2f) << "a clip writes only while it plays";
}

TEST_F(AnimationTest, ClipPlayerFollowsItsOrders) {
    player.clips = {&Clip("show"), &Clip("hide"), &Clip("spin")};
    EXPECT_EQ(player.ClipCount(), 3);
    EXPECT_EQ(player.DefaultClip(), &Clip("show"));
    EXPECT_FALSE(player.Play("no such clip"));

    player.Play("show");
    Run(0.5f);
    player.Play("show");
    Run(0.1f);
    EXPECT_NEAR(picture.alpha, 0.5f, 1e-5f) << "it goes on";
    player.Restart("show");
    Run(0.1f);
    EXPECT_EQ(picture.alpha, 0);

    // Standing in the end pose, within the call
    for (float speed : {0.0f, 1.0f}) {
        player.Stop();
        player.State("show")->speed = speed;
        player.Play("show");
        player.State("show")->SetNormalizedTime(1);
        picture.alpha = 0;
        player.Sample();
        EXPECT_EQ(picture.alpha, 1);
    }
    player.State("show")->speed = 0;
    player.State("show")->SetNormalizedTime(0.25f);
    Run(0.5f);
    EXPECT_EQ(picture.alpha, 0.25f) << "code moves the time";
    EXPECT_TRUE(player.IsPlaying("show"));

    player.State("show")->speed = -2;
    player.State("show")->SetNormalizedTime(1);
    Run(0.3f);
    EXPECT_NEAR(picture.alpha, 0.4f, 1e-5f) << "backwards";
    player.State("show")->speed = 1;

    player.Play("hide");
    EXPECT_FALSE(player.IsPlaying("show"));
    Run(0.7f);
    EXPECT_EQ(picture.alpha, 0);
    player.Play("hide");
    Run(0.1f);
    EXPECT_EQ(picture.alpha, 1) << "one that has ended begins anew";

    // Cross-fade: hide stands still at 1, show at 0.5
    player.State("hide")->speed = 0;
    player.State("show")->speed = 0;
    player.CrossFade("show", 0.4f);
    player.State("show")->time = 0.5f;
    Run(0.3f);
    EXPECT_NEAR(picture.alpha, 0.75f, 1e-4f);
    Run(0.3f);
    EXPECT_NEAR(picture.alpha, 0.5f, 1e-4f);
    EXPECT_FALSE(player.IsPlaying("hide"));
}

TEST_F(AnimationTest, PosesOfAnInactiveObject) {
    player.clips = {&Clip("show")};
    object.SetActive(false);
    EXPECT_FALSE(player.Play());
    player.SampleAt("", 5);
    EXPECT_EQ(picture.alpha, 1) << "held at the end of the clip";
    player.SampleAtNormalized("show", 0.5f);
    EXPECT_EQ(picture.alpha, 0.5f);
    player.Reset();
    EXPECT_EQ(picture.alpha, 0);

    player.playOnEnable = true;
    for (int i = 0; i < 2; i++) {
        object.SetActive(true);
        Run(0.3f);
        EXPECT_NEAR(picture.alpha, 0.2f, 1e-5f) << "each time it is shown";
        object.SetActive(false);
        EXPECT_FALSE(player.IsPlaying());
    }
}

TEST_F(AnimationTest, EventsOfSharedAndLoopingClips) {
    player.AddClip(Clip("spin"));
    SceneObject& twin = SceneObject::Clone(object);
    if (Clip("spin").events.size() < 2) Clip("spin").AddEvent(0.5f, "HearIdle");
    for (SceneObject* each : {&object, &twin}) {
        each->Get<ClipPlayer>()->AddClip(Clip("spin"));
        each->Get<ClipPlayer>()->Play("spin");
    }
    Run(2.3f);
    EXPECT_EQ(picture.heard, "round; idle; round; idle; round; ");
    EXPECT_EQ(twin.Get<Picture>()->heard, picture.heard);
    EXPECT_TRUE(player.IsPlaying());
}

TEST_F(AnimationTest, AnimatorWalksItsStates) {
    auto& animator = object.Add<Animator>();
    EXPECT_EQ(animator.CurrentState(), "");
    animator.SetController(Assets::Find<AnimatorController>("badge"));
    EXPECT_TRUE(animator.IsIn("Idle"));
    EXPECT_EQ(picture.heard, "idle; ");
    std::string left;
    animator.StateLeft.Do(&animator, [&](const std::string& state) { left += state + "; "; });

    Run(0.3f);
    EXPECT_TRUE(animator.IsIn("Idle"));
    animator.SetTrigger("EnterFromRight");
    Run(0.2f);
    EXPECT_TRUE(animator.IsIn("Entering"));
    EXPECT_NEAR(animator.NormalizedTime(), 0.4f, 1e-4f) << "at double speed";
    EXPECT_NEAR(picture.alpha, 0.6f, 1e-4f);
    Run(0.4f);
    EXPECT_TRUE(animator.IsIn("Idle")) << "by itself, when the clip has ended";
    EXPECT_EQ(left, "Idle; Entering; ");

    animator.SetBool("Kept", true);
    animator.SetBool("Over", true);
    Run(0.2f);
    EXPECT_TRUE(animator.IsIn("Idle"));
    animator.SetBool("Kept", false);
    Run(0.1f);
    EXPECT_TRUE(animator.IsIn("Gone"));
    animator.SetBool("Over", false);
    animator.SetTrigger("ForceIdle");
    Run(0.1f);
    EXPECT_TRUE(animator.IsIn("Idle"));

    EXPECT_TRUE(animator.Play(Animator::HashOf("Entering"), 0.5f));
    EXPECT_EQ(animator.CurrentStateHash(), Animator::HashOf("Entering"));
    animator.Update(0);
    EXPECT_NEAR(picture.alpha, 0.5f, 1e-4f);
    LogCapture log;
    EXPECT_FALSE(animator.Play("Nowhere"));
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
    EXPECT_EQ(animator.Clips().size(), 2u);
}

TEST_F(AnimationTest, MistakesInClipsAreToldAndSkipped) {
    LogCapture log;
    auto loaded = Assets::LoadText(R"(<clips><AnimationClip name="bad"><tracks>
        <track path="Nobody" what="alpha" keys="0 0, 1 1"/>
        <track what="nothing" keys="0 0, 1 1"/>
        <track what="alpha" keys="0 0, x 3, -1 2, 0.5 1 2, 1 1 Linear"/>
        </tracks></AnimationClip></clips>)",
                                   "bad.xml");
    EXPECT_EQ(log.Count(LogLevel::Warning), 3) << "three broken keys";
    player.AddClip(Clip("bad"));
    player.SampleAt("bad", 0.5f);
    EXPECT_EQ(log.Count(LogLevel::Warning), 5);
    EXPECT_EQ(picture.alpha, 0.5f);
}

}  // namespace
