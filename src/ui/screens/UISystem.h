#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/screens/UIObject.h"

/// Makes and keeps the screens of one kind, and applies the rules of that kind. Only UIManager uses it to show and hide.
class UISystem {
public:
    virtual ~UISystem() = default;

    bool HandlesTypeOf(const TypeInfo& screen) const { return screen.IsA(kind); }
    /// The first screen made that is of this class or derives from it; made now when there is none.
    UIObject& Get(const TypeInfo& screen);
    /// One of them that is up; null when there is none.
    UIObject* FindShown(const TypeInfo& screen) const;

    virtual void Show(UIObject& screen) = 0;
    virtual void Hide(UIObject& screen) = 0;
    virtual void HideAll(const TypeInfo& screens) = 0;
    /// Whether HideAll means this screen. Pages for developers stay when everything else of its kind goes.
    bool IsMeant(const UIObject& screen, const TypeInfo& screens) const;
    virtual void ShowByClass(UIObject& screen) { Show(screen); }
    virtual void HideByClass(UIObject& screen) { Hide(screen); }
    /// A screen that was to come later stays away.
    virtual void ForgetWaiting(UIObject&) {}

    /// Goes on with every motion; called once a frame.
    void MoveAll();

    const std::vector<Ref<UIObject>>& GetAllActiveObjects() const { return activeObjects; }
    std::vector<std::string> GetAllInstancesForDebug() const;

protected:
    explicit UISystem(const TypeInfo& kind) : kind(kind) {}

    void AddActive(UIObject& screen);
    void RemoveActive(const UIObject& screen);

    std::vector<Ref<UIObject>> activeObjects;
    std::vector<Ref<UIObject>> instances;  // in the order in which they were made

private:
    /// The layout that carries a screen of this class: the one of its own name, else the first one of a subclass.
    std::string LayoutOf(const TypeInfo& screen) const;

    const TypeInfo& kind;
};

/// One current page. A new page comes when the old one has gone.
class UIPageSystem final : public UISystem, public Tracked {
public:
    UIPageSystem() : UISystem(TypeOf<UIPage>()) {}

    Ref<UIObject> CurrentPage;   // none while the old page is still leaving
    Ref<UIObject> PreviousPage;  // where the back key leads
    Event<UIObject*> PageChanged;

    void Show(UIObject& page) override;
    void Hide(UIObject& page) override;
    void HideAll(const TypeInfo&) override;
    void ForgetWaiting(UIObject& page) override;
    /// The page before the current one, once; then the home page. Nothing while a page is leaving already.
    void ReturnToPreviousPage();

private:
    void MakeCurrent(UIObject& page);
    void OnSwapPageOnHiding(UIObject* leaving);
    void CancelSwap();

    Ref<UIObject> leavingPage, followingPage;  // both set while one page makes way for another
};

/// A stack of popups; the last one shown is on top.
class UIPopupSystem final : public UISystem, public Tracked {
public:
    UIPopupSystem() : UISystem(TypeOf<UIPopup>()) {}

    Event<UIObject*> PopupShowed;  // with the top popup or none, after every show and removal

    int ActivePopupsCount() const { return static_cast<int>(activeObjects.size()); }
    UIPopup* CurrentPopup() const;
    /// One that is up comes to lie above those that were shown later.
    void BringToTop(UIObject& popup);

    void Show(UIObject& popup) override;
    void Hide(UIObject& popup) override;
    void HideAll(const TypeInfo& popups) override;

private:
    void DeferredRemove(UIObject* popup);
    void Renumber();
};

/// Bars, covers and backgrounds: shown as they are.
class UISharedSystem final : public UISystem {
public:
    UISharedSystem() : UISystem(TypeOf<UISharedObject>()) {}

    void Show(UIObject& screen) override { screen.Show(); }
    void Hide(UIObject& screen) override { screen.Hide(); }
    void HideAll(const TypeInfo& screens) override;
    void ShowByClass(UIObject& screen) override { screen.ShowByClass(); }
    void HideByClass(UIObject& screen) override { screen.HideByClass(); }
};
