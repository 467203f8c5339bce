#include "engine/device/OutsideApps.h"

#include <SDL.h>

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/device/Services.h"
#include "engine/device/Window.h"

namespace {

std::function<void(const std::string&)> browserInstead;
std::vector<std::string> installed;
std::function<void(const std::string&, const std::string&)> messengerInstead;
NativeDialog::Presenter presenter;

/// http or https, a host, and nothing that an address can't hold.
bool IsWebAddress(std::string_view address) {
    std::string scheme(address.substr(0, address.find(':')));
    std::ranges::transform(scheme, scheme.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    if (scheme != "http" && scheme != "https") return false;
    std::string_view rest = address.substr(scheme.size());
    if (!rest.starts_with("://") || rest.size() < 4 || rest[3] == '/' || rest[3] == '?' || rest[3] == '#') return false;
    constexpr size_t longest = 8000;
    return address.size() <= longest && std::ranges::all_of(address, [](unsigned char c) {
               return c > ' ' && c != 127 && c != '"' && c != '<' && c != '>' && c != '\\' && c != '`';
           });
}

}  // namespace

bool Browser::Open(const std::string& address) {
    if (!IsWebAddress(address)) {
        Log::Warning("This isn't an address for the browser: {}", address.substr(0, 200));
        return false;
    }
    if (browserInstead) {
        browserInstead(address);
        return true;
    }
    if (!Window::Current()) {
        Log::Info("Would open {}", address);
        return true;
    }
    bool opened = SDL_OpenURL(address.c_str()) == 0;
    if (!opened) Log::Warning("The browser didn't open {}: {}", address, SDL_GetError());
    return opened;
}

void Browser::Redirect(std::function<void(const std::string&)> opener) {
    browserInstead = std::move(opener);
}

bool OutsideApps::IsInstalled(std::string_view packageId) {
    return std::ranges::find(installed, packageId) != installed.end();
}
void OutsideApps::SetInstalled(std::vector<std::string> packageIds) {
    installed = std::move(packageIds);
}

bool OutsideApps::SendText(std::string_view packageId, const std::string& text) {
    if (!IsInstalled(packageId)) return false;
    if (messengerInstead)
        messengerInstead(std::string(packageId), text);
    else
        Log::Info("Would hand {} characters to {}", text.size(), packageId);
    return true;
}

void OutsideApps::Redirect(std::function<void(const std::string&, const std::string&)> receiver) {
    messengerInstead = std::move(receiver);
}

// Dialogues

void NativeDialog::Show(Question question, std::function<void(std::string)> answered) {
    if (question.buttons.empty()) question.buttons.emplace_back("OK");
    Services::Answer([question = std::move(question), answered = std::move(answered)] {
        auto answer = [answered](const std::string& button) {
            if (answered) answered(button);
        };
        if (presenter)
            presenter(question, answer);
        else
            answer(question.buttons.front());
    });
}

void NativeDialog::SetPresenter(Presenter newPresenter) {
    presenter = std::move(newPresenter);
}
