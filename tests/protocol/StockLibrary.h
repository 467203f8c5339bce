#pragma once

#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>

#include <fstream>
#include <memory>
#include <random>

/// Messages of our schema in the hands of the stock library: an encoder and decoder that nobody here wrote.
class StockLibrary {
public:
    using Message = std::unique_ptr<google::protobuf::Message>;

    StockLibrary() {
        google::protobuf::FileDescriptorSet schema;
        std::ifstream file(SCHEMA, std::ios::binary);
        schema.ParseFromIstream(&file);
        for (const auto& part : schema.file()) pool.BuildFile(part);
    }

    Message New(const std::string& name) { return Message(factory.GetPrototype(pool.FindMessageTypeByName("golf." + name))->New()); }

    /// Fills every field at random; inner messages get rarer with their depth.
    void Fill(google::protobuf::Message& message, int depth = 0) {
        using google::protobuf::FieldDescriptor;
        const auto* type = message.GetDescriptor();
        const auto* access = message.GetReflection();
        for (int i = 0; i < type->field_count(); i++) {
            const FieldDescriptor* field = type->field(i);
            int count = field->is_required() ? 1 : Below(field->message_type() ? 2 + depth * depth : 4) == 1;
            if (field->is_repeated()) count *= 1 + Below(3);
            for (; count > 0; count--) {
                switch (field->cpp_type()) {
#define SET(Kind, value) field->is_repeated() ? access->Add##Kind(&message, field, value) : access->Set##Kind(&message, field, value)
                    case FieldDescriptor::CPPTYPE_INT32: SET(Int32, static_cast<std::int32_t>(Number())); break;
                    case FieldDescriptor::CPPTYPE_INT64: SET(Int64, static_cast<std::int64_t>(Number())); break;
                    case FieldDescriptor::CPPTYPE_UINT32: SET(UInt32, static_cast<std::uint32_t>(Number())); break;
                    case FieldDescriptor::CPPTYPE_UINT64: SET(UInt64, Number()); break;
                    case FieldDescriptor::CPPTYPE_DOUBLE: SET(Double, static_cast<double>(Below(1000)) / 8); break;
                    case FieldDescriptor::CPPTYPE_BOOL: SET(Bool, Below(2) == 1); break;
                    case FieldDescriptor::CPPTYPE_STRING: SET(String, std::string(static_cast<size_t>(Below(200)), 'x')); break;
                    case FieldDescriptor::CPPTYPE_ENUM:
                        SET(Enum, field->enum_type()->value(Below(field->enum_type()->value_count())));
                        break;
#undef SET
                    default:
                        Fill(*(field->is_repeated() ? access->AddMessage(&message, field) : access->MutableMessage(&message, field)),
                             depth + 1);
                }
            }
        }
    }

private:
    int Below(int limit) {
        return std::uniform_int_distribution<int>(0, limit - 1)(random);
    }
    std::uint64_t Number() {
        return std::uint64_t{random()} << 32 >> Below(65) % 64;
    }

    google::protobuf::DescriptorPool pool;
    google::protobuf::DynamicMessageFactory factory;
    std::mt19937 random{7};
};
