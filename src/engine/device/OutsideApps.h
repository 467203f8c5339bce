#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// The device's web browser.
class Browser {
public:
    /// Only complete http and https addresses; anything else is a log line and false. No shell ever sees the address.
    static bool Open(const std::string& address);

    /// From now on addresses come here instead of to the browser; nullptr gives it back.
    static void Redirect(std::function<void(const std::string&)> opener);
};

/// Other apps on the same device.
class OutsideApps {
public:
    static bool IsInstalled(std::string_view packageId);
    static void SetInstalled(std::vector<std::string> packageIds);
    /// Opens a messenger with a text to send; false when it isn't there.
    static bool SendText(std::string_view packageId, const std::string& text);
    /// Gets what SendText would have handed over.
    static void Redirect(std::function<void(const std::string& packageId, const std::string& text)> receiver);
};

/// The system's dialogue with a message and a few buttons.
class NativeDialog {
public:
    struct Question {
        std::string title, message;
        std::vector<std::string> buttons = {"OK"};  // the main one first
        bool pausesGame = true;
    };

    /// Tells the text of the pressed button, in the next frame or later.
    static void Show(Question question, std::function<void(std::string button)> answered);

    /// Who shows the dialogues: the game itself, or a test that answers them. Without one the main button is pressed at once.
    using Presenter = std::function<void(const Question&, std::function<void(std::string button)> answer)>;
    static void SetPresenter(Presenter presenter);
};
