#include "core/text/XMLReader.h"

#include "engine/data/Log.h"

namespace KDT::XML {

namespace {

constexpr size_t None = std::string_view::npos;
constexpr int mostLevels = 100;  // a tree is freed level by level, on the stack
constexpr std::string_view CDataStart = "![CDATA[";
constexpr std::string_view CDataEnd = "]]>";
constexpr std::string_view CommentEnd = "-->";

/// Copies the text between the tags in front of a closing tag, and steps out of the element.
XMLNode* Close(XMLNode* node, std::string_view rawText) {
    if (node->children.empty()) node->innerText = rawText;
    return node->parentNode ? node->parentNode : node;
}

}  // namespace

std::unique_ptr<XMLNode> XMLReader::read(std::string_view xml) {
    auto root = std::make_unique<XMLNode>();
    XMLNode* current = root.get();
    size_t textStart = 0;  // just after the last tag
    size_t position = 0;
    int level = 0;
    while (true) {
        size_t open = xml.find('<', position);
        if (open == None) break;
        size_t close = xml.find('>', open);
        if (close == None) break;
        std::string_view tag = xml.substr(open + 1, close - open - 1);

        if (xml.compare(open + 1, CDataStart.size(), CDataStart) == 0) {
            size_t content = open + 1 + CDataStart.size();
            size_t end = xml.find(CDataEnd, content);
            if (end == None) break;
            current->cdata += xml.substr(content, end - content);
            position = end + CDataEnd.size();
            continue;  // the raw text of the element keeps the whole section
        }
        if (tag.starts_with('!')) {
            size_t end = xml.find(CommentEnd, open);
            if (end == None) break;
            position = end;
            continue;
        }
        position = close + 1;
        if (tag.starts_with('?')) {
            textStart = position;
            continue;
        }
        if (tag.starts_with('/')) {
            // An extra closing tag stays at the root.
            if (current != root.get()) {
                current = Close(current, xml.substr(textStart, open - textStart));
                --level;
            }
            textStart = position;
            continue;
        }
        bool isEmpty = tag.ends_with('/');
        if (isEmpty) tag.remove_suffix(1);
        current->children.push_back(parseTag(tag));
        XMLNode* added = current->children.back().get();
        added->parentNode = current;
        if (!isEmpty) {
            current = added;
            if (++level > mostLevels) {
                Log::Warning("A text of tags is nested more than {} levels deep: nothing of it is taken", mostLevels);
                return std::make_unique<XMLNode>();
            }
        }
        textStart = position;
    }
    return root;
}

std::unique_ptr<XMLNode> XMLReader::parseTag(std::string_view xmlTag) {
    auto node = std::make_unique<XMLNode>();
    size_t space = xmlTag.find(' ');
    node->tagName = xmlTag.substr(0, space);
    if (space != None) parseAttributes(xmlTag.substr(space), *node);
    return node;
}

XMLNode& XMLReader::parseAttributes(std::string_view xmlTag, XMLNode& node) {
    size_t position = 0;
    while (true) {
        size_t equals = xmlTag.find("=\"", position);
        if (equals == None) break;
        size_t value = equals + 2;
        size_t end = xmlTag.find('"', value);
        if (end == None) break;
        std::string_view name = xmlTag.substr(position, equals - position);
        if (size_t space = name.rfind(' '); space != None)
            node.attributes.emplace(name.substr(space + 1), xmlTag.substr(value, end - value));
        position = end + 1;
    }
    return node;
}

}  // namespace KDT::XML
