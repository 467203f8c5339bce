// Writes C++ records for the messages of a protocol schema.
//
//     records <descriptor set from protoc> <output folder>
//
// Every message becomes a plain struct with one member per field, and a Read and a Write function that follow the game's own
// rules, which the stock library doesn't have: an optional field that holds its default is not written, a required one always is;
// a missing field reads as its default, a missing required one as zero; a value that an enumeration doesn't list makes the whole
// message unreadable; fields that nobody knows are kept and written back.

#include <fmt/format.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>

namespace pb = google::protobuf;
using Type = pb::FieldDescriptor::Type;

namespace {

/// Only the kind of a request may hold values that this version doesn't know: newer servers have more of them.
constexpr std::string_view OpenField = "golf.req.type";
/// Its type says which of its fields it carries.
constexpr std::string_view AnyMessage = "golf.req";

std::string CppName(const std::string& name) {
    static const std::set<std::string> keywords = {"new", "delete", "default",  "public", "private", "switch", "union", "double",
                                                   "int", "float",  "bool",     "class",  "struct",  "enum",   "this",  "not",
                                                   "and", "or",     "operator", "true",   "false",   "return", "using", "namespace"};
    return keywords.contains(name) ? name + "_" : name;
}

std::string Qualified(std::string fullName) {
    for (size_t dot; (dot = fullName.find('.')) != std::string::npos;) fullName.replace(dot, 1, "::");
    return fullName;
}

std::string ValueName(const pb::EnumValueDescriptor& value) {
    const pb::Descriptor* outer = value.type()->containing_type();
    return Qualified(outer ? outer->full_name() : value.type()->file()->package()) + "::" + CppName(value.name());
}

/// "protocol/Session.proto" becomes "protocol/Session".
std::string BaseOf(const pb::FileDescriptor& file) {
    return std::filesystem::path(file.name()).replace_extension().string();
}

std::string ScalarType(const pb::FieldDescriptor& field) {
    switch (field.type()) {
        case Type::TYPE_INT32: return "std::int32_t";
        case Type::TYPE_INT64: return "std::int64_t";
        case Type::TYPE_UINT32: return "std::uint32_t";
        case Type::TYPE_UINT64: return "std::uint64_t";
        case Type::TYPE_DOUBLE: return "double";
        case Type::TYPE_BOOL: return "bool";
        case Type::TYPE_STRING:
        case Type::TYPE_BYTES: return "std::string";
        case Type::TYPE_ENUM: return Qualified(field.enum_type()->full_name());
        case Type::TYPE_MESSAGE: return Qualified(field.message_type()->full_name());
        default: throw std::runtime_error("no record type for " + field.full_name());
    }
}

std::string Default(const pb::FieldDescriptor& field) {
    switch (field.type()) {
        case Type::TYPE_INT32: return std::to_string(field.default_value_int32());
        case Type::TYPE_INT64: return std::to_string(field.default_value_int64());
        case Type::TYPE_UINT32: return std::to_string(field.default_value_uint32());
        case Type::TYPE_UINT64: return std::to_string(field.default_value_uint64());
        case Type::TYPE_DOUBLE: return fmt::format("{}", field.default_value_double());
        case Type::TYPE_BOOL: return field.default_value_bool() ? "true" : "false";
        case Type::TYPE_ENUM:
            if (field.is_required()) return "{}";
            return ValueName(*field.default_value_enum());
        default: return field.default_value_string().empty() ? "" : fmt::format("\"{}\"", field.default_value_string());
    }
}

std::vector<const pb::FieldDescriptor*> FieldsOf(const pb::Descriptor& message) {
    std::vector<const pb::FieldDescriptor*> fields;
    for (int i = 0; i < message.field_count(); i++) fields.push_back(message.field(i));
    std::ranges::sort(fields, {}, &pb::FieldDescriptor::number);
    return fields;
}

bool Reaches(const pb::Descriptor& from, const pb::Descriptor& to, std::set<const pb::Descriptor*>& seen) {
    for (const auto* field : FieldsOf(from)) {
        const pb::Descriptor* inner = field->message_type();
        if (inner && (inner == &to || (seen.insert(inner).second && Reaches(*inner, to, seen)))) return true;
    }
    return false;
}

/// A message that can hold itself keeps only names of its parts in the header: its special members stand in the .cpp.
bool IsRecursive(const pb::Descriptor& message) {
    std::set<const pb::Descriptor*> seen;
    return Reaches(message, message, seen);
}

/// The messages of a file, each after those that it holds.
void Sort(const pb::Descriptor& message, std::vector<const pb::Descriptor*>& sorted) {
    if (std::ranges::count(sorted, &message)) return;
    if (!IsRecursive(message)) {
        for (const auto* field : FieldsOf(message)) {
            if (field->message_type() && field->message_type()->file() == message.file()) Sort(*field->message_type(), sorted);
        }
    }
    sorted.push_back(&message);
}

class RecordFile {
public:
    explicit RecordFile(const pb::FileDescriptor& file) : file(file) {
        for (int i = 0; i < file.message_type_count(); i++) Sort(*file.message_type(i), messages);
        for (int i = 0; i < file.enum_type_count(); i++) enumerations.push_back(file.enum_type(i));
        for (const auto* message : messages) {
            for (int i = 0; i < message->enum_type_count(); i++) enumerations.push_back(message->enum_type(i));
        }
    }

    std::string Header() const {
        std::string text =
            fmt::format("// Made from {}.\n#pragma once\n\n#include <cstdint>\n#include <string>\n#include <vector>\n\n", file.name());
        text += "#include \"protocol/Optional.h\"\n";
        for (const auto& include : HeaderIncludes()) text += fmt::format("#include \"{}.h\"\n", include);
        text += "\nclass Enumeration;\n\nnamespace golf {\n\nclass WireReader;\nclass WireWriter;\n\n";
        for (const auto& name : ForwardNames()) text += fmt::format("struct {};\n", name);
        for (int i = 0; i < file.enum_type_count(); i++) text += "\n" + EnumerationText(*file.enum_type(i), "");
        for (const auto* message : messages) text += "\n" + RecordText(*message);
        text += "\n";
        for (const auto* enumeration : enumerations) {
            std::string name = Qualified(enumeration->full_name());
            text += fmt::format("const ::Enumeration& EnumerationOf({0});\nbool IsListed({0} value);\n", name);
        }
        for (const auto* message : messages) {
            text += fmt::format("void Write(WireWriter& out, const {0}& message);\nvoid Read(WireReader& in, {0}& message);\n",
                                message->name());
        }
        for (const auto* message : messages)
            if (message->full_name() == AnyMessage) text += ContentsText(*message);
        return text + "\n}  // namespace golf\n";
    }

    std::string Source() const {
        std::string text =
            fmt::format("// Made from {}.\n#include \"{}.h\"\n\n#include \"engine/data/Enumeration.h\"\n", file.name(), BaseOf(file));
        for (int i = 0; i < file.dependency_count(); i++) text += fmt::format("#include \"{}.h\"\n", BaseOf(*file.dependency(i)));
        text += "#include \"protocol/Wire.h\"\n\nnamespace golf {\n";
        for (const auto* enumeration : enumerations) text += "\n" + ListText(*enumeration);
        for (const auto* message : messages) text += "\n" + SpecialMembers(*message) + WriteText(*message) + "\n" + ReadText(*message);
        return text + "\n}  // namespace golf\n";
    }

private:
    std::set<std::string> HeaderIncludes() const {
        std::set<std::string> includes;
        for (const auto* message : messages) {
            if (IsRecursive(*message)) continue;
            for (const auto* field : FieldsOf(*message)) {
                if (field->message_type() && field->message_type()->file() != &file)
                    includes.insert(BaseOf(*field->message_type()->file()));
            }
        }
        return includes;
    }

    std::set<std::string> ForwardNames() const {
        std::set<std::string> names;
        for (const auto* message : messages) {
            if (!IsRecursive(*message)) continue;
            for (const auto* field : FieldsOf(*message)) {
                if (field->message_type()) names.insert(field->message_type()->name());
            }
        }
        return names;
    }

    static std::string EnumerationText(const pb::EnumDescriptor& enumeration, const std::string& indent) {
        std::string text = fmt::format("{}enum {} : std::int32_t {{\n", indent, enumeration.name());
        for (int i = 0; i < enumeration.value_count(); i++) {
            text += fmt::format("{}    {} = {},\n", indent, CppName(enumeration.value(i)->name()), enumeration.value(i)->number());
        }
        return text + indent + "};\n";
    }

    static std::string RecordText(const pb::Descriptor& message) {
        std::string text = fmt::format("struct {} {{\n", message.name());
        for (int i = 0; i < message.enum_type_count(); i++) text += EnumerationText(*message.enum_type(i), "    ");
        for (const auto* field : FieldsOf(message)) text += "    " + MemberText(*field) + "\n";
        text += "    Optional<std::string> unknownFields;\n\n";
        if (IsRecursive(message)) {
            text += fmt::format(
                "    {0}();\n    {0}(const {0}&);\n    {0}({0}&&) noexcept;\n    {0}& operator=(const {0}&);\n"
                "    {0}& operator=({0}&&) noexcept;\n    ~{0}();\n    bool operator==(const {0}&) const;\n",
                message.name());
        } else {
            text += fmt::format("    bool operator==(const {}&) const = default;\n", message.name());
        }
        return text + "};\n";
    }

    /// Which field belongs to which type, where it is named after it.
    static std::string ContentsText(const pb::Descriptor& message) {
        std::string text = "\ntemplate <auto type>\nstruct ContentOf;\n";
        const pb::EnumDescriptor& types = *message.FindFieldByName("type")->enum_type();
        for (int i = 0; i < types.value_count(); i++)
            for (const char* ending : {"_data", "_field"})
                if (const auto* field = message.FindFieldByName(types.value(i)->name() + ending)) {
                    const std::string one = ScalarType(*field), type = field->is_repeated() ? fmt::format("std::vector<{}>", one) : one;
                    text += fmt::format(
                        "template <>\nstruct ContentOf<{}> {{\n    using Type = {};\n    static constexpr auto field = &req::{};\n}};\n",
                        ValueName(*types.value(i)), type, CppName(field->name()));
                }
        return text;
    }

    static std::string MemberText(const pb::FieldDescriptor& field) {
        std::string type = ScalarType(field), name = CppName(field.name());
        if (field.is_repeated()) return fmt::format("std::vector<{}> {};", type, name);
        if (field.message_type()) return fmt::format("Optional<{}> {};", type, name);
        std::string value = Default(field);
        return value.empty() ? fmt::format("{} {};", type, name) : fmt::format("{} {} = {};", type, name, value);
    }

    static std::string SpecialMembers(const pb::Descriptor& message) {
        if (!IsRecursive(message)) return "";
        return fmt::format(
            "{0}::{0}() = default;\n{0}::{0}(const {0}&) = default;\n{0}::{0}({0}&&) noexcept = default;\n"
            "{0}& {0}::operator=(const {0}&) = default;\n{0}& {0}::operator=({0}&&) noexcept = default;\n{0}::~{0}() = default;\n"
            "bool {0}::operator==(const {0}&) const = default;\n\n",
            message.name());
    }

    static std::string ListText(const pb::EnumDescriptor& enumeration) {
        std::string names, values, cases;
        for (int i = 0; i < enumeration.value_count(); i++) {
            std::string value = ValueName(*enumeration.value(i));
            names += (i ? ", " : "") + enumeration.value(i)->name();
            values += (i ? ", " : "") + value;
            cases += fmt::format("        case {}:\n", value);
        }
        return fmt::format(
            "const ::Enumeration& EnumerationOf({0}) {{\n    static const ::Enumeration names(\"{1}\", \"{2}\", {{{3}}});\n    return "
            "names;\n}}\n\n"
            "bool IsListed({0} value) {{\n    switch (value) {{\n{4}            return true;\n    }}\n    return false;\n}}\n",
            Qualified(enumeration.full_name()), enumeration.name(), names, values, cases);
    }

    /// The writer goes from the last byte to the first, so the fields come in descending order here.
    static std::string WriteText(const pb::Descriptor& message) {
        std::string text =
            fmt::format("void Write(WireWriter& out, const {}& message) {{\n    out.Unknown(message.unknownFields);\n", message.name());
        auto fields = FieldsOf(message);
        std::ranges::reverse(fields);
        for (const auto* field : fields) {
            std::string member = "message." + CppName(field->name());
            std::string call = field->is_packed()     ? "Packed"
                               : field->is_repeated() ? "Repeated"
                               : field->is_required() ? "Required"
                                                      : "Field";
            std::string condition;
            if (!field->message_type() && !field->is_repeated() && !field->is_required()) {
                std::string value = Default(*field);
                condition = value.empty() ? fmt::format("if (!{}.empty()) ", member) : fmt::format("if ({} != {}) ", member, value);
            }
            text += fmt::format("    {}out.{}({}, {});\n", condition, call, field->number(), member);
        }
        return text + "}\n";
    }

    static std::string ReadText(const pb::Descriptor& message) {
        std::string text =
            fmt::format("void Read(WireReader& in, {}& message) {{\n    while (std::uint32_t key = in.NextKey()) {{\n", message.name());
        text += "        switch (key) {\n";
        for (const auto* field : FieldsOf(message)) {
            std::string member = "message." + CppName(field->name());
            std::string call = field->full_name() == OpenField ? "OpenValue" : field->is_repeated() ? "Element" : "Value";
            text += fmt::format("            case WireKey<{}>({}): in.{}({}); break;\n", ScalarType(*field), field->number(), call, member);
            if (field->is_packable())
                text += fmt::format("            case PackedKey({}): in.Packed({}); break;\n", field->number(), member);
        }
        return text + "            default: in.Unknown(key, message.unknownFields);\n        }\n    }\n}\n";
    }

    const pb::FileDescriptor& file;
    std::vector<const pb::Descriptor*> messages;
    std::vector<const pb::EnumDescriptor*> enumerations;
};

/// A file that is as it was stays untouched: who includes it needn't be built anew.
void Save(const std::filesystem::path& path, const std::string& text) {
    std::ifstream known(path);
    if (known && std::string(std::istreambuf_iterator<char>(known), {}) == text) return;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "usage: records <descriptor set> <output folder>\n";
        return 2;
    }
    pb::FileDescriptorSet schema;
    std::ifstream input(argv[1], std::ios::binary);
    if (!schema.ParseFromIstream(&input)) {
        std::cerr << "records: " << argv[1] << " is not a descriptor set\n";
        return 1;
    }
    pb::DescriptorPool pool;
    for (const auto& file : schema.file()) {
        const pb::FileDescriptor* built = pool.BuildFile(file);
        if (!built) return 1;
        RecordFile records(*built);
        std::filesystem::path base = std::filesystem::path(argv[2]) / BaseOf(*built);
        Save(base.string() + ".h", records.Header());
        Save(base.string() + ".cpp", records.Source());
    }
}
