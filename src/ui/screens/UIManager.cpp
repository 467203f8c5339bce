#include "ui/screens/UIManager.h"

#include <algorithm>
#include <ranges>

#include "core/time/TimeManager.h"
#include "engine/canvas/Pointer.h"
#include "engine/data/Log.h"
#include "engine/objects/Layout.h"
#include "ui/screens/UIFader.h"
#include "ui/widgets/UIEnhancedButton.h"

REGISTER(UIManager) {
    Field("UIForeground", &UIManager::CanvasForeground);
    Field("UIBackground", &UIManager::CanvasBackground);
}

void UIManager::OnWake() {
    if (Instance) return Object().Destroy();
    Instance = this;
    systems = std::make_unique<Systems>();
    Layout::Refine(TypeOf<Button>(), TypeOf<UIEnhancedButton>());
    if (!CanvasForeground)
        if (SceneObject* foreground = World::Current().Find("UIForeground")) CanvasForeground = &RectPlace::Of(*foreground);
    if (!CanvasBackground)
        if (SceneObject* background = World::Current().Find("UIBackground")) CanvasBackground = &RectPlace::Of(*background);
    lastInputTime = -1;
    UIEnhancedButton::ForgetClicks();
}

void UIManager::OnStart() {
    Fader = Show<UIFader>();
}

void UIManager::OnDestroy() {
    if (Instance == this) Instance = nullptr;
}

// Finding and opening

UISystem* UIManager::SystemOf(const TypeInfo& screen) const {
    for (UISystem* system : GetAllSystems())
        if (system->HandlesTypeOf(screen)) return system;
    return nullptr;
}

UIObject* UIManager::GetScreen(const TypeInfo& type) {
    UISystem* system = SystemOf(type);
    return system ? &system->Get(type) : nullptr;
}

UIObject* UIManager::ShowScreen(const TypeInfo& type) {
    UIObject* screen = GetScreen(type);
    if (screen) Open(*screen, &UISystem::ShowByClass);
    return screen;
}

UIObject* UIManager::HideScreen(const TypeInfo& type) {
    UIObject* screen = GetScreen(type);
    if (screen) Close(*screen, &UISystem::HideByClass);
    return screen;
}

void UIManager::Show(UIObject& screen) {
    Open(screen, &UISystem::Show);
}
void UIManager::Hide(UIObject& screen) {
    Close(screen, &UISystem::Hide);
}

void UIManager::Open(UIObject& screen, void (UISystem::*show)(UIObject&)) {
    UISystem* system = SystemOf(screen.Type());
    if (!system || screen.ShowOnceGone(true)) return;
    screen.ShowStart.Once(this, &UIManager::AddUIObjectToActives);
    Approve(approvedToBeShown, screen);
    (system->*show)(screen);
}

void UIManager::Close(UIObject& screen, void (UISystem::*hide)(UIObject&)) {
    UISystem* system = SystemOf(screen.Type());
    if (!system || screen.ShowOnceGone(false)) return;
    system->ForgetWaiting(screen);
    if (!screen.IsShown()) return;
    screen.HideEnd.Once(this, &UIManager::RemoveUIObjectFromActives);
    Approve(approvedToBeHidden, screen);
    (system->*hide)(screen);
}

UIObject* UIManager::Show(std::string_view screenClass) {
    const TypeInfo* type = Types::Find(screenClass);
    if (!type) Log::Warning("There is no screen \"{}\" to show", screenClass);
    return type ? ShowScreen(*type) : nullptr;
}

void UIManager::Hide(std::string_view screenClass) {
    if (UIObject* screen = FindShown(screenClass)) Hide(*screen);
}

UIObject* UIManager::FindShown(std::string_view screenClass) const {
    const TypeInfo* type = Types::Find(screenClass);
    UISystem* system = type ? SystemOf(*type) : nullptr;
    return system ? system->FindShown(*type) : nullptr;
}

void UIManager::HideAllScreens(const TypeInfo& type) {
    UISystem* system = SystemOf(type);
    if (!system) return;
    std::erase_if(activeObjects, [&](const Ref<UIObject>& screen) { return !screen || system->IsMeant(*screen, type); });
    system->HideAll(type);
}

void UIManager::HideTopPage() {
    const std::vector<Ref<UIObject>>& active = Pages().GetAllActiveObjects();
    if (active.empty() || !active.back()) return;
    UIObject& page = *active.back();
    RemoveFromActive(page);
    Hide(page);
}

// Approvals

void UIManager::Approve(std::vector<Ref<UIObject>>& approvals, UIObject& screen) {
    if (std::ranges::find(approvals, Ref<UIObject>(&screen)) == approvals.end()) approvals.push_back(&screen);
}

bool UIManager::Consume(std::vector<Ref<UIObject>>& approvals, UIObject& screen) {
    return std::erase_if(approvals, [&](const Ref<UIObject>& approved) { return approved == &screen; }) > 0;
}

// Drawing order

void UIManager::AddUIObjectToActives(UIObject* screen) {
    waitForAddObjects.push_back(screen);
}

void UIManager::RemoveUIObjectFromActives(UIObject* screen) {
    screen->HideEnd.Remove(this, &UIManager::RemoveUIObjectFromActives);
    RemoveFromActive(*screen);
}

void UIManager::RemoveFromActive(const UIObject& screen) {
    std::erase_if(activeObjects, [&](const Ref<UIObject>& other) { return other == &screen; });
}

void UIManager::OnFrame() {
    for (UISystem* system : GetAllSystems()) system->MoveAll();
}

void UIManager::OnLateFrame() {
    if (waitForAddObjects.empty()) return;
    for (const Ref<UIObject>& screen : std::exchange(waitForAddObjects, {})) {
        if (!screen) continue;
        screen->ShowStart.Remove(this, &UIManager::AddUIObjectToActives);
        if (screen->Object().IsActive() && std::ranges::find(activeObjects, screen) == activeObjects.end()) activeObjects.push_back(screen);
    }
    ForceSortActiveObjects();
}

void UIManager::ForceSortActiveObjects() {
    std::erase_if(activeObjects, [](const Ref<UIObject>& screen) { return !screen; });
    std::ranges::stable_sort(activeObjects, {}, [](const Ref<UIObject>& screen) { return screen->Offset; });
    for (size_t i = 0; i < activeObjects.size(); i++) activeObjects[i]->Object().SetSiblingIndex(static_cast<int>(i));
}

// Input

void UIManager::HandleBackButton() {
    for (const Ref<UIObject>& screen : activeObjects | std::views::reverse)
        if (screen && screen->OwnsBackKey()) return screen->OnBackButton();
    if (activeObjects.empty()) return;
    UIObject* target = Popups().CurrentPopup();
    const std::vector<Ref<UIObject>>& active = Pages().GetAllActiveObjects();
    if (!target && !active.empty()) target = active.back().Get();
    if (target) target->OnBackButton();
}

bool UIManager::InputsEnabled() {
    return Pointer::IsEnabled();
}
void UIManager::SetInputsEnabled(bool on) {
    Pointer::SetEnabled(on);
}

bool UIManager::IsInputValid() {
    if (!TimeManager::Instance()) return true;
    double now = TimeManager::time();
    if (now <= lastInputTime) return false;
    lastInputTime = now;
    return true;
}
