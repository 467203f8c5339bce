#include "seasons/pass/SpeedUpNote.h"

#include "core/text/Translation.h"
#include "rewards/boxes/BoxesManager.h"
#include "seasons/pass/SeasonManager.h"

REGISTER(SpeedUpNote) {
    Field("text", &SpeedUpNote::text);
}

void SpeedUpNote::Show() {
    const BoxesManager* boxes = BoxesManager::Instance();
    Object().SetActive(SeasonManager::Instance()->IsActive() && boxes && !boxes->ChestSpeedUpActive());
    text->SetRichText(
        Translation::Text("get_chest_speedup_descr_shine", {{"$mat", "<material=\"TitleBold_Shiny\">"}, {"$/mat", "</material>"}}));
}
