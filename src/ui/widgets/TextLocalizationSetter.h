#pragma once

#include <string>
#include <vector>

#include "engine/canvas/Text.h"

/// Fills the label on its object by one of the functions below, now and after every change of language.
class TextLocalizationSetter final : public Component {
public:
    std::vector<std::string> functionValues;  // the first one names the function

    void SetFunctionValues(const std::vector<std::string>& values);

    /// "3 golden shots", or "Play" while there is a free one.
    void UILuckyShotPayLabel();

    void OnEnable() override;

private:
    void Refresh();
    Routine CallLater(std::string function);
};

/// Fills the label on its object with the translation of a key.
class TextLocalizationSetterSimple final : public Component {
public:
    void SetStringValues(const std::string& key);
    void OnEnable() override { Refresh(); }

private:
    void Refresh();
    std::string str = "NOT SET";
};

/// Holds a label to one colour, whatever else colours it.
class TextColor final : public Component {
public:
    Color textColor;

    void OnStart() override { text = Get<Text>(); }
    void OnFrame() override;

private:
    Ref<Text> text;
};
