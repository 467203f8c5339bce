#pragma once

/// Why a menu screen sets up what stands on it.
enum class MenuMoment { Shown, SessionStarted, LanguageChanged };

/// A piece of a menu screen that a feature brings: a button with its badge, a countdown. It stands in the screen's layout, and the header,
/// the footer and the home page call every one that they hold:
///
///     class UISeasonMainButton final : public Component, public MenuElement { void Setup(MenuMoment) override; ...
class MenuElement {
public:
    virtual ~MenuElement() = default;
    virtual void Setup(MenuMoment moment) = 0;
};
