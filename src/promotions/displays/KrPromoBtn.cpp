#include "promotions/displays/KrPromoBtn.h"

#include "core/text/Translation.h"
#include "engine/canvas/RectPlace.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/displays/LanguageContents.h"
#include "ui/GameSounds.h"
#include "ui/RoomsAbove.h"

REGISTER(KrPromoBtn) {
    FIELDS(badgeType, promoSystemId, offerId, isEnabled, clickSndName, languageContents, tfLabel, tfTimerLabel, tfTimer, fxParticles,
           transformForSiblingIndex);
    METHODS(OnClick);
}

void KrPromoBtn::OnWake() {
    if (tfLabel) labelPos = RectPlace::Of(tfLabel->Object()).AnchoredPosition();
}

void KrPromoBtn::Setup() {
    if (fxParticles && transformForSiblingIndex) fxParticles->siblingIdx = transformForSiblingIndex->SiblingIndex();
    LanguageContents::Show(languageContents);
    if (tfTimerLabel) tfTimerLabel->SetText(Translation::Text("promo_timeleft"));
    SetupTimer();
}

void KrPromoBtn::SetupTimer() {
    constexpr float lower = 10;  // units
    for (const Ref<Text>& text : {tfTimer, tfTimerLabel})
        if (text) text->Object().SetActive(false);
    if (tfLabel) RectPlace::Of(tfLabel->Object()).SetAnchoredPosition(labelPos - Vector2{0, lower});
}

void KrPromoBtn::OnClick() {
    const IMatchState* match = RoomAbove<IMatchState>();
    if (!isEnabled || (match && match->IsInTutorial())) return;
    if (!clickSndName.empty()) GameSounds::Play(clickSndName);
    clickCallback.Raise(offerId);
}
