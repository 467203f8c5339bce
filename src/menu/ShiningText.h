#pragma once

#include <string>
#include <string_view>

/// A translation in which the words between "$mat" and "$/mat" shine; for Text::SetRichText.
std::string ShiningText(std::string_view key);
