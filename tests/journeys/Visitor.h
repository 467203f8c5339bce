#pragma once

#include <functional>
#include <string>

#include "journeys/Journey.h"
#include "ui/screens/UIManager.h"

/// Somebody who finds his way by what he sees: waits until a thing can be touched, scrolls to it, and answers whatever comes over the home
/// page. What can't be done in time is an exception.
class Visitor {
public:
    static bool IsUp(const std::string& screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static UIPopup* TopPopup() { return UIManager::Instance->Popups().CurrentPopup(); }

protected:
    explicit Visitor(Journey::Player player = Journey::Player::Known) : journey(Game::Show::Nothing, player) {}
    ~Visitor() = default;

    /// All screens that are up, for whoever reads what went wrong.
    static std::string Situation();
    /// The first of its kind on a screen that is meant; null when there is none.
    template <typename T>
    static SceneObject* FindIn(const char* screen, const std::function<bool(T&)>& isMeant) {
        UIObject* shown = UIManager::Instance->FindShown(screen);
        if (!shown) return nullptr;
        for (T* each : shown->Object().GetAllInChildren<T>())
            if (isMeant(*each)) return &each->Object();
        return nullptr;
    }

    void WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds = 10);
    void Tap(const std::string& what, const std::function<SceneObject*()>& find);
    void Tap(const std::string& name);
    void TapIn(const std::string& screen, const std::string& name);
    /// If it can be touched right now.
    static void TapIfInReach(SceneObject* object);

    /// From wherever he is, until nothing comes up any more.
    void ComeHome();
    /// The button of that popup where he doesn't want the usual one; null elsewhere.
    virtual const char* Choose(const std::string& /*popup*/) { return nullptr; }

    Journey journey;

private:
    void ScrollTo(SceneObject* object);
    void GoOn();
    void Answer(UIPopup& popup);
};
