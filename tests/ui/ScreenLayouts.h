#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

#include "config/texts/LocalizationManager.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/TextField.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Log.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "ui/screens/ScreenFrame.h"
#include "ui/screens/UIObject.h"

/// Makes every screen of the folder assets/screens whose class is known here, and fails for each name in it that leads nowhere: fields,
/// sprites, clips and assets (the log tells), methods of taps, and keys of texts.
/// Needs a world with the game's texts, layouts and canvas. Gives the screens without a class.
class ScreenLayouts {
public:
    static std::vector<std::string> ExpectAllResolve() {
        std::vector<std::string> unknown;
        for (const auto& file : std::filesystem::directory_iterator(ASSETS "/screens")) {
            const std::string name = file.path().stem(), text = Files::Read(file.path()).value_or("");
            SCOPED_TRACE(name);
            const TypeInfo* type = Types::Find(name);
            if (!type) {
                unknown.push_back(name);
                continue;
            }
            LogCapture log;
            SceneObject* screen = Layout::Load(name);
            for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.text;
            if (!screen || !screen->Get<UIObject>()) {
                ADD_FAILURE() << "no screen came of it";
                continue;
            }
            EXPECT_TRUE(screen->Get<UIObject>()->Type().IsA(*type)) << "a screen and its class have one name";
            ExpectTexts(text);
            ExpectTaps(*screen);
        }
        return unknown;
    }

private:
    /// Keys stand in `key`, `title` and `hint`.
    static void ExpectTexts(const std::string& layout) {
        static const std::regex keys(R"re(\s(?:key|title|hint)="([^"]+)")re");
        for (std::sregex_iterator found(layout.begin(), layout.end(), keys), end; found != end; ++found) {
            const std::string key = (*found)[1];
            EXPECT_NE(LocalizationManager::GetLocaleString(key), key) << "a text without translation";
        }
    }

    static void ExpectTaps(const SceneObject& object) {
        if (const Button* button = object.Get<Button>()) ExpectMethod(button->tap);
        if (const ScreenFrame* frame = object.Get<ScreenFrame>()) ExpectMethod(frame->close);
        if (const Toggle* toggle = object.Get<Toggle>()) ExpectMethod(toggle->changed);
        if (const Slider* slider = object.Get<Slider>()) ExpectMethod(slider->changed);
        if (const TextField* field = object.Get<TextField>()) ExpectMethod(field->changed), ExpectMethod(field->ended);
        for (const SceneObject* child : object.Children()) ExpectTaps(*child);
    }
    static void ExpectMethod(const NamedCall& call) {
        if (call.method.empty()) return;
        for (const SceneObject* at = call.target.Get(); at; at = call.climbs ? at->Parent() : nullptr)
            for (const Component* component : at->Components())
                if (Types::HasMethod(component->Type(), call.method)) return;
        ADD_FAILURE() << (call.target ? call.target->name : "nobody") << " calls " << call.method << ", which isn't there";
    }
};
