#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "config/player/FriendData.h"
#include "core/time/TimeRecords.h"

/// Friends who might like a gift, as if they had asked for one. The device picks a few from time to time; the server hears only of what the
/// player sends.
class GiftSuggestions {
public:
    /// What the inbox knows of a friend.
    struct Inbox {
        std::function<bool(const std::string& userId)> canBeGifted;
        std::function<bool(const std::string& userId)> isContained;  // with a gift or a request
    };
    explicit GiftSuggestions(Inbox inbox);

    /// After each list of friends: those that are still good, and perhaps new ones.
    void StartGiftSuggestions();
    /// From what was picked before.
    void LoadSuggestions();

    /// Of friends who may get a gift now.
    std::vector<GiftData> GetAllFullfillable() const;
    /// Null when this friend isn't suggested.
    const GiftData* GetGiftRequestSuggestionByUser(const std::string& userId) const;

    void TryRemoveFromSuggestionsList(const std::string& userId) { suggestionsByUserId.erase(userId); }
    void ClearSuggestionsList() { suggestionsByUserId.clear(); }
    /// The player has sent a gift: this friend may be picked again some day, and the next ones come sooner.
    void OnGiftSent(const std::string& userId);
    /// Another account.
    void OnSuccessiveLoginWithNewUser();

private:
    static bool SuggestionsAreEnabled();
    void TryToGenerateNewSuggestions();
    /// False when there was nobody to pick.
    bool GenerateSuggestions(int amount);
    bool MayPick(const FriendData& one, bool onlyGiftable) const;
    void Suggest(const FriendData& one);

    Inbox inbox;
    std::map<std::string, GiftData> suggestionsByUserId;
    // Unix seconds
    TimeRecords pickedAt;                        // by friend: nobody is picked twice
    TimeRecords firstLoginAt, lastGenerationAt;  // by player
};
