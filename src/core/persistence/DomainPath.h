#pragma once

#include <string>
#include <string_view>

/// Where a domain lies below the folder of all domains: "promotions/active/u42". A "/" in the domain's name makes a deeper folder.
/// Anything that could lead elsewhere, or meet another domain's files, is written as "%" and two digits.
namespace Corvalen::Persistence {

struct DomainPath {
    std::string domain, scope;

    std::string ToText() const;
    static DomainPath Parse(std::string_view text);
};

}  // namespace Corvalen::Persistence
