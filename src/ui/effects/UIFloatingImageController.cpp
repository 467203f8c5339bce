#include "ui/effects/UIFloatingImageController.h"

#include "core/time/Easing.h"
#include "core/time/TimeManager.h"
#include "engine/canvas/ImageView.h"
#include "engine/math/Random.h"

REGISTER(UIFloatingImage) {}
REGISTER(UIFloatingImageController) {
    FIELDS(itemTemplate, poolSize, startPos, endPos, sinCoeff, startAlpha, middleAlpha, endAlpha, startScale, middleScale, endScale,
           floatingDurationMin, floatingDurationMax, spawnFrequencyMin, spawnFrequencyMax, startRotationMin, startRotationMax,
           endRotationMin, endRotationMax, noiseVectorMin, noiseVectorMax, noiseDurationCoeff, InterpType);
    METHODS(StartSpawn, StopSpawn);
}

namespace {

float Between(float least, float most) {
    return Random::Shared().Fraction(least, most);
}

Vector3 Between(const Vector3& least, const Vector3& most) {
    float x = Between(least.x, most.x);
    float y = Between(least.y, most.y);
    return {x, y, Between(least.z, most.z)};
}

/// From the first value over the second in the middle to the third.
float Along(float part, float start, float middle, float end) {
    return part <= 0.5f ? Scalar::Lerp(start, middle, part * 2) : Scalar::Lerp(middle, end, part * 2 - 1);
}

}  // namespace

// The image

void UIFloatingImage::OnWake() {
    image = &Object().GetOrAdd<ImageColor>();
}
void UIFloatingImage::SetOwner(UIFloatingImageController& controller) {
    uiFloatingImageController = &controller;
}

void UIFloatingImage::StartFloating(double time, float duration) {
    const UIFloatingImageController& owner = *uiFloatingImageController;
    startTime = time;
    floatingDuration = duration;
    sinCoeff = Between(0, owner.sinCoeff);
    if (Between(0, 100) > 50) sinCoeff = -sinCoeff;
    startPos = owner.startPos;
    startRotation = Between(owner.startRotationMin, owner.startRotationMax);
    endRotation = Between(owner.endRotationMin, owner.endRotationMax);
    noiseVector = Between(owner.noiseVectorMin, owner.noiseVectorMax);
    UpdateFloating();
}

bool UIFloatingImage::UpdateFloating() {
    const UIFloatingImageController& owner = *uiFloatingImageController;
    float elapsed = static_cast<float>(TimeManager::time() - startTime);
    float part = floatingDuration > 0 ? elapsed / floatingDuration : 1;
    if (part >= 1) return true;
    const float passed = part;  // sideways movement and looks don't follow the easing
    float aside = part <= 0.5f ? 2 * part : 1 - 2 * (part - 0.5f);
    if (owner.InterpType == FloatingEasingType::EaseInOutCirc) part = Easing::EaseInOutCirc(elapsed, 0, 1, floatingDuration);

    Vector3 way = owner.endPos - startPos;
    Vector3 place = startPos + way * part + Vector3::Cross(way.Normalized(), Vector3::forward) * (aside * sinCoeff);
    if (float peak = owner.noiseDurationCoeff; peak > 0)
        place += noiseVector * (part <= peak ? part / peak : 1 - (part - peak) / (1 - peak));
    Object().SetPosition(place);
    Object().SetEulerAngles(startRotation + (endRotation - startRotation) * part);

    float scale = Along(passed, owner.startScale, owner.middleScale, owner.endScale);
    Object().SetLocalScale({scale, scale, 0});
    image->ImgColor.a = Along(passed, owner.startAlpha, owner.middleAlpha, owner.endAlpha);
    return false;
}

// The controller

void UIFloatingImageController::OnStart() {
    for (int i = 0; i < poolSize && itemTemplate; i++) {
        UIFloatingImage& item = SceneObject::Clone(*itemTemplate, &Object());
        item.SetOwner(*this);
        item.Object().SetActive(false);
        item.Object().SetAsFirstSibling();
        RectPlace::Of(item.Object()).SetAnchoredPosition({0, 0});
        pool.push_back(&item);
    }
    if (itemTemplate) itemTemplate->Object().SetActive(false);
}

void UIFloatingImageController::StartSpawn() {
    isActive = true;
    haveToStop = false;
    lastSpawnTimer = TimeManager::time();
    spawnFrequency = Between(spawnFrequencyMin, spawnFrequencyMax);
    floatingList.clear();
}

void UIFloatingImageController::Reset() {
    isActive = haveToStop = false;
    currentIdx = -1;
}

void UIFloatingImageController::ResetAll() {
    Reset();
    for (const Ref<UIFloatingImage>& item : pool)
        if (item) item->Object().SetActive(false);
}

void UIFloatingImageController::ResetPoolSprite(Sprite* sprite) {
    for (const Ref<UIFloatingImage>& item : pool)
        if (ImageView* image = item ? item->Get<ImageView>() : nullptr) image->SetSprite(sprite);
}

UIFloatingImage* UIFloatingImageController::GetNextPoolItem() {
    if (pool.empty()) return nullptr;
    currentIdx = (currentIdx + 1) % static_cast<int>(pool.size());
    return pool[currentIdx].Get();
}

void UIFloatingImageController::OnFrame() {
    if (!isActive) return;
    std::erase_if(floatingList, [](const Ref<UIFloatingImage>& item) {
        if (item && !item->UpdateFloating()) return false;
        if (item) item->Object().SetActive(false);
        return true;
    });
    double now = TimeManager::time();
    if (!haveToStop && now - lastSpawnTimer > spawnFrequency) Release(now);
    if (haveToStop && floatingList.empty()) isActive = false;
}

void UIFloatingImageController::Release(double now) {
    lastSpawnTimer += spawnFrequency;
    spawnFrequency = Between(spawnFrequencyMin, spawnFrequencyMax);
    UIFloatingImage* item = GetNextPoolItem();
    if (!item) return;
    item->Object().SetActive(true);
    item->StartFloating(now, Between(floatingDurationMin, floatingDurationMax));
    if (std::ranges::find(floatingList, Ref<UIFloatingImage>(item)) == floatingList.end()) floatingList.push_back(item);
}
