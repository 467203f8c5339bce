#include "engine/data/DataNode.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/data/Log.h"
#include "engine/data/Utf8.h"

const std::string* DataNode::Find(std::string_view attribute) const {
    for (const Attribute& candidate : attributes)
        if (candidate.name == attribute) return &candidate.value;
    return nullptr;
}

std::string_view DataNode::Get(std::string_view attribute, std::string_view fallback) const {
    const std::string* value = Find(attribute);
    return value ? *value : fallback;
}

const DataNode* DataNode::Child(std::string_view childName) const {
    for (const DataNode& child : children)
        if (child.name == childName) return &child;
    return nullptr;
}

namespace {

/// Turns the parser's tree into ours, counting lines and limits on the way.
class Reader {
public:
    Reader(std::string_view text, const XmlLimits& limits) : text(text), limits(limits) {}

    /// False after a mistake, which Mistake() and Line() then tell.
    bool Read(pugi::xml_node from, DataNode& node, int depth = 1) {
        line = LineOf(from.offset_debug());
        if (depth > limits.depth) return Fail("elements nested too deeply");
        if (++elements > limits.elements) return Fail("too many elements");
        node.line = line;
        node.name = from.name();
        for (pugi::xml_attribute attribute : from.attributes()) {
            if (node.Find(attribute.name())) return Fail(Format("attribute \"{}\" given twice", attribute.name()));
            node.attributes.push_back({attribute.name(), attribute.value()});
        }
        for (pugi::xml_node part : from.children()) {
            if (part.type() == pugi::node_element) {
                if (!Read(part, node.children.emplace_back(), depth + 1)) return false;
            } else {
                node.text += part.value();
            }
        }
        node.text = Utf8::Trimmed(node.text);
        return true;
    }

    const std::string& Mistake() const { return mistake; }
    int Line() const { return line; }

private:
    bool Fail(std::string what) {
        mistake = std::move(what);
        return false;
    }

    // Elements come in the order of the file, so that each stretch is counted once.
    int LineOf(ptrdiff_t offset) {
        auto end = std::clamp(static_cast<size_t>(std::max<ptrdiff_t>(offset, 0)), counted, text.size());
        lines += static_cast<int>(std::count(text.begin() + counted, text.begin() + end, '\n'));
        counted = end;
        return lines;
    }

    std::string_view text;
    const XmlLimits& limits;
    std::string mistake;
    size_t elements = 0, counted = 0;
    int lines = 1, line = 1;
};

std::nullopt_t Refuse(std::string_view file, int line, std::string_view mistake) {
    Log::Warning("{}:{}: {}", file, line, mistake);
    return std::nullopt;
}

}  // namespace

std::optional<DataNode> ParseXml(std::string_view text, std::string_view file, const XmlLimits& limits) {
    if (text.size() > limits.bytes) return Refuse(file, 1, "the file is too large");

    pugi::xml_document document;
    pugi::xml_parse_result result = document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) {
        auto offset = std::clamp<ptrdiff_t>(result.offset, 0, static_cast<ptrdiff_t>(text.size()));
        auto line = 1 + std::count(text.begin(), text.begin() + offset, '\n');
        return Refuse(file, static_cast<int>(line), result.description());
    }

    Reader reader(text, limits);
    DataNode root;
    pugi::xml_node element = document.document_element();
    if (!reader.Read(element, root)) return Refuse(file, reader.Line(), reader.Mistake());
    for (pugi::xml_node next = element.next_sibling(); next; next = next.next_sibling())
        if (next.type() == pugi::node_element) return Refuse(file, root.line, "more than one root element");
    return root;
}
