#include "menu/ShiningText.h"

#include "core/text/Translation.h"

std::string ShiningText(std::string_view key) {
    return Translation::Text(key, {{"$mat", "<material=\"TitleBold_Shiny\">"}, {"$/mat", "</material>"}});
}
