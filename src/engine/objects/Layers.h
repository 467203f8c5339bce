#pragma once

#include <optional>
#include <string>
#include <string_view>

/// The 32 layers that objects stand on, by number and name. Cameras and physics choose among them with masks.
class Layers {
public:
    static void Define(int number, std::string name);
    /// Nothing when no layer has that name.
    static std::optional<int> Find(std::string_view name);
    /// Empty when the layer has no name.
    static const std::string& NameOf(int number);
    /// The bits of these layers; unknown names are left out.
    template <typename... Names>
    static uint32_t Mask(const Names&... names) {
        return (0u | ... | Bit(names));
    }

private:
    static uint32_t Bit(std::string_view name);
};
