/*
 * Cuts lists into views of the caller's text, which must outlive them.
 */
#include "engine/data/TextParts.h"

#include <algorithm>

std::string_view TextParts::Take(std::string_view& text, std::string_view marks) {
    const size_t end = std::min(text.find_first_of(marks), text.size());
    const std::string_view item = text.substr(0, end);
    // The last item has no mark behind it: "b" has end 1, and removing 2 would pass the end.
    text.remove_prefix(std::min(end + 1, text.size()));
    return item;
}

std::vector<std::string_view> TextParts::All(std::string_view text, char mark) {
    std::vector<std::string_view> items(static_cast<size_t>(std::ranges::count(text, mark)) + 1);
    for (std::string_view& item : items) item = Take(text, {&mark, 1});
    return items;
}
