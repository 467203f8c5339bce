#include "ui/screens/UISystem.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/Layout.h"
#include "ui/screens/UIManager.h"

namespace {
constexpr std::string_view homePage = "UIMain";
}

UIObject& UISystem::Get(const TypeInfo& screen) {
    for (const Ref<UIObject>& instance : instances)
        if (instance && instance->Type().IsA(screen)) return *instance;

    std::string layout = LayoutOf(screen);
    SceneObject* made = layout.empty() ? nullptr : Layout::Create(layout, &UIManager::Instance->CanvasForeground->Object());
    UIObject* found = made ? made->Get<UIObject>() : nullptr;
    Expect(found != nullptr && found->Type().IsA(screen),
           [&] { return Format("{} not found in the screens of {}", screen.name, kind.name); });
    made->name = layout;
    instances.push_back(found);
    found->Setup();
    return *found;
}

UIObject* UISystem::FindShown(const TypeInfo& screen) const {
    for (const Ref<UIObject>& instance : instances)
        if (instance && instance->Type().IsA(screen) && instance->IsShown()) return instance.Get();
    return nullptr;
}

bool UISystem::IsMeant(const UIObject& screen, const TypeInfo& screens) const {
    const bool isWholeKind = kind.IsA(screens);
    return screen.Type().IsA(screens) && !(isWholeKind && screen.BaseOffset == OffsetType::Debug);
}

void UISystem::MoveAll() {
    for (size_t i = 0; i < instances.size(); i++)  // a screen that has come may ask for another one
        if (instances[i] && instances[i]->IsAnimating() && instances[i]->Object().IsActive()) Ref<UIObject>(instances[i])->Move();
}

std::string UISystem::LayoutOf(const TypeInfo& screen) const {
    std::vector<std::string> names = Layout::Names();
    if (std::ranges::find(names, screen.name) != names.end()) return screen.name;
    for (const std::string& name : names) {
        const TypeInfo* type = Types::Find(name);
        if (type && type->IsA(screen)) return name;
    }
    return {};
}

std::vector<std::string> UISystem::GetAllInstancesForDebug() const {
    std::vector<std::string> lines;
    for (const Ref<UIObject>& screen : instances)
        if (screen) lines.push_back(screen->ObjectName() + " => " + (screen->Object().IsActive() ? "Enabled" : "Disabled"));
    return lines;
}

void UISystem::AddActive(UIObject& screen) {
    if (std::ranges::find(activeObjects, Ref<UIObject>(&screen)) == activeObjects.end()) activeObjects.push_back(&screen);
}

void UISystem::RemoveActive(const UIObject& screen) {
    std::erase_if(activeObjects, [&](const Ref<UIObject>& other) { return other == &screen; });
}

// Pages

void UIPageSystem::Show(UIObject& page) {
    if (leavingPage && leavingPage != &page) {  // a swap is under way: it only gets another goal
        followingPage = &page;
        return;
    }
    CancelSwap();
    if (CurrentPage && CurrentPage != &page) {
        UIObject& old = *CurrentPage;
        leavingPage = PreviousPage = &old;
        followingPage = &page;
        old.HideEnd.Once(this, &UIPageSystem::OnSwapPageOnHiding);
        UIManager::Instance->Hide(old);
        return;
    }
    bool isNew = !CurrentPage;
    MakeCurrent(page);
    page.PlayShowSound();
    page.Show();
    if (isNew) PageChanged.Raise(&page);
}

void UIPageSystem::MakeCurrent(UIObject& page) {
    CurrentPage = &page;
    if (PreviousPage == &page) PreviousPage = nullptr;  // it came back instead of leaving
    AddActive(page);
}

void UIPageSystem::OnSwapPageOnHiding(UIObject*) {
    Ref<UIObject> next = followingPage;
    CancelSwap();
    if (!next) return;
    MakeCurrent(*next);
    next->PlayShowSound();
    next->Show();
    PageChanged.Raise(next.Get());
}

void UIPageSystem::CancelSwap() {
    if (leavingPage) leavingPage->HideEnd.Remove(this, &UIPageSystem::OnSwapPageOnHiding);
    leavingPage = followingPage = nullptr;
}

void UIPageSystem::Hide(UIObject& page) {
    RemoveActive(page);
    if (CurrentPage == &page) CurrentPage = nullptr;
    page.PlayHideSound();
    page.Hide();
}

void UIPageSystem::HideAll(const TypeInfo&) {
    CancelSwap();
    CurrentPage = PreviousPage = nullptr;
    activeObjects.clear();
    std::vector<Ref<UIObject>> shown;
    std::ranges::copy_if(instances, std::back_inserter(shown), [](const Ref<UIObject>& page) { return page && page->Object().IsActive(); });
    for (const Ref<UIObject>& page : shown) page->HideAtOnce();
}

void UIPageSystem::ForgetWaiting(UIObject& page) {
    if (followingPage == &page) followingPage = nullptr;
}

void UIPageSystem::ReturnToPreviousPage() {
    if (leavingPage) return;
    Ref<UIObject> previous = PreviousPage;
    if (previous)
        UIManager::Instance->Show(*previous);
    else
        UIManager::Instance->Show(homePage);
    if (previous) PreviousPage = nullptr;  // the swap has just made it the page that is being left
}

// Popups

UIPopup* UIPopupSystem::CurrentPopup() const {
    return activeObjects.empty() ? nullptr : activeObjects.back().As<UIPopup>().Get();
}

void UIPopupSystem::Show(UIObject& popup) {
    if (popup.IsHiding()) popup.HideAtOnce();  // wanted again while it leaves: it comes anew
    if (!popup.Object().IsActive()) {
        AddActive(popup);
        popup.Show();
        popup.Offset = popup.BaseOffset + ActivePopupsCount();
        popup.PlayShowSound();
    }
    PopupShowed.Raise(CurrentPopup());
}

void UIPopupSystem::BringToTop(UIObject& popup) {
    const auto found = std::ranges::find(activeObjects, Ref<UIObject>(&popup));
    if (found == activeObjects.end()) return;
    std::rotate(found, found + 1, activeObjects.end());
    Renumber();
    UIManager::Instance->ForceSortActiveObjects();
    PopupShowed.Raise(CurrentPopup());
}

void UIPopupSystem::Hide(UIObject& popup) {
    popup.HideEnd.Once(this, &UIPopupSystem::DeferredRemove);
    popup.Hide();
    popup.PlayHideSound();
}

void UIPopupSystem::DeferredRemove(UIObject* popup) {
    popup->HideEnd.Remove(this, &UIPopupSystem::DeferredRemove);
    RemoveActive(*popup);
    Renumber();
    PopupShowed.Raise(CurrentPopup());
}

void UIPopupSystem::HideAll(const TypeInfo& popups) {
    std::vector<Ref<UIObject>> matching;
    for (const Ref<UIObject>& popup : activeObjects)
        if (popup && IsMeant(*popup, popups)) matching.push_back(popup);
    for (const Ref<UIObject>& popup : matching) {
        popup->HideEnd.Remove(this, &UIPopupSystem::DeferredRemove);
        RemoveActive(*popup);
        popup->HideAtOnce();
    }
    Renumber();
}

void UIPopupSystem::Renumber() {
    for (size_t i = 0; i < activeObjects.size(); i++)
        if (activeObjects[i]) activeObjects[i]->Offset = activeObjects[i]->BaseOffset + static_cast<int>(i);
}

// Bars, covers and backgrounds

void UISharedSystem::HideAll(const TypeInfo& screens) {
    for (const Ref<UIObject>& screen : std::vector(instances))
        if (screen && screen->Type().IsA(screens) && screen->Object().IsActive()) screen->HideAtOnce();
}
