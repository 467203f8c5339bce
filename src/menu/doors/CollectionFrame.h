#pragma once

/// The frame around a player's picture that his collections bring, and his bonus in the rankings: <avatarFrame/> over the picture. Whoever
/// shows the player sets it up:
///
///     if (auto* frame = Object().GetInChildren<ICollectionFrame>(true)) frame->SetupWithMultiplier(details.CollectionsMultiplier, level);
class ICollectionFrame {
public:
    static constexpr int anyLevel = 999;  // where it isn't known

    virtual ~ICollectionFrame() = default;
    /// With `overrideForPlayer` it is who plays here after all; see below.
    virtual void SetupWithMultiplier(double multiplier, int level = anyLevel, bool overrideForPlayer = false) = 0;
    /// Who plays here. The frame waits for the prize that comes with it, and follows what the collections become.
    virtual void SetupForPlayer() = 0;
    /// Plain, and without a bonus.
    virtual void SetupDefault() = 0;
};
