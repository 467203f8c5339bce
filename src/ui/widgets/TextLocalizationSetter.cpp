#include "ui/widgets/TextLocalizationSetter.h"

#include "config/ConfigurationManager.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/texts/LocalizationManager.h"
#include "core/text/Translation.h"
#include "ui/RoomsAbove.h"

REGISTER(TextLocalizationSetter) {
    FIELDS(functionValues);
    METHODS(UILuckyShotPayLabel);
}
REGISTER(TextLocalizationSetterSimple) {
    Field("str", &TextLocalizationSetterSimple::SetStringValues);
}
REGISTER(TextColor) {
    FIELDS(textColor);
}

void TextLocalizationSetter::OnEnable() {
    if (Text* label = Get<Text>()) label->SetText("NOT SET");
    Refresh();
    if (LocalizationManager* texts = LocalizationManager::Instance())
        texts->changeLanguageDelegate.WhileActive(this, &TextLocalizationSetter::Refresh);
}
void TextLocalizationSetter::SetFunctionValues(const std::vector<std::string>& values) {
    functionValues = values;
    Refresh();
}

void TextLocalizationSetter::Refresh() {
    if (LocalizationManager::Instance() && !functionValues.empty()) Start(CallLater(functionValues.front()));
}

Routine TextLocalizationSetter::CallLater(std::string function) {
    co_await NextFrame();
    if (!Call(function)) Log::Warning("There is no text function {}", function);
}

void TextLocalizationSetter::UILuckyShotPayLabel() {
    Text* label = Get<Text>();
    const ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (!label || !configuration || !configuration->DataReady) return;
    const ILuckyShotButton* button = RoomAbove<ILuckyShotButton>();
    if (button && button->LuckyShotButtonHasBadge()) return label->SetKey("menu_play");

    const ProductData* product = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData("golden_shot_0");
    label->SetText(Translation::Text("lucky_shot_x_shots_2", {{"$", std::to_string(product ? product->Amount : -1)}}));
}

void TextLocalizationSetterSimple::SetStringValues(const std::string& key) {
    str = key;
    Refresh();
}
void TextLocalizationSetterSimple::Refresh() {
    Text* label = Get<Text>();
    if (label) label->SetKey(str);
}

void TextColor::OnFrame() {
    if (text && text->GetColor() != textColor) text->SetColor(textColor);
}
