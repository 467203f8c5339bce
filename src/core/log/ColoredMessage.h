#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

#include "engine/math/Color.h"

namespace Corvalen::ZOLog {

enum class LogPriority { None = 0, Essential = 1, Default = 2, Detailed = 3 };

/// One area of the game that logs.
class ILogChannel {
public:
    virtual ~ILogChannel() = default;
    LogPriority DefaultPriority = LogPriority::Default;
    LogPriority CurrentPriority = LogPriority::Default;

    virtual std::string BuildLogMessage(std::string_view message) const = 0;
};

/// All channels, each with its own priority. The setting "orvlog.log.log_channel_priority" overrides them:
/// "OrvLog.Network=3;OrvLog.Chat=0".
class Log {
public:
    static Log& Instance();

    template <typename Channel>
    LogPriority GetChannelPriority() const {
        return GetChannelPriority(typeid(Channel));
    }
    /// None when the class is no channel.
    LogPriority GetChannelPriority(std::type_index channel) const;

    static std::map<std::string, int, std::less<>> LoadSavedLogChannelsPriorities();

    /// Makes the channels anew, with the priorities that are stored now.
    Log();

private:
    std::map<std::type_index, std::unique_ptr<ILogChannel>> logChannels;
};

}  // namespace Corvalen::ZOLog

namespace OrvLog {

/// A channel whose lines carry a coloured title: "<b><color=#FF0000>Network: </color></b><color=#00FFFF>connected</color>".
class ColoredMessage : public Corvalen::ZOLog::ILogChannel {
public:
    std::string BuildLogMessage(std::string_view message) const override;

protected:
    ColoredMessage(std::string_view title, const Color& titleColor, const Color& messageColor)
        : title(title), titleColor(titleColor), messageColor(messageColor) {}

private:
    std::string_view title;
    Color titleColor, messageColor;
};

/// Writes messages as they are.
struct KDTLog final : Corvalen::ZOLog::ILogChannel {
    std::string BuildLogMessage(std::string_view message) const override { return std::string(message); }
};

struct AssetBundleDownloadManagerLog final : ColoredMessage {
    AssetBundleDownloadManagerLog();
};
struct Challenge final : ColoredMessage {
    Challenge();
};
struct Chat final : ColoredMessage {
    Chat();
};
struct CollectionsLogs final : ColoredMessage {
    CollectionsLogs();
};
struct GameEventLogs final : ColoredMessage {
    GameEventLogs();
};
struct Gameplay final : ColoredMessage {
    Gameplay();
};
struct MissionsLogs final : ColoredMessage {
    MissionsLogs();
};
struct Monkeys final : ColoredMessage {
    Monkeys();
};
struct Network final : ColoredMessage {
    Network();
};
struct PiggyBankLogs final : ColoredMessage {
    PiggyBankLogs();
};
struct RuledActionsLogs final : ColoredMessage {
    RuledActionsLogs();
};
struct SeasonLogs final : ColoredMessage {
    SeasonLogs();
};
struct ShootoutLogs final : ColoredMessage {
    ShootoutLogs();
};
struct TimedBoxLogs final : ColoredMessage {
    TimedBoxLogs();
};

}  // namespace OrvLog

struct PromotionsLogs final : OrvLog::ColoredMessage {
    PromotionsLogs();
};
struct LobbyButtonLogs final : OrvLog::ColoredMessage {
    LobbyButtonLogs();
};
