#include "journeys/Visitor.h"

#include <algorithm>
#include <map>

#include "engine/canvas/Pointer.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"

std::string Visitor::Situation() {
    std::string situation;
    if (UIManager::Instance)
        for (const Ref<UIObject>& screen : UIManager::Instance->GetAllActiveObjects())
            if (screen) situation += screen->Object().name + " ";
    return situation;
}

// Taps

static Vector2 Middle(SceneObject& object) {
    const RectPlace& place = RectPlace::Of(object);
    return place.ToScreen(place.Area().Center());
}

static bool IsInReach(SceneObject* object) {
    const SceneObject* touched = object ? Pointer::ObjectAt(Middle(*object)) : nullptr;
    return touched && (touched->IsChildOf(*object) || object->IsChildOf(*touched));
}

void Visitor::TapIfInReach(SceneObject* object) {
    if (IsInReach(object)) Input::Tap(Middle(*object));
}

/// Some popups open by themselves over the home page, just when he wants to go on.
static bool IsUnderNews(const SceneObject* object) {
    const UIPopup* news = Visitor::TopPopup();
    return object && news && Visitor::IsUp("UIMain") && !object->IsChildOf(news->Object());
}

void Visitor::WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds) {
    Expect(journey.Play(condition, seconds), [&] { return "waited in vain for " + what; });
}

void Visitor::Tap(const std::string& what, const std::function<SceneObject*()>& find) {
    journey.Play([&] { return IsInReach(find()); }, 2);
    if (IsUnderNews(find())) ComeHome();
    for (int drag = 0; drag < 30 && !IsInReach(find()); drag++) ScrollTo(find());
    WaitFor(what + " to tap", [&] { return IsInReach(find()); });
    journey.Pass(0.3);
    SceneObject* object = find();
    if (!IsInReach(object)) return Tap(what, find);  // it went away, or something came over it
    Input::Tap(Middle(*object));
    journey.Pass(0.3);
}

void Visitor::Tap(const std::string& name) {
    Tap(name, [&] { return journey.Find(name); });
}

void Visitor::TapIn(const std::string& screen, const std::string& name) {
    Tap(screen + "/" + name, [&] {
        const UIObject* shown = UIManager::Instance->FindShown(screen);
        return shown ? shown->Object().FindDeep(name) : nullptr;
    });
}

/// A little nearer to the middle, where a list can be dragged.
void Visitor::ScrollTo(SceneObject* object) {
    if (!object) return journey.Pass(0.2);
    constexpr int steps = 8;
    const Vector2 middle = Screen::Size() * 0.5f;
    const float farthest = middle.y * 0.5f, way = std::clamp(middle.y - Middle(*object).y, -farthest, farthest);
    const Vector2 from = middle - Vector2{0, way * 0.5f}, to = from + Vector2{0, way};
    Input::FeedTouch(TouchPhase::Began, from);
    for (int step = 1; step <= steps; step++) {
        journey.Pass(0.02);
        Input::FeedTouch(TouchPhase::Moved, Vector2::Lerp(from, to, static_cast<float>(step) / steps));
    }
    journey.Pass(0.2);  // so that it doesn't run on
    Input::FeedTouch(TouchPhase::Ended, to);
    journey.Pass(0.1);
}

// The way home

void Visitor::ComeHome() {
    const double end = RealTime::Now() + 200;
    for (int quiet = 0; quiet < 2; journey.Pass(0.7)) {
        Expect(RealTime::Now() < end, "no way home");
        quiet = IsUp("UIMain") && !TopPopup() ? quiet + 1 : 0;
        if (quiet == 0) GoOn();
    }
}

void Visitor::GoOn() {
    if (TopPopup()) return Answer(*TopPopup());
    const bool areCards = IsUp("UIOpenBoxPage") || IsUp("UIOpenPiggyBankPage");
    for (const char* way : {"btBack", "BtBack", "Home"})
        if (SceneObject* button = journey.Find(way); button && (way == std::string("btBack") || !areCards)) return TapIfInReach(button);
    if (areCards) Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
}

void Visitor::Answer(UIPopup& popup) {
    static const std::map<std::string, const char*> usual = {
        {"UIBoxPrizePopup", "btOpenPrize"},     {"UIClaimRewardPopup", "btOk"},
        {"UIGenericPrizePopup", "continueBtn"}, {"UILeaderboardPrizePopup", "collectBtn"},
        {"UILevelUpPopup", "CollectBtn"},       {"UIMultiplePrizePopup", "button"},
        {"UINetworkPopup", "btRetry"},          {"UIPrivacyPolicyPopup", "btAccept"},
        {"UIPromoPopup", "exitButton"},         {"UIUserRatePopup", "btNo"},
    };
    const std::string name = popup.Object().name;
    const char* chosen = Choose(name);
    if (const auto known = usual.find(name); !chosen) chosen = known == usual.end() ? "btClose" : known->second;
    SceneObject* button = popup.Object().FindDeep(chosen);
    if (button && button->IsActive())
        TapIfInReach(button);
    else if (!popup.IsAnimating())
        Input::Press(Key::Back);
}
