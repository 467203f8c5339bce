#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"
#include "ui/widgets/UIDropDown.h"

/// A page for developers, above everything; one below another page isn't seen. It is a list of lines, which its class writes anew whenever
/// something on it was used.
///
///     void UIDebugWindPage::Write() {
///         Line([] { return Format("{} m/s", Wind::Speed()); });
///         Choice("Direction", {"North", "South"}, Wind::Direction(), Wind::Turn);
///         Buttons({{"Calm", Wind::Calm}, {"Storm", Wind::Storm}});
///     }
///
/// Everything that can be touched is an object named after its text, unless a Label says otherwise: Choice({"Direction", "windDirection"},
/// ...).
class UIDebugPage : public UIPopup {
public:
    UIDebugPage() { BaseOffset = OffsetType::Debug; }

    Ref<Text> tfHeading;
    Ref<SceneObject> content;
    void SetHeading(const std::string& text);

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;
    bool OwnsBackKey() const override { return IsUppermost(); }
    void OnFrame() override;

protected:
    using Action = std::function<void()>;
    using Entered = std::function<void(const std::string&)>;
    using Names = std::vector<std::string>;
    struct Label {
        std::string text, objectName;

        Label(const char* both) : Label(std::string(both)) {}
        Label(const std::string& both) : Label(both, both) {}
        Label(std::string text, std::string objectName) : text(std::move(text)), objectName(std::move(objectName)) {}
    };
    struct Deed {
        Label label;
        Action action;
    };

    virtual void Write() = 0;
    void WriteAgain() { isWritten = false; }

    void Heading(const std::string& text);
    void Line(const std::string& text, const std::string& colour = "white");
    /// Asked in every frame.
    void Line(std::function<std::string()> text);
    void Buttons(const std::vector<Deed>& deeds);
    /// What it says on the left, what can be done about it on the right.
    SceneObject& Line(std::function<std::string()> text, const std::vector<Deed>& deeds);
    void Switch(const Label& label, bool& value);
    void Switch(const Label& label, bool value, std::function<void(bool)> changed);
    /// A list to choose from. The back key and a tap elsewhere close it and leave everything as it was.
    void Choice(const Label& label, Names names, const std::string& current, Entered chosen);
    template <NamedEnumeration T>
    void Choice(const Label& label, T& value) {
        Names names;
        for (const Enumeration::Value& one : EnumerationOf(T{}).Values()) names.emplace_back(one.name);
        Choice(label, names, ::Name(value), [&value](const std::string& chosen) { value = *Parse<T>(chosen); });
    }
    void Input(const Label& label, const std::string& value, Entered entered);
    /// Short texts side by side, each below its name. What is typed is kept there, whatever it is.
    struct Typed {
        Label label;
        std::string& text;
        Action ended = {};
    };
    void Inputs(const std::vector<Typed>& fields);
    void Slide(const Label& label, float& value, float least, float most);
    /// Something of the page's own, by its layout.
    SceneObject& Piece(const std::string& layout);

private:
    /// Of these pages: what the game brings up lies below them.
    bool IsUppermost() const;
    SceneObject& Row();
    Text& Say(SceneObject& row, const std::string& text);
    void AddButton(SceneObject& row, const Deed& deed, const std::string& look);
    void Watch(Text& text, std::function<std::string()> what);
    void OnListOpened(UIDropDown& list, bool isOpen);
    void CloseListAfterTapElsewhere();
    void CloseList() {
        if (openList) openList->Close();
    }

    bool isWritten = false;
    Ref<UIDropDown> openList;
    std::vector<std::pair<Ref<Text>, std::function<std::string()>>> watched;
};
