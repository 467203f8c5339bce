#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "config/player/FriendData.h"

struct OnlineTimeRecord {
    CoreUserDetails UserDetails;
    int64_t ReceptionTimestamp = 0;  // Unix seconds
};

/// When friends were last seen here, kept on this device. Whoever has just left still stands near the top of lists.
class FriendsOnlineTimeRecords {
public:
    /// With what is stored; all of it counts as recent until the first update.
    FriendsOnlineTimeRecords();

    /// These are, or were, online at this moment.
    void UpdateTimeRecords(const std::vector<CoreUserDetails>& seen, const UserFriends& friends);
    /// Whoever is online now, or was seen too long ago, isn't "recently online".
    void RefreshRecentlyOnline(const UserFriends& friends);
    /// For another account, also on the disk.
    void Clear();

    bool WasRecentlyOnline(const std::string& userId) const { return recentlyOnlineByUserId.contains(userId); }
    /// Below 0 for those who were here recently, the last one first; 0 for all others.
    int64_t GetSortingIndex(const std::string& userId) const;
    /// The last one first.
    std::vector<std::string> GetRecentlyOnlineFriends() const;
    /// "Just now", "40s ago"; empty for others.
    std::string BuildRecentlyOnlineText(const std::string& userId) const;

private:
    using Records = std::map<std::string, OnlineTimeRecord>;

    static Records Load();
    void Save() const;

    Records timeRecordsByUserId, recentlyOnlineByUserId;
};
