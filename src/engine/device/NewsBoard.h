#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/device/Services.h"

/// The maker's board of news: a screen of its own over the game, with unread messages, urgent ones, and videos.
class NewsBoard : public OutsideService {
public:
    using StandIn = class NewsBoardStandIn;

    struct Settings {
        std::string applicationId;
        bool isSandbox = false, showsBadge = false;
        int minimumSessionDuration = 0;
    };
    /// Every member may be empty.
    struct Listener {
        std::function<void()> willAppear, didAppear, willDisappear, didDisappear;
        std::function<void()> videoWillStart, videoFinished;
        std::function<void(uint32_t)> availabilityChanged, unreadCountChanged;
        /// A message wants the game to do something: can it, and do it.
        std::function<bool(std::string action, std::string parameters)> canPerform, perform;
    };

    virtual void Start(Settings settings, Listener listener) = 0;
    virtual bool IsRunning() const = 0;
    virtual void Reset() = 0;

    virtual bool ShowBoard() = 0;
    virtual bool ShowUrgentBoard() = 0;
    virtual bool CanShowUrgentBoard() const = 0;
    virtual void Dismiss() = 0;

    virtual int UnreadCount() const = 0;
    virtual int UnreadUrgentCount() const = 0;
    virtual int MessageCount() const = 0;

    virtual int MinimumSessionDuration() const = 0;
    virtual void SetMinimumSessionDuration(int value) = 0;
    virtual int UrgentMessagesDelay() const = 0;
    virtual void SetUrgentMessagesDelay(int value) = 0;

    virtual void SetPayingUser(bool paying) = 0;
    virtual void SetStyle(bool dark, bool squared) = 0;
    virtual void SetCanShowVideo(bool on) = 0;
    virtual void SetVideoTimeout(uint32_t seconds) = 0;
    virtual void SetVideoMinimumSystem(uint32_t system, uint32_t major, uint32_t minor, uint32_t patch) = 0;
    virtual void SetVideoMinimumMemory(uint32_t memory) = 0;
    virtual void SetSandbox(bool on) = 0;
    virtual void SetShowsBadge(bool on) = 0;
    virtual void SetLanguage(int code) = 0;
    virtual void SetLogs(bool on) = 0;
};

class NewsBoardStandIn final : public NewsBoard {
public:
    using Interface = NewsBoard;

    int messages = 0, unread = 0, unreadUrgent = 0;
    bool available = true;   // the board can be shown
    bool staysOpen = false;  // until Dismiss; else the player closes it at once
    /// Draws the board, and takes it away. Without it nothing is seen.
    std::function<void(bool isShown)> screen;

    // As set by the game
    Settings settings;
    bool running = false, showing = false;
    bool paying = false, dark = false, squared = false, canShowVideo = true, logs = false;
    int urgentDelay = 0, language = 0;
    uint32_t videoTimeout = 0, videoMinimumMemory = 0, videoSystem[4] = {};

    /// The number of unread messages changes, as when a new one arrives.
    void SetUnread(int unread, int urgent);
    /// The player taps a message that asks the game for something; tells through `done` what the game answered.
    void TapMessage(std::string action, std::string parameters, std::function<void(bool)> done = {});

    void Start(Settings settings, Listener listener) override;
    bool IsRunning() const override { return running; }
    void Reset() override { messages = unread = unreadUrgent = 0; }
    bool ShowBoard() override;
    bool ShowUrgentBoard() override { return CanShowUrgentBoard() && ShowBoard(); }
    bool CanShowUrgentBoard() const override { return running && available && unreadUrgent > 0; }
    void Dismiss() override;
    int UnreadCount() const override { return unread; }
    int UnreadUrgentCount() const override { return unreadUrgent; }
    int MessageCount() const override { return messages; }
    int MinimumSessionDuration() const override { return settings.minimumSessionDuration; }
    void SetMinimumSessionDuration(int value) override { settings.minimumSessionDuration = value; }
    int UrgentMessagesDelay() const override { return urgentDelay; }
    void SetUrgentMessagesDelay(int value) override { urgentDelay = value; }
    void SetPayingUser(bool value) override { paying = value; }
    void SetStyle(bool isDark, bool isSquared) override { dark = isDark, squared = isSquared; }
    void SetCanShowVideo(bool on) override { canShowVideo = on; }
    void SetVideoTimeout(uint32_t seconds) override { videoTimeout = seconds; }
    void SetVideoMinimumSystem(uint32_t system, uint32_t major, uint32_t minor, uint32_t patch) override {
        videoSystem[0] = system, videoSystem[1] = major, videoSystem[2] = minor, videoSystem[3] = patch;
    }
    void SetVideoMinimumMemory(uint32_t memory) override { videoMinimumMemory = memory; }
    void SetSandbox(bool on) override { settings.isSandbox = on; }
    void SetShowsBadge(bool on) override { settings.showsBadge = on; }
    void SetLanguage(int code) override { language = code; }
    void SetLogs(bool on) override { logs = on; }

private:
    Listener listener;
};
