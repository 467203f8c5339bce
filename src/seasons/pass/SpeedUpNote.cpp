#include "seasons/pass/SpeedUpNote.h"

#include "menu/ShiningText.h"
#include "rewards/boxes/BoxesManager.h"
#include "seasons/pass/SeasonManager.h"

REGISTER(SpeedUpNote) {
    FIELDS(text);
}

void SpeedUpNote::Show() {
    const BoxesManager* boxes = BoxesManager::Instance();
    Object().SetActive(SeasonManager::Instance()->IsActive() && boxes && !boxes->ChestSpeedUpActive());
    text->SetRichText(ShiningText("get_chest_speedup_descr_shine"));
}
