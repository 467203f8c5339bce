#include "promotions/displays/LanguageContents.h"

#include "config/texts/LocalizationManager.h"
#include "engine/data/Utf8.h"
#include "engine/objects/SceneObject.h"

void LanguageContents::Show(const std::vector<Ref<SceneObject>>& contents) {
    if (contents.empty()) return;
    const LocalizationManager& texts = *LocalizationManager::Instance();
    std::string language = Utf8::Lower(texts.CurrentLangId());
    if (!texts.LanguageIsDefined(language, true)) language = language.substr(0, 2);
    for (const Ref<SceneObject>& content : contents)
        if (content) content->SetActive(language.starts_with(content->name));
}
