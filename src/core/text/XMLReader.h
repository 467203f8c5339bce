#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace KDT::XML {

struct XMLNode {
    std::string tagName = "NONE";
    XMLNode* parentNode = nullptr;
    std::vector<std::unique_ptr<XMLNode>> children;
    std::map<std::string, std::string, std::less<>> attributes;
    std::string innerText;  // the raw text of an element without child elements
    std::string cdata;      // the joined contents of the CDATA sections of this element
};

/// A tolerant reader that only looks for angle brackets: it validates nothing and decodes no entities.
/// A text that is cut off gives the tree up to there.
class XMLReader {
public:
    /// A root without a name, whose children are the top-level elements.
    static std::unique_ptr<XMLNode> read(std::string_view xml);

    static std::unique_ptr<XMLNode> parseTag(std::string_view xmlTag);
    /// Reads name="value" pairs, each after a space; of a name given twice the first value stays.
    static XMLNode& parseAttributes(std::string_view xmlTag, XMLNode& node);
};

}  // namespace KDT::XML
