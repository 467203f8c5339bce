#pragma once

// What the player's test groups switch. Each is set anew at every session start, when the groups are known, and keeps its value between
// them.

/// Whether a classic match that is drawn goes on with a shootout.
class ShootoutGameplayTypeConfig {
public:
    enum StandardModeGameplay { TimeBased, Shootout };
    static void Init();
    static StandardModeGameplay ConfigStandard() { return configStandardMode; }

private:
    static inline StandardModeGameplay configStandardMode = TimeBased;
};

/// Whether players can play rush matches, and from when on.
class RushGameplayTypeConfig {
public:
    enum RushConfig { available_since_start, available_at_level, disabled };
    static void Init();
    static RushConfig Config() { return rushConfig; }
    static bool IsRushEnabled() { return rushConfig != disabled; }

private:
    static inline RushConfig rushConfig = available_since_start;
};

/// Whether free coins are only for players who signed in with a social network.
class FreeCoinsConfig {
public:
    enum ABTestSetup { none, only_with_fb_login };
    static ABTestSetup Config();
};

/// A feature that A/B tests may switch off.
template <typename Feature>
class FeatureSwitch {
public:
    enum FeatureConfig { enabled, disabled };
    static FeatureConfig Config() { return featureConfig; }
    static bool IsFeatureEnabled() { return featureConfig != disabled; }

protected:
    static inline FeatureConfig featureConfig = enabled;
};

class PiggyBankFeatureConfig : public FeatureSwitch<PiggyBankFeatureConfig> {
public:
    static void Init();
};

class MissionsFeatureConfig : public FeatureSwitch<MissionsFeatureConfig> {
public:
    static void Init();
};
