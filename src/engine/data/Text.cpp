/*
 * Hands each argument to fmt with the type its kind names, then fills a format known only at run
 * time.
 */
#include "engine/data/Text.h"

#include <fmt/args.h>
#include <fmt/format.h>

std::string FormatText(std::string_view format, std::initializer_list<TextArgument> arguments) {
    fmt::dynamic_format_arg_store<fmt::format_context> store;
    for (const TextArgument& argument : arguments) {
        switch (argument.kind) {
            case TextArgument::Whole: store.push_back(argument.whole); break;
            case TextArgument::Unsigned: store.push_back(argument.natural); break;
            case TextArgument::Fraction: store.push_back(argument.fraction); break;
            case TextArgument::Single: store.push_back(argument.single); break;
            case TextArgument::Switch: store.push_back(argument.on); break;
            case TextArgument::Words: store.push_back(argument.words); break;
        }
    }
    // fmt throws when the format asks for more than it is given: "{} {}" with one argument comes
    // back as "{} {}".
    try {
        return fmt::vformat(fmt::string_view(format.data(), format.size()), store);
    } catch (const fmt::format_error&) {
        return std::string(format);
    }
}
