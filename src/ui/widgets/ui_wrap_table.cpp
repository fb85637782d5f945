/*
 * Scrolls a long row of data through a few reused items. InitData gives them consecutive indices,
 * m_StartIndex to m_EndIndex; from then on each move of the clip region runs OnMove, which notes
 * what is in view and lets WrapTable carry items from one end to the other. For a target outside
 * those indices Shift renumbers all items at once, which keeps the way there short. Start has to
 * run, and the data flags have to be given, before InitData.
 */
#include "ui/widgets/ui_wrap_table.h"

#include "ui/toolkit/ui_picture.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(UIWrapTable, mBaseY, strength)

namespace {

constexpr int32_t MARGIN = 4;          // items that stay on either side of a target
constexpr float RESTRICT_DELAY = 0.2f; // seconds
constexpr float PASS_TIME = 1;         // until a far target is surely there

int32_t IndexOf(const Node* item) {
    return std::atoi(item->Name().c_str());
}

float WidthOf(const Node* item) {
    return WidgetBounds::Of(item, item).Size().x;
}

Vector2 LookSize(const Node* item, const char* path) {
    const Node* look = item->Find(path);
    auto sprite = look ? look->GetComponent<UISprite>() : nullptr;
    return sprite ? Vector2{float(sprite->Width()), float(sprite->Height())} : Vector2();
}

} // namespace

void UIWrapTable::Start() {
    mScroll = GetNode()->GetComponentAbove<UIScrollView>();
    if (mScroll)
        mScroll->Panel()->m_OnClipMove.Set(MyAction<>::Of<&UIWrapTable::OnMove>(this));
    GetChild();
}

std::vector<Node*> UIWrapTable::GetChild() {
    const auto& children = GetNode()->Children();
    mChildren.assign(children.begin(), children.end());
    return GetChildList();
}

// ---- places

Vector2 UIWrapTable::SizeOf(int32_t index) const {
    return index >= 0 && index < Count() && dataFlagList[size_t(index)] ? specialSize : normalSize;
}

float UIWrapTable::CenterX() const {
    const std::array<Vector3, 4> corners = mScroll->Panel()->WorldCorners();
    // Corners 0 and 2 lie opposite each other, so their mean is the middle; in this node's space
    // it compares with the items' positions.
    return GetNode()->WorldToLocal().Point((corners[0] + corners[2]) / 2).x;
}

float UIWrapTable::ViewWidth() const {
    return mScroll->Panel()->ViewSize().x;
}

Node* UIWrapTable::Find(int32_t index) const {
    auto found = std::ranges::find_if(mChildren, [=](Node* item) { return item && IndexOf(item) == index; });
    return found == mChildren.end() ? nullptr : found->Get();
}

void UIWrapTable::Show(Node* item, int32_t place, int32_t index, bool isFilled) {
    // The x stays as it is, since it depends on a neighbour and is up to the caller.
    item->SetName(std::to_string(index));
    if (isFilled)
        UpdateItem(item, place, index);
    item->SetLocalPosition({item->LocalPosition().x, GetPosY(index), item->LocalPosition().z});
}

void UIWrapTable::Refill(Node* item) {
    const auto place = std::ranges::find(mChildren, item, &Ref<Node>::Get);
    Show(item, int32_t(place - mChildren.begin()), IndexOf(item));
}

void UIWrapTable::PlaceBeside(Node* item, int32_t index, int32_t neighbour) {
    const Node* beside = Find(neighbour);
    if (!beside)
        return;
    // With the neighbour at 100 and 80 wide, an item 120 wide and a padding of 10, the step is 40
    // + 60 + 10 = 110, to 210 or to -10. Fill the item first, as its width depends on its look.
    const float way = WidthOf(beside) / 2 + WidthOf(item) / 2 + m_Padding.x;
    item->SetLocalPosition({beside->LocalPosition().x + (neighbour < index ? way : -way), GetPosY(index),
                            item->LocalPosition().z});
}

// ---- data

void UIWrapTable::InitData(int32_t target) {
    const auto items = int32_t(mChildren.size());
    if (items == 0 || !mScroll)
        return;
    const int32_t last = std::max(Count() - items, 0);
    // With 100 entries and 10 items, a target of 95 gives 86 to 95, while 50 gives 0 to 9 and
    // leaves the rest to MoveToTarget. With fewer entries than items the start is 0, and the spare
    // items are switched off and not filled.
    m_StartIndex = std::clamp(target >= Count() - 1 - items ? target + 1 - items : 0, 0, last);
    m_EndIndex = m_StartIndex + items - 1;
    normalSize = LookSize(mChildren[0], "Normal/GameObject");
    specialSize = LookSize(mChildren[0], "Special/GameObject");
    for (int32_t i = 0; i < items; ++i) {
        mChildren[size_t(i)]->SetActive(m_StartIndex + i < Count());
        Show(mChildren[size_t(i)], i, m_StartIndex + i, m_StartIndex + i < Count());
    }
    ArrangeBySize({mChildren.begin(), mChildren.end()}, m_Padding);
    for (Node* item : mChildren)
        item->SetLocalPosition({item->LocalPosition().x, GetPosY(IndexOf(item)), item->LocalPosition().z});
    m_PassedItems.clear();
    UpdateShowIndex();
    MoveToTarget(target);
}

// ---- moving

void UIWrapTable::OnMove() {
    UpdateShowIndex();
    // Wrapping rests while a far target is on its way, and resumes in the very move that brings it
    // into view.
    if (m_FarTarget >= m_ShowStartIndex && m_FarTarget <= m_ShowEndIndex)
        m_FarTarget = -1;
    if (m_FarTarget != -1) // the items that wait there are not too far away
        return;
    WrapTable();
    UpdateShowIndex();
}

void UIWrapTable::WrapTable() {
    const auto items = int32_t(mChildren.size());
    const float half = WidgetBounds::Of(GetNode(), GetNode()).Size().x / 2;
    const float centre = CenterX();
    for (int32_t i = 0; i < items; ++i) {
        Node* item = mChildren[size_t(i)];
        const float way = item->LocalPosition().x - centre;
        // The limit is half the width of all items: with ten of 100 each, one whose middle is more
        // than 500 left of the view's goes to the right end, and 0 to 9 becomes 1 to 10. Both
        // indices move together, so the range keeps its length.
        if (way < -half && m_EndIndex < Count() - 1) {
            ++m_StartIndex;
            Show(item, i, ++m_EndIndex);
            PlaceBeside(item, m_EndIndex, m_EndIndex - 1);
        } else if (way > half && m_StartIndex > 0) {
            --m_EndIndex;
            Show(item, i, --m_StartIndex);
            PlaceBeside(item, m_StartIndex, m_StartIndex + 1);
        }
    }
}

void UIWrapTable::UpdateShowIndex() {
    const float centre = CenterX(), half = ViewWidth() / 2;
    m_ShowStartIndex = m_ShowEndIndex = -1;
    for (const Node* item : mChildren) {
        // An item counts by its middle: in a view 400 wide it may be up to 200 from the centre.
        if (!item->IsActiveSelf() || std::abs(item->LocalPosition().x - centre) > half)
            continue;
        const int32_t index = IndexOf(item);
        m_ShowStartIndex = m_ShowStartIndex < 0 ? index : std::min(m_ShowStartIndex, index);
        m_ShowEndIndex = std::max(m_ShowEndIndex, index);
    }
}

void UIWrapTable::SpringBy(float way) {
    const Vector3 place = mScroll->GetNode()->LocalPosition();
    mScroll->SpringTo({place.x + way, place.y, place.z}, strength);
}

// All items stand for what is `by` further on. Those in view stay as they are, so that the view sets out from
// what it shows; the others wait ahead. What it has left behind follows.
void UIWrapTable::Shift(int32_t by) {
    // Ends an earlier shift first, while the names still tell what its items have to show.
    RefillPassed();
    const auto isInView = [this](Node* item) {
        return IndexOf(item) >= m_ShowStartIndex && IndexOf(item) <= m_ShowEndIndex;
    };
    std::vector<Node*> items(mChildren.begin(), mChildren.end());
    std::ranges::sort(items, {}, &IndexOf);
    // The items in view come first when going up and last when going down, so they get the indices
    // on the side the view leaves. This must happen before the renaming, as it goes by the old
    // names.
    const auto ahead =
        std::ranges::stable_partition(items, [&](Node* item) { return isInView(item) == (by > 0); });
    m_PassedItems.assign(by > 0 ? items.begin() : ahead.begin(), by > 0 ? ahead.begin() : items.end());

    m_StartIndex += by;
    m_EndIndex += by;
    // With 0 to 9 held and 0 to 3 in view, a shift by 44 names those four 44 to 47, though they
    // still show the old entries; 4 to 9 become 48 to 53.
    for (size_t i = 0; i < items.size(); ++i)
        items[i]->SetName(std::to_string(m_StartIndex + int32_t(i)));
    const auto wait = [this](Node* item, int32_t neighbour) {
        if (std::ranges::find(m_PassedItems, item, &Ref<Node>::Get) != m_PassedItems.end())
            return;
        Refill(item);
        PlaceBeside(item, IndexOf(item), IndexOf(item) + neighbour);
    };
    // The order runs away from the items in view, so that each one finds its neighbour already in
    // place.
    if (by > 0)
        std::ranges::for_each(items, [&](Node* item) { wait(item, -1); });
    else
        std::for_each(items.rbegin(), items.rend(), [&](Node* item) { wait(item, 1); });
    UpdateShowIndex();
    CallLater<&UIWrapTable::RefillPassed>(PASS_TIME);
}

void UIWrapTable::RefillPassed() {
    m_FarTarget = -1;
    const std::vector<Ref<Node>> items = std::exchange(m_PassedItems, {});
    if (items.empty())
        return;
    for (Node* item : items) {
        if (item != nullptr)
            Refill(item);
    }
    // Their looks may be of another size.
    const int32_t middle = std::clamp((m_ShowStartIndex + m_ShowEndIndex) / 2, m_StartIndex, m_EndIndex);
    // Works outwards from the middle of the view, which stays put: with 47 to 51 in view, 49 keeps
    // its place, then 50 and up, then 48 and down.
    for (int32_t index = middle + 1; index <= m_EndIndex; ++index)
        PlaceBeside(Find(index), index, index - 1);
    for (int32_t index = middle - 1; index >= m_StartIndex; --index)
        PlaceBeside(Find(index), index, index + 1);
}

void UIWrapTable::MoveToTarget(int32_t targetIndex) {
    const int32_t last = std::max(Count() - 1 - MARGIN, 0);
    // With 100 entries, 1 becomes 4 and 99 becomes 95; with fewer than six, the target is 0.
    const int32_t target = std::min(std::max(targetIndex, MARGIN), last);
    if (target > m_EndIndex)
        Shift(std::min(target + MARGIN, Count() - 1) - m_EndIndex);
    else if (target < m_StartIndex)
        Shift(std::max(target - MARGIN, 0) - m_StartIndex);
    // Has to come after Shift, whose call of RefillPassed clears m_FarTarget.
    if (!m_PassedItems.empty())
        m_FarTarget = target;
    const Node* item = Find(target);
    if (!item)
        return;
    const float way = item->LocalPosition().x - CenterX();
    const bool isVisible = std::abs(way) < ViewWidth() / 2, isBeginShown = m_ShowStartIndex == 0,
               isEndShown = m_ShowEndIndex == Count() - 1;
    if ((isBeginShown && (target <= MARGIN || (isVisible && way < 0))) ||
        (isEndShown && (target >= last || (isVisible && way > 0))))
        return; // the row ends there
    SpringBy(-way);
    CallLater<&UIWrapTable::RestrictWithinBounds>(RESTRICT_DELAY);
}

void UIWrapTable::MoveToNextPage() {
    if (m_ShowEndIndex == Count() - 1)
        return;
    // Near the end the last item's right edge is brought to the view's: in a view of 400 around 0,
    // an item at 260 and 100 wide needs 200 - 260 - 50 = -110. Elsewhere the step is a whole view.
    const Node* item = m_ShowEndIndex > Count() - int32_t(mChildren.size()) ? Find(m_EndIndex) : nullptr;
    SpringBy(item ? CenterX() + ViewWidth() / 2 - item->LocalPosition().x - WidthOf(item) / 2 : -ViewWidth());
}

void UIWrapTable::MoveToLastPage() {
    if (m_ShowStartIndex == 0)
        return;
    // The mirror of MoveToNextPage: near the beginning, the first item's left edge is brought to
    // the view's.
    const Node* item = m_ShowStartIndex < int32_t(mChildren.size()) - 1 ? Find(m_StartIndex) : nullptr;
    SpringBy(item ? CenterX() - ViewWidth() / 2 - item->LocalPosition().x + WidthOf(item) / 2 : ViewWidth());
}

} // namespace client
