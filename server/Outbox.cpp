#include "server/Outbox.h"

#include <algorithm>

using golf::req;

namespace {
constexpr size_t MostKept = 2000;  // a client that stays away longer starts anew anyway
}

golf::req Outbox::Add(golf::req message, std::uint32_t milliseconds) {
    message.server_message_number = NextNumber();
    kept.push_back({message, milliseconds});
    if (kept.size() > MostKept) kept.pop_front();
    return message;
}

void Outbox::Confirm(std::uint32_t lastSeen) {
    std::erase_if(kept, [&](const Entry& entry) { return entry.wasOffered || entry.message.server_message_number <= lastSeen; });
}

Outbox::Missed Outbox::Resume(std::uint32_t lastSeen) {
    Missed missed;
    if (lastSeen == 0) {
        std::erase_if(kept, [](const Entry& entry) { return entry.wasOffered; });
        for (Entry& entry : kept) {
            entry.message.server_message_number = NextNumber();
            missed.again.push_back(entry.message);
        }
        return missed;
    }
    lastNumber = std::max(lastNumber, lastSeen);  // the client may remember an earlier run of this server
    std::erase_if(kept, [&](const Entry& entry) { return entry.message.server_message_number <= lastSeen; });
    for (Entry& entry : kept) {
        entry.wasOffered = true;
        golf::replay_buffer& replay = missed.replay.emplace_back();
        replay.timestamp = entry.milliseconds;
        replay.payload = entry.message;
    }
    return missed;
}

bool Outbox::IsUnseen(req::type_enum type, std::uint32_t lastSeen) const {
    return std::ranges::any_of(kept, [&](const Entry& entry) {
        return entry.message.type == type && !entry.wasOffered && entry.message.server_message_number > lastSeen;
    });
}

void Outbox::Forget(const std::function<bool(const golf::req&)>& isOver) {
    std::erase_if(kept, [&](const Entry& entry) { return isOver(entry.message); });
}
