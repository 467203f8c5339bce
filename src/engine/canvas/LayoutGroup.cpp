/*
 * Places the children of an object in rows, columns or grids, and holds the settings that override
 * or fit sizes. Groups answer WishedSize with what their children need, and Arrange later hands
 * out the real positions, one axis at a time, with x before y. Both take the children from Items,
 * so they count the same ones. Changed settings don't move anything themselves: they call
 * LayoutChanged and leave the work to the layout.
 */
#include "engine/canvas/LayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/LayoutPass.h"
#include "engine/objects/TypeInfo.h"

// LayoutElement, ContentFitter

REGISTER(LayoutElement) {
    Field("leastWidth", &LayoutElement::SetLeastWidth);
    Field("leastHeight", &LayoutElement::SetLeastHeight);
    Field("preferredWidth", &LayoutElement::SetPreferredWidth);
    Field("preferredHeight", &LayoutElement::SetPreferredHeight);
    Field("flexibleWidth", &LayoutElement::SetFlexibleWidth);
    Field("flexibleHeight", &LayoutElement::SetFlexibleHeight);
    Field("ignored", &LayoutElement::SetIgnored);
}

void LayoutElement::Set(float& value, float units) {
    // Setting the same value again, even in every frame, costs no new layout.
    if (value == units) return;
    value = units;
    LayoutChanged();
}

void LayoutElement::SetIgnored(bool on) {
    ignored = on;
    LayoutChanged();
}

REGISTER(ContentFitter) {
    Field("width", &ContentFitter::SetFitsWidth);
    Field("height", &ContentFitter::SetFitsHeight);
}

void ContentFitter::SetFitsWidth(bool on) {
    width = on;
    LayoutChanged();
}
void ContentFitter::SetFitsHeight(bool on) {
    height = on;
    LayoutChanged();
}

// LayoutGroup

REGISTER(LayoutGroup) {
    Field("padding", &LayoutGroup::SetPadding);
    Field("align", &LayoutGroup::SetAlign);
}

void LayoutGroup::SetPadding(const Edges& units) {
    if (padding == units) return;
    padding = units;
    LayoutChanged();
}
void LayoutGroup::SetAlign(TextAlign value) {
    if (align == value) return;
    align = value;
    LayoutChanged();
}

void LayoutGroup::OnEnable() {
    // Watch and Unwatch must stay paired, so that the pass knows a group just while it is enabled.
    LayoutPass::Watch(*this);
    LayoutChanged();
}
void LayoutGroup::OnDisable() {
    LayoutPass::Unwatch(*this);
    LayoutChanged();
}

std::vector<RectPlace*> LayoutGroup::Items() const {
    std::vector<RectPlace*> items;
    items.reserve(Object().Children().size());
    for (SceneObject* child : Object().Children()) {
        // Looks at the child's own switch, not at its parents', so the list is the same while a
        // parent is off.
        if (!child->IsActiveSelf() || child->IsDestroyed()) continue;
        RectPlace* place = RectPlace::Find(*child);
        if (!place) continue;
        const LayoutElement* element = child->Get<LayoutElement>();
        // Only an enabled LayoutElement can take its child out; a disabled one counts as if it
        // weren't there.
        if (!element || !element->IsEnabled() || !element->IsIgnored()) items.push_back(place);
    }
    return items;
}

float LayoutGroup::AlignAlong(int axis) const {
    // Relies on TextAlign listing its nine values row by row from the top left: 5 gives 5 % 3 = 2,
    // so 1 across, and 5 / 3 = 1, so 0.5 down. Reordering that enum would break every group.
    int cell = static_cast<int>(align);
    return static_cast<float>(axis == 0 ? cell % 3 : cell / 3) * 0.5f;
}

float LayoutGroup::LeastOf(const RectPlace& item, int axis) {
    return LayoutPass::Least(item, axis);
}
float LayoutGroup::PreferredOf(const RectPlace& item, int axis) {
    return LayoutPass::Preferred(item, axis);
}
float LayoutGroup::FlexibleOf(const RectPlace& item, int axis) {
    return LayoutPass::Flexible(item, axis);
}
float LayoutGroup::SizeOf(const RectPlace& item, int axis) {
    return axis == 0 ? item.SizeNow().x : item.SizeNow().y;
}
void LayoutGroup::Put(RectPlace& item, int axis, float start, float size) {
    item.SetAlong(axis, start, size);
}

// LineGroup

REGISTER(LineGroup, LayoutGroup) {
    Field("spacing", &LineGroup::SetSpacing);
    Field("stretch", &LineGroup::SetStretches);
    Field("fill", &LineGroup::SetFills);
}
REGISTER(RowGroup, LineGroup) {}
REGISTER(ColumnGroup, LineGroup) {}

void LineGroup::SetSpacing(float units) {
    if (spacing == units) return;
    spacing = units;
    LayoutChanged();
}
void LineGroup::SetStretches(bool on) {
    stretches = on;
    LayoutChanged();
}
void LineGroup::SetFills(bool on) {
    fills = on;
    LayoutChanged();
}

// Along the direction sizes add up, across it the largest child counts. Three children of 50 with
// spacing 10 and a padding of 5 on both sides wish for 150 + 20 + 10 = 180. Without children the
// padding alone remains.
SizeWish LineGroup::WishedSize(int axis) const {
    std::vector<RectPlace*> items = Items();
    SizeWish wish{0, 0, 0};
    for (const RectPlace* item : items) {
        float least = LeastOf(*item, axis), preferred = PreferredOf(*item, axis);
        if (axis == Direction()) {
            wish.least += least;
            wish.preferred += preferred;
        } else {
            wish.least = std::max(wish.least, least);
            wish.preferred = std::max(wish.preferred, preferred);
        }
    }
    float around = PaddingAlong(axis);
    if (axis == Direction() && items.size() > 1) around += spacing * static_cast<float>(items.size() - 1);
    wish.least += around;
    wish.preferred += around;
    return wish;
}

void LineGroup::Arrange(int axis) {
    std::vector<RectPlace*> items = Items();
    if (items.empty()) return;
    if (axis == Direction())
        ArrangeAlong(items);
    else
        ArrangeAcross(items);
}

void LineGroup::ArrangeAlong(const std::vector<RectPlace*>& items) {
    int axis = Direction();
    float gaps = spacing * static_cast<float>(items.size() - 1);
    // Padding and gaps come off first, as they never shrink; only the children share what is left.
    float room = SizeOf(Place(), axis) - PaddingAlong(axis) - gaps;
    float preferred = 0, least = 0, flexible = 0;
    for (const RectPlace* item : items) {
        preferred += PreferredOf(*item, axis);
        least += LeastOf(*item, axis);
        // Stretching gives everybody a share of at least 1, while larger shares keep their weight.
        flexible += stretches ? std::max(FlexibleOf(*item, axis), 1.0f) : FlexibleOf(*item, axis);
    }
    // What is missing is taken from everybody's way from the preferred to the least size, what is left over is shared out.
    float shrink = preferred > room && preferred > least ? std::min((preferred - room) / (preferred - least), 1.0f) : 0;
    float extra = std::max(room - preferred, 0.0f);
    // Alignment matters only when nobody takes the extra room, since flexible children use it up.
    // With 60 left over and centred children, the first one starts 30 behind the padding.
    float start = PaddingBefore(axis) + (flexible > 0 ? 0 : extra * AlignAlong(axis));
    for (RectPlace* item : items) {
        float size = PreferredOf(*item, axis);
        // Room 200 for children that prefer 150 and 100, with least sizes 50 and 100: shrink is
        // (250 - 200) / (250 - 150) = 0.5, so both become 100. When even the least sizes don't
        // fit, shrink stops at 1 and the last children run over the far edge.
        size -= (size - LeastOf(*item, axis)) * shrink;
        // Must be the same rule as in the sum above, or the shares wouldn't add up to the extra
        // room. With 90 left over, shares of 1 and 2 get 30 and 60.
        float share = stretches ? std::max(FlexibleOf(*item, axis), 1.0f) : FlexibleOf(*item, axis);
        if (flexible > 0) size += extra * share / flexible;
        Put(*item, axis, start, size);
        start += size + spacing;
    }
}

void LineGroup::ArrangeAcross(const std::vector<RectPlace*>& items) {
    int axis = 1 - Direction();
    float room = SizeOf(Place(), axis) - PaddingAlong(axis);
    for (RectPlace* item : items) {
        float size = fills || FlexibleOf(*item, axis) > 0 ? room : PreferredOf(*item, axis);
        // A child larger than the room isn't shrunk: 140 in a room of 100, centred, starts 20
        // before the padding and sticks out on both sides.
        Put(*item, axis, PaddingBefore(axis) + (room - size) * AlignAlong(axis), size);
    }
}

// GridGroup

REGISTER(GridGroup, LayoutGroup) {
    Field("cell", &GridGroup::SetCellSize);
    Field("gaps", &GridGroup::SetSpacing);
    Field("columns", &GridGroup::SetColumns);
}

void GridGroup::SetCellSize(Vector2 units) {
    cell = units;
    LayoutChanged();
}
void GridGroup::SetSpacing(Vector2 units) {
    spacing = units;
    LayoutChanged();
}
void GridGroup::SetColumns(int count) {
    columns = count;
    LayoutChanged();
}

int GridGroup::ColumnsNow(int items) const {
    if (columns > 0) return columns;
    float room = SizeOf(Place(), 0) - Padding().Across();
    // The last cell needs no gap behind it, so one gap is added to the room: 320 with cells of 100
    // and gaps of 10 gives 330 / 110 = 3. The 0.01 makes up for rounding, and the lower bound of 1
    // avoids dividing by zero.
    int fitting = static_cast<int>((room + spacing.x + 0.01f) / std::max(cell.x + spacing.x, 1.0f));
    // At least 1 even without items, because the callers divide by the result.
    return std::clamp(fitting, 1, std::max(items, 1));
}

SizeWish GridGroup::WishedSize(int axis) const {
    int items = static_cast<int>(Items().size());
    auto length = [](int count, float size, float gap) { return count > 0 ? static_cast<float>(count) * (size + gap) - gap : 0; };
    if (axis == 0) {
        // The wish for a width can't depend on the width, so a free grid aims at a square: 10
        // items ask for 4 columns.
        int across = columns > 0 ? std::min(columns, items) : static_cast<int>(std::ceil(std::sqrt(static_cast<float>(items))));
        return {cell.x + Padding().Across(), length(across, cell.x, spacing.x) + Padding().Across(), 0};
    }
    // The number of rows follows from the present width, so x has to be settled before the height
    // is asked for. Cells don't shrink, so least and preferred height are equal.
    int across = ColumnsNow(items);
    float height = length((items + across - 1) / across, cell.y, spacing.y) + Padding().Down();
    return {height, height, 0};
}

void GridGroup::Arrange(int axis) {
    std::vector<RectPlace*> items = Items();
    // Rounds up: 7 items in 3 columns make (7 + 2) / 3 = 3 rows.
    int count = static_cast<int>(items.size()), across = ColumnsNow(count), down = (count + across - 1) / across;
    float size = axis == 0 ? cell.x : cell.y, gap = axis == 0 ? spacing.x : spacing.y;
    // The block is aligned as a whole, and a single short row counts only its own cells, so 2
    // items in 5 columns can still be centred.
    float used = static_cast<float>(axis == 0 ? std::min(across, count) : down) * (size + gap) - gap;
    float start = PaddingBefore(axis) + (SizeOf(Place(), axis) - PaddingAlong(axis) - used) * AlignAlong(axis);
    for (int i = 0; i < count; i++)
        Put(*items[static_cast<size_t>(i)], axis, start + static_cast<float>(axis == 0 ? i % across : i / across) * (size + gap), size);
}
