#include "promotions/displays/KrPromoBtn.h"

#include "engine/objects/TypeInfo.h"
#include "promotions/displays/LanguageContents.h"
#include "ui/GameSounds.h"
#include "ui/RoomsAbove.h"

REGISTER(KrPromoBtn) {
    Field("offerId", &KrPromoBtn::offerId);
    Field("isEnabled", &KrPromoBtn::isEnabled);
    Field("clickSndName", &KrPromoBtn::clickSndName);
    Field("languageContents", &KrPromoBtn::languageContents);
    Field("fxParticles", &KrPromoBtn::fxParticles);
    Field("transformForSiblingIndex", &KrPromoBtn::transformForSiblingIndex);
    Method("OnClick", &KrPromoBtn::OnClick);
}

void KrPromoBtn::Setup() {
    if (fxParticles && transformForSiblingIndex) fxParticles->siblingIdx = transformForSiblingIndex->SiblingIndex();
    LanguageContents::Show(languageContents);
}

void KrPromoBtn::OnClick() {
    const IMatchState* match = RoomAbove<IMatchState>();
    if (!isEnabled || (match && match->IsInTutorial())) return;
    if (!clickSndName.empty()) GameSounds::Play(clickSndName);
    clickCallback.Raise(offerId);
}
