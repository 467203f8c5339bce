/*
 * Checks that objects come back unchanged from binary and XML files, and that log messages and
 * failed assertions reach their readers. The serializers learn an object's members through its
 * Fields template, so Item and Bag are plain structs that list their names and values once for
 * both directions. The log cases follow a message through filter, listener and captured log.
 */
#include <gtest/gtest.h>

#include "core/log/Asserts.h"
#include "core/log/LogProcessor.h"
#include "core/persistence/GenericSerializer.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

using namespace GenericSerializer;

struct Item {
    std::string name;
    float weight = 0;
    bool operator==(const Item&) const = default;
    // Hands each name and member by reference to the visitor, which can therefore read or fill it.
    // A member missing here would not be stored.
    template <typename Visit>
    void Fields(Visit visit) {
        visit("name", name), visit("weight", weight);
    }
};

struct Bag {
    int level = 0;
    bool isOpen = false;
    uint8_t small = 0;
    std::vector<Item> items;
    std::vector<int> numbers;
    bool operator==(const Bag&) const = default;
    template <typename Visit>
    void Fields(Visit visit) {
        visit("level", level), visit("isOpen", isOpen), visit("small", small), visit("items", items), visit("numbers", numbers);
    }
};

TEST(GenericSerializer, BringsObjectsBack) {
    TemporaryPlayerFolder folder;
    std::string path = folder.Path() + "/bag";
    // Holds what a format could easily lose: markup characters, quotes, a leading space, a line
    // break, a negative number, an empty string and a byte above 127. The empty bag covers lists
    // without items.
    Bag full{-3, true, 200, {{" <a & \"b\">\n", 0.1f}, {"", 2}}, {1, 2, 3}}, empty;
    for (SerializationType type : {SerializationType::Bin, SerializationType::Xml}) {
        SCOPED_TRACE(static_cast<int>(type));
        for (const Bag& bag : {full, empty}) {  // the shorter one replaces the longer one whole
            ::GenericSerializer::GenericSerializer<Bag>::Serialize(path, bag, type);
            EXPECT_EQ(::GenericSerializer::GenericSerializer<Bag>::Deserialize(path, type), bag);
        }
        EXPECT_THROW(::GenericSerializer::GenericSerializer<Item>::Deserialize(path, type), std::runtime_error) << "another type";
        std::string good = *Files::Read(path);
        LogCapture log;
        // Leaves off at least three bytes: a file of 100 bytes is tried at lengths 0 to 97.
        for (size_t length = 0; length + 2 < good.size(); ++length) {
            Files::Write(path, good.substr(0, length));
            EXPECT_THROW(::GenericSerializer::GenericSerializer<Bag>::Deserialize(path, type), std::runtime_error) << length;
        }
    }
    // An unknown type gives nullopt, even for a missing file, while the binary reader throws for
    // one.
    EXPECT_EQ(::GenericSerializer::GenericSerializer<Bag>::Deserialize("nowhere", static_cast<SerializationType>(7)), std::nullopt);
    EXPECT_THROW(BinarySerializer<Bag>::Deserialize("nowhere"), std::runtime_error);
}

TEST(LogProcessor, KeepsAndHandsOnMessages) {
    using namespace Corvalen::Core::Logger;
    struct Listener final : ILogListener {
        void Log(const LogInfo& info) override {
            heard.push_back(info.Message + " from " + info.OriginatingSourceLocation.MethodName);
            // A message logged from inside a listener must not come back to it, or this call would
            // never end.
            LogProcessor::Log("inner", nullptr, LogSeverity::Message, "dropped");
        }
        std::vector<std::string> heard;
    };
    struct Filter final : IFilter {
        bool ShouldDiscardLog(std::string_view channel, const SceneObject*, LogSeverity, std::string_view) override {
            return channel == "noise";
        }
    };
    LogCapture log;
    LogProcessor::AddFilter(std::make_shared<Filter>());
    LogProcessor::Log("game", nullptr, LogSeverity::Warning, "{} left", {3});
    LogProcessor::Log("noise", nullptr, LogSeverity::Error, "hiss");
    auto early = std::make_shared<Listener>();
    // True hands over messages kept from before, so "3 left" arrives although the listener was not
    // there yet. Adding the same listener again must not double the next message.
    LogProcessor::AddLogListener(early, true);
    LogProcessor::AddLogListener(early, false);
    LogProcessor::Log("game", nullptr, LogSeverity::Message, "done");
    ASSERT_GE(early->heard.size(), 2u);
    // Only the last two are compared, as the kept messages may include some from earlier tests.
    // TestBody is the function Google Test makes from a TEST.
    EXPECT_EQ(std::vector(early->heard.end() - 2, early->heard.end()),
              (std::vector<std::string>{"3 left from TestBody", "done from TestBody"}));
    EXPECT_TRUE(log.Contains("[game] 3 left"));
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(Asserts, TellTheirPlace) {
    LogCapture log;
    KDT::Core::Asserts::Assert(true);
    KDT::Core::Asserts::Assert(false, "why");
    // One line for two calls: an assertion that holds logs nothing.
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Contains("SerializerTest.cpp ("));
    EXPECT_TRUE(log.Lines()[0].text.ends_with(")\nmessage: why"));
}

}  // namespace
