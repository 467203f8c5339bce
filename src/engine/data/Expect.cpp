#include "engine/data/Expect.h"

#include "engine/data/Text.h"

void FailExpectation(std::string_view whatWasWrong, const std::source_location& where) {
    throw ContractError(Format("{} ({}:{})", whatWasWrong, where.file_name(), where.line()));
}
