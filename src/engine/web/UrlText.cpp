#include "engine/web/UrlText.h"

std::string UrlEscaped(std::string_view text) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string escaped;
    for (unsigned char c : text) {
        const bool plain =
            (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_' || c == '.' || c == '~';
        if (plain)
            escaped += static_cast<char>(c);
        else
            escaped += {'%', digits[c >> 4], digits[c & 15]};
    }
    return escaped;
}
