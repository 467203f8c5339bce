#include "engine/objects/Layers.h"

#include <array>

#include "engine/data/Expect.h"

namespace {
std::array<std::string, 32>& Names() {
    static std::array<std::string, 32> names{"Default"};
    return names;
}
}  // namespace

void Layers::Define(int number, std::string name) {
    Expect(number >= 0 && number < 32, "there are 32 layers");
    Names()[static_cast<size_t>(number)] = std::move(name);
}

std::optional<int> Layers::Find(std::string_view name) {
    for (size_t i = 0; i < Names().size(); i++)
        if (Names()[i] == name && !name.empty()) return static_cast<int>(i);
    return std::nullopt;
}

const std::string& Layers::NameOf(int number) {
    Expect(number >= 0 && number < 32, "there are 32 layers");
    return Names()[static_cast<size_t>(number)];
}

uint32_t Layers::Bit(std::string_view name) {
    std::optional<int> number = Find(name);
    return number ? 1u << *number : 0;
}
