#pragma once

/// The picture for one of the first three places; null for any other.
inline const char* MedalOf(int place) {
    constexpr const char* medals[] = {"sp_IconLeadGold", "sp_IconLeadSilver", "sp_IconLeadBronze"};
    return place >= 1 && place <= 3 ? medals[place - 1] : nullptr;
}
