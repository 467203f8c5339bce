#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// One element of a text file that designers write.
struct DataNode {
    struct Attribute {
        std::string name, value;
    };

    std::string name;
    std::string text;  // what stands directly inside the element, without white space around it
    std::vector<Attribute> attributes;
    std::vector<DataNode> children;
    int line = 0;  // in its file, from 1

    /// The attribute's value, null when there is none. Lives as long as the node.
    const std::string* Find(std::string_view attribute) const;
    /// The attribute's value or the fallback.
    std::string_view Get(std::string_view attribute, std::string_view fallback = {}) const;
    /// The first child element of that name, null when there is none.
    const DataNode* Child(std::string_view childName) const;
};

struct XmlLimits {
    size_t bytes = 16 << 20;
    int depth = 100;
    size_t elements = 500'000;
};

/// Reads the root element. A mistake gives one line in the log, with file and line, and nothing back.
std::optional<DataNode> ParseXml(std::string_view text, std::string_view file, const XmlLimits& limits = {});
