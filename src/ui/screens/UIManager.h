#pragma once

#include <memory>

#include "engine/canvas/Canvas.h"
#include "ui/screens/UISystem.h"

class UIFader;

/// The one way to open, close and find a screen:
///
///     UIManager::Instance->Show<UIQuitPopup>()->SetReason(reason);
///
/// All calls of a class make its screen when it doesn't exist yet. They give null only for a class that no screen system knows.
class UIManager final : public Component {
public:
    static inline Ref<UIManager> Instance;

    // Every screen is a child of the foreground, in the order of its offset.
    Ref<RectPlace> CanvasForeground, CanvasBackground;
    Ref<UIFader> Fader;

    template <typename T>
    T* Get() {
        return As<T>(GetScreen(TypeOf<T>()));
    }
    template <typename T>
    T* Show() {
        return As<T>(ShowScreen(TypeOf<T>()));
    }
    template <typename T>
    T* Hide() {
        return As<T>(HideScreen(TypeOf<T>()));
    }
    /// Closes every screen of this class or a subclass, without motion or sound.
    template <typename T>
    void HideAll() {
        HideAllScreens(TypeOf<T>());
    }
    /// True from the end of the frame that showed one until it has gone.
    template <typename T>
    bool IsActiveInScene() const {
        for (const Ref<UIObject>& screen : activeObjects)
            if (screen.As<T>()) return true;
        return false;
    }
    void Show(UIObject& screen);
    void Hide(UIObject& screen);
    // The same for a class that only a higher room knows, by its registered name. Nothing while there is no such class.
    UIObject* Show(std::string_view screenClass);
    void Hide(std::string_view screenClass);
    /// The screen of that class if it is up; null otherwise.
    UIObject* FindShown(std::string_view screenClass) const;

    UIPageSystem& Pages() { return (*systems)->pages; }
    UIPopupSystem& Popups() { return (*systems)->popups; }
    template <typename T>
    UISystem* GetSystem() {
        return SystemOf(TypeOf<T>());
    }
    const std::vector<UISystem*>& GetAllSystems() const { return (*systems)->all; }
    /// From the lowest to the highest.
    const std::vector<Ref<UIObject>>& GetAllActiveObjects() const { return activeObjects; }

    void HandleBackButton();
    void HideTopPage();
    void RemoveFromActive(const UIObject& screen);
    void ForceSortActiveObjects();

    /// All touches of screens, on or off.
    static bool InputsEnabled();
    static void SetInputsEnabled(bool on);
    /// True for the first who asks at a moment of the game's time: one tap can't be taken twice.
    static bool IsInputValid();
    /// Whether a notch covers a part of the screen: never on the devices that this game runs on.
    static constexpr bool IsIPhoneX() { return false; }

    /// Screens ask it whether the manager sent the call; each answer is good for one time.
    bool IsApprovedToBeShown(UIObject& screen) { return Consume(approvedToBeShown, screen); }
    bool IsApprovedToBeHidden(UIObject& screen) { return Consume(approvedToBeHidden, screen); }

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override;

private:
    template <typename T>
    static T* As(UIObject* screen) {
        return dynamic_cast<T*>(screen);
    }

    UISystem* SystemOf(const TypeInfo& screen) const;
    UIObject* GetScreen(const TypeInfo& type);
    UIObject* ShowScreen(const TypeInfo& type);
    UIObject* HideScreen(const TypeInfo& type);
    void HideAllScreens(const TypeInfo& type);
    void Open(UIObject& screen, void (UISystem::*show)(UIObject&));
    void Close(UIObject& screen, void (UISystem::*hide)(UIObject&));

    void Approve(std::vector<Ref<UIObject>>& approvals, UIObject& screen);
    static bool Consume(std::vector<Ref<UIObject>>& approvals, UIObject& screen);
    void AddUIObjectToActives(UIObject* screen);
    void RemoveUIObjectFromActives(UIObject* screen);

    struct Systems {
        UIPageSystem pages;
        UIPopupSystem popups;
        UISharedSystem shared;
        std::vector<UISystem*> all{&pages, &popups, &shared};
    };
    NotCloned<std::unique_ptr<Systems>> systems;  // made when the manager wakes

    std::vector<Ref<UIObject>> activeObjects, waitForAddObjects;
    std::vector<Ref<UIObject>> approvedToBeShown, approvedToBeHidden;
    static inline double lastInputTime = -1;
};
