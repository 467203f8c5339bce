#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/device/Services.h"

enum class NewsfeedLanguage { English, French, Italian, German, Spanish, Portuguese };

/// The maker's board of news: a screen of its own over the game, with unread messages, urgent ones, and videos.
class NewsBoard : public OutsideService {
public:
    using StandIn = class NewsBoardStandIn;

    struct NewsfeedSettings {
        std::string ApplicationId;
        bool IsSandbox = false, HasToShowBadge = false;
        int MinimumSessionDuration = 0;
    };
    /// Every member may be empty.
    struct Listener {
        std::function<void()> OnBoardWillAppear, OnBoardDidAppear, OnBoardWillDisappear, OnBoardDidDisappear;
        std::function<void()> OnVideoWillStartPlaying, OnVideoFinishedPlaying;
        std::function<void(uint32_t)> OnAvailabilityChanged, OnUnreadMessagesCountChanged;
        /// A message wants the game to do something: can it, and do it.
        std::function<bool(std::string action, std::string parameters)> OnValidateActionCheck, OnPerformAction;
    };

    virtual void StartNewsfeed(NewsfeedSettings settings, Listener listener) = 0;
    virtual bool IsRunning() const = 0;
    virtual void Reset() = 0;

    virtual bool ShowBoard() = 0;
    virtual bool ShowUrgentBoard() = 0;
    virtual bool CanShowUrgentBoard() const = 0;
    virtual void DismissBoard() = 0;

    virtual int GetUnreadMessagesCount() const = 0;
    virtual int GetUnreadUrgentMessagesCount() const = 0;
    virtual int GetMessagesCount() const = 0;

    virtual int GetMinimumSessionDuration() const = 0;
    virtual void SetMinimumSessionDuration(int value) = 0;
    virtual int GetUrgentMessagesDelay() const = 0;
    virtual void SetUrgentMessagesDelay(int value) = 0;

    virtual void SetPayingUser(bool paying) = 0;
    virtual void SetStyle(bool dark, bool squared) = 0;
    virtual void SetCanShowVideo(bool on) = 0;
    virtual void SetVideoTimeout(uint32_t seconds) = 0;
    virtual void SetVideoMinimumOS(uint32_t system, uint32_t major, uint32_t minor, uint32_t patch) = 0;
    virtual void SetVideoMinimumMemory(uint32_t memory) = 0;
    virtual void SetSandBox(bool on) = 0;
    virtual void SetShowBadge(bool on) = 0;
    virtual void SetLanguage(NewsfeedLanguage language) = 0;
    virtual void SetLogsEnabled(bool on) = 0;
};

class NewsBoardStandIn final : public NewsBoard {
public:
    using Interface = NewsBoard;

    int messages = 0, unread = 0, unreadUrgent = 0;
    bool available = true;     // the board can be shown
    bool keepsSilent = false;  // it is asked for, and never comes
    bool staysOpen = false;    // until DismissBoard; else the player closes it at once
    /// Draws the board, and takes it away. Without it nothing is seen.
    std::function<void(bool isShown)> screen;

    // As set by the game
    NewsfeedSettings settings;
    bool running = false, showing = false;
    bool paying = false, dark = false, squared = false, canShowVideo = true, logs = false;
    int urgentDelay = 0;
    NewsfeedLanguage language = NewsfeedLanguage::English;
    uint32_t videoTimeout = 0, videoMinimumMemory = 0, videoSystem[4] = {};

    /// The number of unread messages changes, as when a new one arrives.
    void SetUnread(int unread, int urgent);
    /// The player taps a message that asks the game for something; tells through `done` what the game answered.
    void TapMessage(std::string action, std::string parameters, std::function<void(bool)> done = {});

    void StartNewsfeed(NewsfeedSettings settings, Listener listener) override;
    bool IsRunning() const override { return running; }
    void Reset() override { messages = unread = unreadUrgent = 0; }
    bool ShowBoard() override;
    bool ShowUrgentBoard() override { return CanShowUrgentBoard() && ShowBoard(); }
    bool CanShowUrgentBoard() const override { return running && available && unreadUrgent > 0; }
    void DismissBoard() override;
    int GetUnreadMessagesCount() const override { return unread; }
    int GetUnreadUrgentMessagesCount() const override { return unreadUrgent; }
    int GetMessagesCount() const override { return messages; }
    int GetMinimumSessionDuration() const override { return settings.MinimumSessionDuration; }
    void SetMinimumSessionDuration(int value) override { settings.MinimumSessionDuration = value; }
    int GetUrgentMessagesDelay() const override { return urgentDelay; }
    void SetUrgentMessagesDelay(int value) override { urgentDelay = value; }
    void SetPayingUser(bool value) override { paying = value; }
    void SetStyle(bool isDark, bool isSquared) override { dark = isDark, squared = isSquared; }
    void SetCanShowVideo(bool on) override { canShowVideo = on; }
    void SetVideoTimeout(uint32_t seconds) override { videoTimeout = seconds; }
    void SetVideoMinimumOS(uint32_t system, uint32_t major, uint32_t minor, uint32_t patch) override {
        videoSystem[0] = system, videoSystem[1] = major, videoSystem[2] = minor, videoSystem[3] = patch;
    }
    void SetVideoMinimumMemory(uint32_t memory) override { videoMinimumMemory = memory; }
    void SetSandBox(bool on) override { settings.IsSandbox = on; }
    void SetShowBadge(bool on) override { settings.HasToShowBadge = on; }
    void SetLanguage(NewsfeedLanguage value) override { language = value; }
    void SetLogsEnabled(bool on) override { logs = on; }

private:
    Listener listener;
};
