#include "matchview/labels/BallLabels.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Screen.h"
#include "engine/physics/Physics.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/Hole.h"
#include "gameplay/match/Match.h"

REGISTER(LabelSpace) {
    FIELDS(group, text);
}
REGISTER(UIPlayerIndicator) {
    FIELDS(Pointer, Indicator, Anim, TfLabel);
}

// Names

void LabelSpace::OnWake() {
    player = GetInParents<GolfPlayer>(true);
    if (group) usualScale = group->Object().LocalScale();
}

/// Whether the name would lie over somebody else's ball there.
bool LabelSpace::Covers(const Vector3& place, Balls balls) const {
    const Camera* camera = Camera::Main();
    const Match* match = Match::Instance();
    if (!camera || !match || !text) return false;
    const Vector3 across = camera->Object().Rotation() * Vector3::right, seen = camera->WorldToScreen(place);
    // In pixels. On a mirrored hole both the picture and the label are turned round.
    const float unit = std::fabs(camera->WorldToScreen(place + across).x - seen.x);
    const float width = text->PreferredWidth() * std::fabs(group->Object().Scale().x) * unit / 2, height = 0.06f * unit;

    const auto covers = [&](const Ref<GolfPlayer>& other) {
        if (!other || other == player || other->IsInHole || !other->Looks().BallGfxTransform->IsActive()) return false;
        if (balls == Balls::Resting && other->IsMoving()) return false;
        const Vector3 ball = camera->WorldToScreen(other->Looks().BallGfxTransform->Position());
        const float radius = other->BallRadius() * unit;
        return std::fabs(ball.x - seen.x) < width + radius && std::fabs(ball.y - seen.y) < height + radius;
    };
    return covers(match->ThePlayer) || std::ranges::any_of(match->GetPlayers(), covers);
}

float LabelSpace::WantedOpacity() const {
    constexpr float faint = 0.4f;
    const Match* match = Match::Instance();
    const bool showsDistances = match && match->IsInShootoutHole();
    if (player && player->IsInHole && !showsDistances) return 0;
    return !showsDistances && Covers(group->Object().Position(), Balls::All) ? faint : 1;
}

/// In a bunker the sand in front of the ball stands higher.
static bool IsInGround(const Vector3& place) {
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const Vector3 eye = camera->Object().Position(), way = place - eye;
    return Physics::Raycast({eye, way.Normalized()}, way.Length(), CourseLayers::Ground(), Triggers::Ignore).collider != nullptr;
}

void LabelSpace::ChooseSide() {
    const Vector3 above, below(0, -0.21f, -0.5f);  // and nearer to the camera, so that level ground doesn't hide it
    SceneObject& panel = group->Object();
    const bool isRolling = player->IsMoving();  // then it doesn't jump to and fro between those whom it passes
    const Match* match = Match::Instance();
    const bool isShootout = match && match->IsInShootoutHole();
    if (isShootout || !Covers(Object().ToWorldPoint(above), Balls::Resting)) return panel.SetLocalPosition(above);
    if (isRolling) return;
    const Vector3 lower = Object().ToWorldPoint(below);
    panel.SetLocalPosition(Covers(lower, Balls::Resting) || IsInGround(lower) ? above : below);
}

/// A name isn't cut off at the edge while its ball can be seen.
void LabelSpace::StayOnScreen() {
    const Camera* camera = Camera::Main();
    if (!camera || !text) return;
    SceneObject& panel = group->Object();
    const Vector3 middle = Object().ToWorldPoint({0, panel.LocalPosition().y, panel.LocalPosition().z});
    const Vector3 seen = camera->WorldToScreen(middle), beside = camera->WorldToScreen(middle + Object().Rotation() * Vector3::right);
    const float unit = beside.x - seen.x, screen = static_cast<float>(Screen::Width());  // pixels; below 0 on a mirrored hole
    const float air = 0.015f * screen;                                                   // beside the letters, which have an outline
    const float half = text->PreferredWidth() * std::fabs(panel.Scale().x * unit) / 2 + air;
    const bool isInSight = seen.z > 0 && seen.x > 0 && seen.x < screen && half * 2 < screen;
    const float shift = isInSight ? std::clamp(seen.x, half, screen - half) - seen.x : 0;
    panel.SetLocalPosition({unit != 0 ? shift / unit : 0, panel.LocalPosition().y, panel.LocalPosition().z});
}

void LabelSpace::ShowDistance() {
    constexpr float readFrom = 5, height = 0.22f;  // units: how far away it's as large as usual, and its two lines there
    const Camera* camera = Camera::Main();
    const Match& match = *Match::Instance();
    if (!camera) return;
    const Vector3 own = Object().Position(), across = camera->Object().Rotation() * Vector3::right;
    const float size = std::max(1.0f, Vector3::Distance(camera->Object().Position(), own) / readFrom), width = 2 * height * size;
    // Whoever lies nearer to the flag stands lower.
    int below = 0;
    const auto count = [&](const Ref<GolfPlayer>& other) {
        if (!other || other == player || !other->HasCompletedShootout()) return;
        const double nearer = other->GetFlagDistance() - player->GetFlagDistance();
        const Vector3 aside = other->Looks().BallGfxTransform->Position() - own;
        const bool isFirst = nearer < 0 || (nearer == 0 && other->ID() < player->ID());
        below += isFirst && std::fabs(Vector3::Dot(aside, across)) < width && aside.Length() < 2 * width;
    };
    count(match.ThePlayer);
    for (const Ref<GolfPlayer>& other : match.GetPlayers()) count(other);
    SceneObject& panel = group->Object();
    panel.SetLocalScale(usualScale * size);
    const Hole* hole = player->CurrentHole();
    const float sunk = hole ? std::max(0.0f, hole->GetHoleGfxPosition().y + height / 2 - own.y) : 0;  // in the cup
    panel.SetLocalPosition(Vector3::up * (sunk + height * (size - 1) / 2 + static_cast<float>(below) * height * size));
    group->SetAlpha(1);
    StayOnScreen();
}

void LabelSpace::OnLateFrame() {
    constexpr float changePerSecond = 4;
    if (!group || !player) return;
    if (const Match* match = Match::Instance(); match && match->IsInShootoutHole() && player->HasCompletedShootout()) return ShowDistance();
    group->Object().SetLocalScale(usualScale);
    if (player->IsPlayer()) return group->Object().SetLocalPosition({});
    ChooseSide();
    StayOnScreen();
    group->SetAlpha(Scalar::MoveTowards(group->Alpha(), WantedOpacity(), changePerSecond * FrameTime::Delta()));
}

// The arrow

void UIPlayerIndicator::OnStart() {
    Indicator->SetActive(false);
    player = GetInParents<GolfPlayer>(true);
    Match* match = Match::Instance();
    if (match && player && player->IsPlayer()) match->HoleOpened.Once(this, &UIPlayerIndicator::OnHoleOpened);
}

void UIPlayerIndicator::OnHoleOpened() {
    pointing.Stop();
    pointing = Start(WaitForAnimation());
}

bool UIPlayerIndicator::IsBallAbove() const {
    constexpr float beside = 0.35f, above = 0.8f;  // units
    const Camera* camera = Camera::Main();
    if (!camera) return false;
    const auto seen = [&](const Vector3& place) { return camera->WorldToScreen(place); };
    const Vector3 place = player->Looks().BallGfxTransform->Position(), own = seen(place);
    const float unit = std::fabs(seen(place + camera->Object().Rotation() * Vector3::right).x - own.x);  // pixels
    return std::ranges::any_of(Match::Instance()->GetPlayers(), [&](const Ref<GolfPlayer>& other) {
        if (!other || !other->Looks().BallGfxTransform->IsActive()) return false;
        const Vector3 way = seen(other->Looks().BallGfxTransform->Position()) - own;
        return std::fabs(way.x) < beside * unit && way.y > 0 && way.y < above * unit;
    });
}

/// From below it stands nearer to the camera, so that the ground doesn't hide it, and is as much smaller.
void UIPlayerIndicator::PointFrom(bool below) {
    Pointer->SetLocalPosition(below ? Vector3(0, 29, -420) : Vector3(0, -73, 0));
    Pointer->SetLocalScale(below ? Vector3(0.74f, -0.74f, 1) : Vector3::one);
    TfLabel->Object().SetLocalScale({1, below ? -1.0f : 1.0f, 1});
}

Routine UIPlayerIndicator::WaitForAnimation() {
    constexpr float beforeGo = 0.3f;
    TfLabel->SetKey("gameplay_you");
    Indicator->SetActive(false);
    const float entering = Anim->Length();
    co_await Seconds(std::max(0.0f, Match::Instance()->COUNTDOWN_DURATION_MS * 0.001f - entering + beforeGo));
    if (!Match::Instance()->IsInCountDown) co_return;  // the hole is played without one
    PointFrom(IsBallAbove());
    Indicator->SetActive(true);
    Anim->Restart();
    co_await Seconds(entering);
    Indicator->SetActive(false);
}
