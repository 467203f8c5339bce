/*
 * Splits a script into groups and reduces each to a number by rewriting its text from the inside
 * out. The constructor copies out the groups and notes their innermost calls as offsets. Reduce
 * replaces these by what the caller's function returns, searches the new text again and hands what
 * is left to EvaluateExpression. With VAR(rankPos) coming to 1, "CHECK(VAR(rankPos) = 1)" turns
 * into "CHECK(1 = 1)" and, if CHECK gives 1, into "1".
 */
#include "core/gameevents/CallScript.h"

#include <cmath>

#include "core/gameevents/Expression.h"
#include "engine/data/Numbers.h"

namespace ZOGameEvents {

namespace {

constexpr int MostPasses = 10;
constexpr std::string_view Blanks = " \t\r\n\f\v";
constexpr std::string_view ArgumentBlanks = " \n\t\r_[]";

bool IsWordPart(char c) {
    // The cast keeps std::isalnum defined for negative chars. Bytes from 0x80 up count as well, so
    // a name in UTF-8 isn't cut apart.
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || static_cast<unsigned char>(c) >= 0x80;
}

/// Where the word that ends before this place begins, not further back than `first`.
size_t WordStart(std::string_view text, size_t end, size_t first) {
    while (end > first && IsWordPart(text[end - 1])) --end;
    return end;
}

std::string_view Trim(std::string_view text, std::string_view characters) {
    size_t first = text.find_first_not_of(characters);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

/// For every opening parenthesis the place of its partner, or npos.
std::vector<size_t> Partners(std::string_view text) {
    std::vector<size_t> partners(text.size(), std::string_view::npos), open;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '(') {
            open.push_back(i);
        } else if (text[i] == ')' && !open.empty()) {
            partners[open.back()] = i;
            open.pop_back();
        }
    }
    return partners;
}

/// The end of a call whose parenthesis opens here. Inner parentheses belong to its text only when a space stands before each of them.
size_t CallEnd(std::string_view text, size_t parenthesis) {
    int depth = 0;
    for (size_t i = parenthesis + 1; i < text.size(); ++i) {
        if (text[i] == ')' && depth == 0) return i + 1;
        if (text[i] != '(' && text[i] != ')') continue;
        // Without a space before it the parenthesis belongs to another call, so this one isn't
        // innermost yet: in "CHECK(VAR(a))" the search from CHECK stops here and VAR(a) is found
        // on its own.
        if (text[i - 1] != ' ') break;
        depth += text[i] == '(' ? 1 : -1;
    }
    return std::string_view::npos;
}

void ReplaceAll(std::string& text, std::string_view part, std::string_view by) {
    // The search goes on behind the inserted text; a result that contains the part would otherwise
    // be replaced without end.
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + by.size())) text.replace(at, part.size(), by);
}

}  // namespace

std::optional<std::string> CallScript::TextOf(double number) {
    constexpr double largestExact = 1e15;
    if (std::isnan(number)) return std::nullopt;
    // The size is tested before the cast, which also keeps infinity away from it. 3.0 gives "3",
    // while 2.5 goes to Numbers::General.
    if (number == std::floor(number) && std::fabs(number) < largestExact) return std::to_string(static_cast<int64_t>(number));
    return Numbers::General(number);
}

CallScript::CallScript(std::string_view text) {
    std::vector<size_t> partners = Partners(text);
    size_t done = 0;
    for (size_t open = text.find('('); open != std::string_view::npos; open = text.find('(', open)) {
        size_t start = WordStart(text, open, done);
        // Without a word before it or without a partner a parenthesis starts no group, but the
        // search goes on inside it.
        if (start == open || partners[open] == std::string_view::npos) {
            ++open;
            continue;
        }
        done = partners[open] + 1;
        Group& group = groups.emplace_back();
        group.text = text.substr(start, done - start);
        group.nameLength = open - start;
        FindCalls(group.text, group.calls);
        open = done;
    }
}

void CallScript::FindCalls(std::string_view text, std::vector<Call>& calls) {
    size_t done = 0;
    for (size_t open = text.find('('); open != std::string_view::npos; open = text.find('(', open)) {
        size_t end = CallEnd(text, open);
        if (end == std::string_view::npos) {
            ++open;
            continue;
        }
        calls.push_back({WordStart(text, open, done), end, open});
        done = open = end;
    }
}

std::optional<double> CallScript::Group::Reduce(const Compute& compute) const {
    std::string now = text;
    std::string before;  // the text in which the calls of this pass were found
    std::vector<Call> found;
    const std::vector<Call>* these = &calls;
    // A result may contain calls again, so the number of passes is limited.
    for (int pass = 0; pass < MostPasses && !these->empty(); ++pass) {
        // The offsets and the views below belong to this copy, so `now` may change its length
        // during the pass.
        before = now;
        for (const Call& call : *these) {
            std::string_view whole = std::string_view(before).substr(call.start, call.end - call.start);
            size_t name = call.parenthesis - call.start;
            auto result =
                compute(Trim(whole.substr(0, name), Blanks), Trim(whole.substr(name + 1, whole.size() - name - 2), ArgumentBlanks));
            if (!result) return std::nullopt;
            // Fills the places of all equal calls at once, though each of them is still computed.
            ReplaceAll(now, whole, *result);
        }
        found.clear();
        FindCalls(now, found);
        these = &found;
    }
    return EvaluateExpression(now);
}

}  // namespace ZOGameEvents
