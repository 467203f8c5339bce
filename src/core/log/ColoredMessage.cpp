/*
 * Defines the log channels with their titles and colours, and the registry that holds one instance
 * of each with its priority. The registry's constructor first reads the saved priorities, then
 * makes the channels and looks each one up by its full name. After that, channels are found by
 * their C++ type, not by name. Instance() keeps the priorities it read when it was made.
 */
#include "core/log/ColoredMessage.h"

#include "core/log/RichTextTag.h"
#include "engine/data/Numbers.h"
#include "engine/data/TextParts.h"
#include "engine/storage/Settings.h"

namespace {

// Constant-initialized, so the colours are ready even for a channel that is made during static
// initialization.
constexpr Color Red{1, 0, 0}, Cyan{0, 1, 1}, Blue{0, 0.5f, 1}, Green{0.5f, 1, 0.15f}, Yellow{1, 1, 0.5f}, Purple{0.5f, 0, 0.5f},
    PaleGreen{0.5f, 1, 0.5f}, Olive{0.7f, 0.8f, 0.2f}, Pink{1, 0.8f, 0.8f}, Salmon{1, 0.5f, 0.5f}, LeafGreen{0.25f, 1, 0.25f},
    Gold{255, 69, 0};  // held within the range when it is written

}  // namespace

namespace OrvLog {

// ColoredMessage keeps only a view of the title, so titles must be literals or outlive the
// channel.
AssetBundleDownloadManagerLog::AssetBundleDownloadManagerLog() : ColoredMessage("BundleDownloadManager", Olive, Color::white) {}
Challenge::Challenge() : ColoredMessage("Challenge", Red, Cyan) {}
Chat::Chat() : ColoredMessage("Chat", Blue, Cyan) {}
CollectionsLogs::CollectionsLogs() : ColoredMessage("Collections", Blue, Blue) {}
GameEventLogs::GameEventLogs() : ColoredMessage("GameEvent", Green, Green) {}
Gameplay::Gameplay() : ColoredMessage("Gameplay", Yellow, Red) {}
MissionsLogs::MissionsLogs() : ColoredMessage("Missions", Green, Green) {}
Monkeys::Monkeys() : ColoredMessage("Monkeys", Yellow, Red) {}
Network::Network() : ColoredMessage("Network", Red, Cyan) {}
PiggyBankLogs::PiggyBankLogs() : ColoredMessage("Piggy Bank", Purple, PaleGreen) {}
RuledActionsLogs::RuledActionsLogs() : ColoredMessage("RuledActions", Yellow, Pink) {}
SeasonLogs::SeasonLogs() : ColoredMessage("Season", Yellow, PaleGreen) {}
ShootoutLogs::ShootoutLogs() : ColoredMessage("Shootout", Salmon, LeafGreen) {}
TimedBoxLogs::TimedBoxLogs() : ColoredMessage("Timed Box", PaleGreen, Blue) {}

std::string ColoredMessage::BuildLogMessage(std::string_view message) const {
    // The colon belongs to the title and takes its colour; the message is tagged separately, so it
    // isn't bold.
    return RichTextTag::AddRichTextTags(std::string(title) + ": ", {RichTextTag::Bold(), RichTextTag::Color(titleColor)}) +
           RichTextTag::AddRichTextTags(message, {RichTextTag::Color(messageColor)});
}

}  // namespace OrvLog

PromotionsLogs::PromotionsLogs() : ColoredMessage("Promotions", Red, Color::white) {}
LobbyButtonLogs::LobbyButtonLogs() : ColoredMessage("LobbyButton", Gold, Color::white) {}

namespace Corvalen::ZOLog {

Log& Log::Instance() {
    static Log instance;
    return instance;
}

Log::Log() {
    auto saved = LoadSavedLogChannelsPriorities();
    auto add = [&]<typename Channel>(std::string_view fullName) {
        auto channel = std::make_unique<Channel>();
        // The map's transparent std::less<> allows the search by string_view without making a
        // string.
        auto priority = saved.find(fullName);
        // "OrvLog.Chat=0" gives Chat the priority None; a channel without an entry keeps its
        // default.
        channel->CurrentPriority = priority == saved.end() ? channel->DefaultPriority : static_cast<LogPriority>(priority->second);
        logChannels.emplace(typeid(Channel), std::move(channel));
    };
    // The type can't be deduced from the argument, hence the explicit operator call. A channel
    // that has no line here reads as None in GetChannelPriority. The text is the key in the saved
    // setting, so changing it detaches stored priorities.
    add.operator()<OrvLog::KDTLog>("OrvLog.KDTLog");
    add.operator()<OrvLog::AssetBundleDownloadManagerLog>("OrvLog.AssetBundleDownloadManagerLog");
    add.operator()<OrvLog::Challenge>("OrvLog.Challenge");
    add.operator()<OrvLog::Chat>("OrvLog.Chat");
    add.operator()<OrvLog::CollectionsLogs>("OrvLog.CollectionsLogs");
    add.operator()<OrvLog::GameEventLogs>("OrvLog.GameEventLogs");
    add.operator()<OrvLog::Gameplay>("OrvLog.Gameplay");
    add.operator()<OrvLog::MissionsLogs>("OrvLog.MissionsLogs");
    add.operator()<OrvLog::Monkeys>("OrvLog.Monkeys");
    add.operator()<OrvLog::Network>("OrvLog.Network");
    add.operator()<OrvLog::PiggyBankLogs>("OrvLog.PiggyBankLogs");
    add.operator()<OrvLog::RuledActionsLogs>("OrvLog.RuledActionsLogs");
    add.operator()<OrvLog::SeasonLogs>("OrvLog.SeasonLogs");
    add.operator()<OrvLog::ShootoutLogs>("OrvLog.ShootoutLogs");
    add.operator()<OrvLog::TimedBoxLogs>("OrvLog.TimedBoxLogs");
    // These two classes stand outside the OrvLog namespace, so their keys have no prefix.
    add.operator()<PromotionsLogs>("PromotionsLogs");
    add.operator()<LobbyButtonLogs>("LobbyButtonLogs");
}

LogPriority Log::GetChannelPriority(std::type_index channel) const {
    // Matches the exact class only: asking for a base such as ColoredMessage finds nothing.
    auto found = logChannels.find(channel);
    return found == logChannels.end() ? LogPriority::None : found->second->CurrentPriority;
}

std::map<std::string, int, std::less<>> Log::LoadSavedLogChannelsPriorities() {
    std::map<std::string, int, std::less<>> priorities;
    // The pieces below are views into this string, so it must live as long as the loop.
    const std::string saved = Settings::Player().GetText("orvlog.log.log_channel_priority");
    for (std::string_view piece : TextParts::All(saved, ';')) {
        const std::vector<std::string_view> sides = TextParts::All(piece, '=');
        // A piece that doesn't split into exactly two sides, such as "A" or "A=1=2", is skipped
        // without affecting the others, as is one whose number can't be read.
        const auto priority = sides.size() == 2 ? Numbers::ParseInt(sides[1]) : std::nullopt;
        // The last entry for a name wins: "A=1;A=3" gives 3.
        if (priority) priorities.insert_or_assign(std::string(sides[0]), *priority);
    }
    return priorities;
}

}  // namespace Corvalen::ZOLog
