#include <gmock/gmock.h>

#include "TestWorld.h"
#include "engine/data/Log.h"
#include "engine/math/Curve.h"
#include "engine/math/Random.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"

enum class Look { Green, Red };
VALUE_NAMES(Look, Green, Red)

namespace {

struct Trigger : Part {
    int least = 0;
};
struct DateTrigger : Trigger {
    std::string from;
};
struct Stats {
    float power = 1;
    std::vector<int> levels;
};

class Sheet : public Asset {
public:
    Stats stats;
    std::vector<std::shared_ptr<Trigger>> triggers;
    Ref<Sheet> next;
    Curve curve;
};

class Namesake : public Asset {};

class Label : public Component {
public:
    std::string key;
    Look look = Look::Green;
};

class Press : public Component {
public:
    NamedCall tap;
};

class Popup : public Component {
public:
    Ref<Label> tfTitle;
    Ref<Label> tfMissing;
    Ref<SceneObject> target;
    Ref<Sheet> sheet;
    int bought = 0;
    void Signal_OnBuy(int amount) { bought += amount; }
};

}  // namespace

REGISTER(Trigger) {
    FIELDS(least);
}
REGISTER(DateTrigger, Trigger) {
    FIELDS(from);
}
REGISTER(Stats) {
    FIELDS(power, levels);
}
REGISTER(Sheet) {
    FIELDS(stats, triggers, next, curve);
}
REGISTER(Namesake) {}
REGISTER(Label) {
    FIELDS(key, look);
}
REGISTER(Press) {
    FIELDS(tap);
}
REGISTER(Popup) {
    FIELDS(tfTitle, tfMissing, target, sheet);
    METHODS(Signal_OnBuy);
}

namespace {

constexpr std::string_view buttonFile = R"x(<object name="button"><Press/><object name="label"><Label key="none"/></object></object>)x";
constexpr std::string_view popupFile = R"x(
<object name="popup" type="Popup" target="box/inner" sheet="second">
  <object name="tfTitle" position="1 2 3"><Label key="title" look="Red"/></object>
  <object name="box"><object name="inner" active="false"/></object>
  <button key="buy" tap="Signal_OnBuy(3)"/>
</object>)x";
constexpr std::string_view sheetFile = R"x(
<assets>
  <Namesake name="first"/>
  <Namesake name="second"/>
  <Sheet name="first" next="Second" curve="0,0 1,4">
    <stats power="2.5" levels="1, 2,3"/>
    <triggers><DateTrigger least="4" from="may"/><item least="5"/></triggers>
  </Sheet>
  <Sheet name="second"/>
</assets>)x";

class Layouts : public testing::Test {
protected:
    void SetUp() override {
        Assets::LoadText(sheetFile, "sheets.xml");
        Files::Write(folder.Path() + "/screens/button.xml", buttonFile);
        Files::Write(folder.Path() + "/screens/popup.xml", popupFile);
        Files::Write(folder.Path() + "/screens/endless.xml", "<object><endless/><loop/></object>");
        Files::Write(folder.Path() + "/screens/loop.xml", "<object><endless/></object>");
        Layout::AddFolder(folder.Path() + "/screens");
    }
    void TearDown() override {
        Layout::ForgetAll();
        Assets::UnloadAll();
    }

    TemporaryPlayerFolder folder;
    TestWorld test;
};

}  // namespace

TEST_F(Layouts, AssetsHoldRecordsPartsAndEachOther) {
    Sheet* first = Assets::Find<Sheet>("FIRST");
    ASSERT_TRUE(first);
    EXPECT_EQ(first->next->name, "second");
    EXPECT_EQ(first->stats.power, 2.5f);
    EXPECT_THAT(first->stats.levels, testing::ElementsAre(1, 2, 3));
    ASSERT_EQ(first->triggers.size(), 2u);
    EXPECT_EQ(std::dynamic_pointer_cast<DateTrigger>(first->triggers[0])->from, "may");
    EXPECT_EQ(first->triggers[1]->least, 5);
    EXPECT_EQ(first->curve.At(0.5f), 2);
}

TEST_F(Layouts, AScreenIsBoundByName) {
    SceneObject* object = Layout::Create("popup");
    ASSERT_TRUE(object);
    Popup& popup = *object->Get<Popup>();
    EXPECT_EQ(popup.tfTitle->key, "title");
    EXPECT_EQ(popup.tfTitle->look, Look::Red);
    EXPECT_EQ(popup.tfTitle->Object().LocalPosition(), Vector3(1, 2, 3));
    EXPECT_FALSE(popup.tfMissing);
    EXPECT_EQ(popup.target->name, "inner");
    EXPECT_FALSE(popup.target->IsActive());
    EXPECT_EQ(popup.sheet->name, "second");

    SceneObject* button = object->Find("button");
    EXPECT_EQ(button->GetInChildren<Label>()->key, "buy");
    button->Get<Press>()->tap.Invoke();
    EXPECT_EQ(popup.bought, 3);
}

TEST_F(Layouts, MistakesNameFileAndLineAndStopNothing) {
    struct Case {
        std::string text, message;
    };
    for (const auto& [text, message] : {
             Case{"<object>\n<Label key='a' look='Blue'/></object>",
                  "t.xml:2: \"look\" of Label wants one of the value names, not \"Blue\""},
             Case{"<object>\n\n<Label colour='a' key='a'/></object>", "t.xml:3: Label has no field \"colour\""},
             Case{"<object><Label key='a'/>\n<Nothing/></object>", "t.xml:2: \"Nothing\" is no object"},
             Case{"<object><Label key='a'/><Popup target='nowhere'/></object>", "t.xml:1: there is no fitting object \"nowhere\""},
             Case{"<object><Label key='a'/><endless/></object>", "contains itself"},
         }) {
        SCOPED_TRACE(text);
        LogCapture log;
        Ref<SceneObject> built = Layout::Parse(text, "t.xml");
        ASSERT_TRUE(built);
        EXPECT_TRUE(log.Contains(message)) << log.Lines().at(0).text;
        EXPECT_EQ(built->Get<Label>()->key, "a");
        built->DestroyNow();
    }
}

TEST_F(Layouts, DamagedFilesNeitherCrashNorHang) {
    LogCapture log;
    Random random(7);
    for (std::string_view file : {popupFile, sheetFile}) {
        for (int round = 0; round < 1500; round++) {
            std::string text(file);
            if (round % 3 == 0) text.resize(static_cast<size_t>(random.Whole(0, static_cast<int>(text.size()))));
            for (int i = 0; i < round % 5 && !text.empty(); i++) {
                auto at = [&] { return static_cast<size_t>(random.Whole(0, static_cast<int>(text.size()))); };
                if (random.Whole(0, 2) == 0)
                    text[at()] = static_cast<char>(random.Whole(1, 256));
                else
                    text.insert(at(), text.substr(at(), 12));
            }
            if (Ref<SceneObject> built = Layout::Parse(text, "damaged.xml")) {
                SceneObject::Clone(*built).DestroyNow();
                built->DestroyNow();
            }
            for (const Ref<Asset>& asset : Assets::LoadText(text, "damaged.xml"))
                if (asset) Assets::Unload(*asset);
        }
        test.RunFrame();
    }
    EXPECT_GT(log.Count(LogLevel::Warning), 100);
}
