#pragma once

#include <any>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>

namespace Orv_ServicesUtils {

/// A bag of named values of any type, passed between steps and services. Texts are kept as std::string.
class GenericParameters {
    template <typename T>
    using Stored = std::conditional_t<std::is_convertible_v<T, std::string_view>, std::string, T>;

public:
    GenericParameters() = default;
    explicit GenericParameters(std::map<std::string, std::any, std::less<>> values) : genericParams(std::move(values)) {}

    /// A new empty bag.
    static GenericParameters NullObject() { return {}; }

    template <typename T>
    void AddParameter(std::string key, T value) {
        genericParams.insert_or_assign(std::move(key), std::any(Stored<T>(std::move(value))));
    }

    /// The default for an empty or unknown key and for a value of another type.
    template <typename T>
    Stored<T> TryGetParamterValue(std::string_view key, T defaultValue) const {
        auto found = key.empty() ? genericParams.end() : genericParams.find(key);
        const auto* value = found == genericParams.end() ? nullptr : std::any_cast<Stored<T>>(&found->second);
        return value ? *value : Stored<T>(std::move(defaultValue));
    }

    GenericParameters GetParametersClone() const { return *this; }

    /// Adds every value of the other bag, replacing those of the same name.
    void UpdateParameters(const GenericParameters& parameters) {
        for (const auto& [key, value] : parameters.genericParams) genericParams.insert_or_assign(key, value);
    }

private:
    std::map<std::string, std::any, std::less<>> genericParams;
};

}  // namespace Orv_ServicesUtils

namespace Corvalen::Core {
using Orv_ServicesUtils::GenericParameters;
}
