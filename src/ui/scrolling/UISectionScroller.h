#pragma once

#include <any>
#include <optional>
#include <string>
#include <vector>

#include "ui/scrolling/ControllableScrollRect.h"
#include "ui/scrolling/UIScrollableArea.h"

class CanvasGroup;

/// One section that a screen asks for.
struct ScrollableAreaConfiguration {
    std::string Name;  // later calls address the section by it
    Ref<UIScrollableArea> Template;
    std::any Data;
    float Spacing = 0;  // units left free below it
};

/// Long screens of mixed sections: the shop, the season, the clubs. Builds at once only what is seen, and the rest over the next frames,
/// one step each. Sections far out of sight are switched off; placeholders keep their room. In a layout, with the templates of its
/// sections:
///
///     <sections name="scroller"> <column name="coinsTemplate" type="CoinsSection" active="false"> ... </column> </sections>
///
///     scroller->Configure({{"Coins", coinsTemplate, data}, {"Gems", gemsTemplate}}, "Gems");
///     scroller->AnimateTo("Coins", 0.3f);
class UISectionScroller final : public Component {
public:
    enum class GenerationState { None, CreatingStart, Creating, Initializing, Idle };

    Ref<ControllableScrollRect> MyScroller;
    Ref<RectPlace> MyScrollerContent, UpperPlaceholder, LowerPlaceholder;
    bool HandleScrollableAreasDeactivation = true;
    /// How far the player may scroll: the content's position and its end stay within these.
    bool limitPositionTop = false, limitPositionBot = false;
    float limitYTopPosition = 0, limitYBotPosition = 0;
    /// The start is built inside Configure.
    bool Immediate = false;

    /// Stands above the sections and scrolls with them, whatever their order. Scrollers may take it from each other.
    void SetHeader(RectPlace& header);
    /// Replaces all sections. Starts at the named one, else at the first.
    void Configure(std::vector<ScrollableAreaConfiguration> configurations, const std::string& startAt = {}, float offset = 0);
    /// Hands new data to the sections that exist.
    void RefreshData(const std::vector<ScrollableAreaConfiguration>& configurations);
    /// Some may have come or gone: then all are made anew around what the player sees, once he touches nothing. Else they only get their
    /// data.
    void Renew(std::vector<ScrollableAreaConfiguration> configurations);
    void DeleteAll();

    // Scrolling. Sections that don't exist are ignored.
    /// While the sections are being made, it is remembered and done afterwards.
    void AnimateTo(const std::string& name, float duration, float offset = 0, bool forcedOnTop = false);
    void AnimateTo(int index, float duration, float offset = 0, bool forcedOnTop = false);
    void SetCanScroll(bool canScroll);
    void ResetScroll();
    void SetInertiaActive(bool active);
    bool IsScrollEnabled() const { return scrollEnabled; }
    bool IsLimitingPosition = false;

    // Sections
    /// Moves it to the top; the others keep their order.
    void SetAsFirstSibling(const std::string& name);
    void SetAsFirstSibling(int index);
    void ForceOnScrollOnArea(const std::string& name);
    void ForceOnScrollOnArea(int index);
    /// Builds the section anew from this phase on.
    void SetInstantiationStateForArea(const UIScrollableArea& area, int customIndex);
    /// -1 when there is none.
    int IndexOf(const std::string& name) const;
    UIScrollableArea* GetArea(const std::string& name) const;
    GenerationState GetState() const { return generationState; }
    /// Units of content above the window.
    float ScrollPosition() const { return MyScrollerContent->AnchoredPosition().y; }

    void OnStart() override { Initialize(); }
    void OnLateFrame() override { FrameStep(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    enum class Place { UpperHidden, Visible, LowerHidden, Temp };  // Temp: not sorted yet
    struct Area {
        std::string name;
        Ref<UIScrollableArea> area;
        Ref<RectPlace> rect, spacing;
        Place place = Place::Temp;
        bool isInstantiated = false, isShowing = false;
        int instantiationStep = 0, showingStep = 0;
        bool isOff = false;  // far out of sight
        float heightWhenOff = 0;

        float Height() const;
        float Gap() const { return spacing ? spacing->Height() : 0; }
        void Instantiate();
        void Show(bool fromAbove);
        void BuildWhole();
        void SwitchOff();
        void SwitchOn();
    };
    /// A ride that somebody asked for before the sections stood.
    struct Wish {
        std::string area;  // empty for none
        float seconds = 0, offset = 0;
        bool forcedOnTop = false;
    };
    struct Glide {
        int area = -1;
        double start = 0;
        float seconds = 0, from = 0, offset = 0;
        bool forcedOnTop = false;
        bool IsRunning() const { return area >= 0; }
    };

    void Initialize();
    void FrameStep();
    void CreateStart();
    void CreateArea(const ScrollableAreaConfiguration& configuration);
    void BuildStart();
    void GoToStart();
    void BuildOn();
    void Move();
    void SortAreas(bool force);
    void Hide(Area& area, Place place);
    void Appear(Area& area);
    void RevealOn();
    void SizePlaceholders();
    void KeepSeenInPlace();
    void RememberSeen();
    /// The section at this height of the content, below the header; -1 when there are none.
    int AreaAt(float height) const;

    void OnValueChanged(Vector2 position);
    void OnUserDrag();
    void SetScrollPosition(float y);
    float WindowHeight() const { return RectPlace::Of(Object()).Height(); }
    float HeaderHeight() const;
    /// Below the header.
    float TopOf(const Area& area) const;
    float PositionFor(const Area& area) const;
    bool IsFromAbove(const Area& area) const { return ScrollPosition() < HeaderHeight() + TopOf(area); }
    template <typename Action>
    void ForAll(Action action);

    Ref<RectPlace> header;
    std::vector<ScrollableAreaConfiguration> templates, renewal;  // renewal: waits for the player's finger to leave
    std::vector<Area> areas;                                      // in the order of the configurations
    std::vector<int> order;                                       // of the sections on the screen, from the top
    GenerationState generationState = GenerationState::None;
    std::string startAt;
    float startAtOffset = 0;
    std::optional<float> keptPlace;  // of the start in the window, counted upwards; without it the start goes where it belongs

    Glide glide;
    Wish pendingAnimation;

    bool initialized = false, scrollEnabled = true;
    float sortedAt = 0, sortedHeight = -1;  // the content when the sections were last sorted
    int seen = -1;                          // the uppermost section in the window, and where it stands in the content
    float seenTop = 0;
    int framesToWait = 0;  // a section that took long to reveal gives the next frames a rest
};
