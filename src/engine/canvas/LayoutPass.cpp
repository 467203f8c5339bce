/*
 * Sizes rectangles from their content and lets layout groups place their items, no sooner than
 * somebody runs it. Mark climbs to the outermost dependent rectangle and queues it once; Run works
 * through the queue in rounds, because settling one rectangle can mark another. Settling goes
 * along x first, then along y, from the outside in: the size is set from the wishes, the group
 * arranges, and its items follow. The queue, the watched groups and the pass number live in one
 * static state without locks.
 */
#include "engine/canvas/LayoutPass.h"

#include <algorithm>

#include "engine/canvas/LayoutGroup.h"
#include "engine/data/Log.h"
#include "engine/data/Meanwhile.h"
#include "engine/objects/Fault.h"

namespace {

/// A layout that still changes after so many rounds depends on itself.
constexpr int mostRounds = 20;

struct State {
    std::vector<Ref<RectPlace>> marked;
    std::vector<LayoutGroup*> groups;
    uint32_t childrenThen = 0;  // of all objects
    // The top being settled; Mark ignores it, or changes made by the pass itself would queue it
    // again.
    const RectPlace* settling = nullptr;
    uint32_t pass = 1;  // wishes are remembered within one axis of one top
    uint64_t settled = 0;
    bool running = false;
};
State state;

float Along(Vector2 v, int axis) {
    return axis == 0 ? v.x : v.y;
}

}  // namespace

// The first enabled group in component order counts; with only disabled ones the rectangle is
// treated as having none.
LayoutGroup* LayoutPass::GroupOf(const RectPlace& place) {
    for (Component* component : place.Object().Components())
        if (auto* group = dynamic_cast<LayoutGroup*>(component); group && group->IsEnabled()) return group;
    return nullptr;
}

/// The outermost rectangle whose layout depends on this one.
RectPlace& LayoutPass::Top(RectPlace& place) {
    RectPlace* top = &place;
    while (RectPlace* parent = top->ParentPlace()) {
        // Example: with enabled groups on A and B, a change in C inside B inside A leads to A,
        // unless A's parent has a group as well.
        if (!GroupOf(*parent)) break;
        top = parent;
    }
    return *top;
}

void LayoutPass::Mark(RectPlace& place) {
    RectPlace& top = Top(place);
    if (&top == state.settling) return;
    if (std::ranges::find(state.marked, &top, [](const Ref<RectPlace>& ref) { return ref.Get(); }) == state.marked.end())
        state.marked.push_back(&top);
}

void LayoutPass::SizeChanged(RectPlace& place) {
    // A SizeSource counts like a group, since its wish along one axis may follow from the size
    // along the other.
    bool depends = GroupOf(place) || place.Object().Get<SizeSource>();
    if (depends) Mark(place);
}

void LayoutPass::MarkChangedGroups() {
    // One comparison of the global version spares the walk over the groups while no object's
    // children have changed.
    if (state.childrenThen == SceneObject::AnyChildrenVersion()) return;
    state.childrenThen = SceneObject::AnyChildrenVersion();
    for (size_t i = 0; i < state.groups.size(); i++) {
        LayoutGroup& group = *state.groups[i];
        uint32_t now = group.Object().ChildrenVersion();
        if (group.childrenThen == now) continue;
        group.childrenThen = now;
        Mark(group.Place());
    }
}

void LayoutPass::Run() {
    if (state.running) return;
    MarkChangedGroups();
    if (state.marked.empty()) return;

    // While this is set both Run methods return at once, so code called during settling can read
    // sizes without starting a nested pass.
    const Meanwhile running(state.running, true);
    for (int round = 0; !state.marked.empty(); round++) {
        // Rounds 0 to 19 settle; what is still queued after them is given up.
        if (round == mostRounds) {
            Log::Warning("The layout of \"{}\" never comes to rest", state.marked.front() ? state.marked.front()->ObjectName() : "");
            break;
        }
        std::vector<Ref<RectPlace>> now;
        // Emptying the queue first lets marks made in this round gather for the next one, instead
        // of changing the list being walked.
        now.swap(state.marked);
        for (const Ref<RectPlace>& top : now)
            if (top) Guard("The layout", *top, [&] { Settle(*top); });
    }
    state.marked.clear();
}

// Leaves the queue alone: what was marked stays marked.
void LayoutPass::Run(RectPlace& place) {
    if (state.running) return;
    const Meanwhile running(state.running, true);
    Settle(Top(place));
}

void LayoutPass::Forget() {
    state = {};
}

void LayoutPass::Watch(LayoutGroup& group) {
    // Starting from the present version means that watching alone marks nothing.
    group.childrenThen = group.Object().ChildrenVersion();
    state.groups.push_back(&group);
}
// The list holds plain pointers, so a group must be taken out before it goes away.
void LayoutPass::Unwatch(LayoutGroup& group) {
    std::erase(state.groups, &group);
}

uint64_t LayoutPass::SettledCount() {
    return state.settled;
}

void LayoutPass::Settle(RectPlace& top) {
    const Meanwhile settling(state.settling, &top);
    for (int axis : {0, 1}) {
        // A new number outdates the remembered wishes: those for the height may depend on the
        // widths just set.
        state.pass++;
        SettleAlong(top, axis, false);
    }
    state.settled++;
}

void LayoutPass::SettleAlong(RectPlace& place, int axis, bool placedByGroup) {
    // An item placed by a group skips this, as its content size would overwrite what the group
    // gave it. For the others it comes before Arrange, which needs the final size to share out.
    if (!placedByGroup && FitsContent(place, axis)) place.SetContentSize(axis, Preferred(place, axis));
    LayoutGroup* group = GroupOf(place);
    if (!group) return;
    group->Arrange(axis);
    for (RectPlace* item : group->Items()) SettleAlong(*item, axis, true);
}

bool LayoutPass::FitsContent(const RectPlace& place, int axis) {
    if (auto* fitter = place.Object().Get<ContentFitter>();
        fitter && fitter->IsEnabled() && (axis == 0 ? fitter->FitsWidth() : fitter->FitsHeight()))
        return true;
    // Without a fitter, content decides only along an axis that has no chosen size and isn't
    // stretched.
    if (Along(place.wanted, axis) >= 0 || Along(place.anchorMin, axis) != Along(place.anchorMax, axis)) return false;
    for (Component* component : place.Object().Components())
        if (auto* source = dynamic_cast<SizeSource*>(component);
            source && component->IsEnabled() && source->WishedSize(axis).preferred >= 0)
            return true;
    return false;
}

void LayoutPass::Ask(const RectPlace& place, int axis) {
    RectPlace::Wishes& wishes = (*place.wishes)[static_cast<size_t>(axis)];
    // Only Settle moves the pass number on, so outside a run remembered wishes may be outdated and
    // are worked out afresh.
    if (wishes.pass == state.pass && state.running) return;

    SizeWish content, chosen;
    for (Component* component : place.Object().Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* element = dynamic_cast<LayoutElement*>(component)) {
            // A later enabled LayoutElement replaces an earlier one entirely, whereas sources are
            // merged to the largest of each value.
            chosen = {Along(element->least, axis), Along(element->preferred, axis), Along(element->flexible, axis)};
        } else if (auto* source = dynamic_cast<SizeSource*>(component)) {
            SizeWish wish = source->WishedSize(axis);
            content.least = std::max(content.least, wish.least);
            content.preferred = std::max(content.preferred, wish.preferred);
            content.flexible = std::max(content.flexible, wish.flexible);
        }
    }
    const ContentFitter* fitter = place.Object().Get<ContentFitter>();
    bool fits = fitter && fitter->IsEnabled() && (axis == 0 ? fitter->FitsWidth() : fitter->FitsHeight());
    float own = Along(place.wanted, axis);

    wishes.pass = state.pass;
    wishes.least = chosen.least >= 0 ? chosen.least : std::max(content.least, 0.0f);
    // A negative value passes the question on: from the element to the chosen size, then the
    // content, then the present sizeDelta. With a chosen width of 200 and content that prefers
    // 120, the result is 200, or 120 when a fitter fits the width.
    wishes.preferred = chosen.preferred >= 0    ? chosen.preferred
                       : own >= 0 && !fits      ? own
                       : content.preferred >= 0 ? content.preferred
                                                : std::max(Along(place.sizeDelta, axis), 0.0f);
    // A preferred 30 with a least of 50 becomes 50.
    wishes.preferred = std::max(wishes.preferred, wishes.least);
    wishes.flexible = chosen.flexible >= 0 ? chosen.flexible : std::max(content.flexible, 0.0f);
}

float LayoutPass::Least(const RectPlace& place, int axis) {
    return Ask(place, axis), (*place.wishes)[static_cast<size_t>(axis)].least;
}
float LayoutPass::Preferred(const RectPlace& place, int axis) {
    return Ask(place, axis), (*place.wishes)[static_cast<size_t>(axis)].preferred;
}
float LayoutPass::Flexible(const RectPlace& place, int axis) {
    return Ask(place, axis), (*place.wishes)[static_cast<size_t>(axis)].flexible;
}
