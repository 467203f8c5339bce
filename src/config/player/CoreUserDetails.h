#pragma once

#include <string>
#include <string_view>

/// Who a player is. Names are shown without what makes them unique: "Anna Berg_4711" is "Anna Berg", by first name "Anna".
struct CoreUserDetails {
    std::string Id;
    std::string DisplayNameRaw;  // as the server sent it
    std::string DisplayName;
    std::string DisplayFirstName;
    float CollectionsMultiplier = 0;

    CoreUserDetails() = default;
    CoreUserDetails(std::string userId, std::string displayName, float collectionsMultiplier);

    /// For the search among friends: letter case doesn't count.
    bool DisplayNameContains(std::string_view text) const;
    /// Its names are made from the name that was shown.
    CoreUserDetails Clone() const { return CoreUserDetails(Id, DisplayName, CollectionsMultiplier); }

    static std::string BuildDisplayName(const std::string& name);
    static std::string BuildFirstName(const std::string& name);
    static std::string BuildDisplayNameFromFacebookName(const std::string& name);
    static bool IsGuest(std::string_view name) { return name.starts_with("Guest_"); }
    static bool IsAppleDefaultUser(std::string_view name) { return name.starts_with("Player_"); }
    /// A name that nobody chose.
    static bool IsDefaultUser(std::string_view name) { return name.empty() || IsGuest(name) || IsAppleDefaultUser(name); }
};
