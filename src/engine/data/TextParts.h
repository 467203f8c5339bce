#pragma once

#include <string_view>
#include <vector>

/// Texts that are lists: items with marks between them.
namespace TextParts {

/// Takes the first item off the text, and whichever of these marks stands behind it. Everything when there is none.
std::string_view Take(std::string_view& text, std::string_view marks);

/// All items, also empty ones: one more than there are marks.
std::vector<std::string_view> All(std::string_view text, char mark);

}  // namespace TextParts
