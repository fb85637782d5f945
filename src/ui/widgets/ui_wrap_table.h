#pragma once

#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_scroll_view.h"

namespace client {

// Shows a long row of data in a few items: one that leaves the view at one end comes back at the other, to
// show something else. An item's name is the index of what it shows. There are two looks of different sizes,
// which stand on one line.
class UIWrapTable : public UITable {
    CLIENT_COMPONENT(UIWrapTable, UITable)
public:
    using OnInitializeItem = MyAction<Node*, int32_t /*wrapIndex*/, int32_t /*realIndex*/>;
    OnInitializeItem onInitializeItem; // fills an item; the first index is its place among them
    float mBaseY = -200;               // of the items' lower edges
    float strength = 20;               // of the springs that move the view

    // ---- the data, of which only the looks are known here
    void InitItemDataFlag(bool isSpecial) { dataFlagList.push_back(isSpecial); }
    void ClearItemDataFlag() { dataFlagList.clear(); }
    void InitData(int32_t target); // shows the row around it

    void MoveToTarget(int32_t targetIndex);
    void MoveToNextPage();
    void MoveToLastPage();

    void WrapTable();
    void UpdateShowIndex();
    void UpdateItem(Node* go, int32_t wrapIndex, int32_t realIndex) {
        onInitializeItem(go, wrapIndex, realIndex);
    }
    // Place an item beside the one that shows the next entry on that side, as far as there is one.
    void ReposToRight(Node* t, bool /*isSpecial*/, int32_t /*index*/, int32_t realIndex) {
        if (t && realIndex > 0)
            PlaceBeside(t, realIndex, realIndex - 1);
    }
    void ReposToLeft(Node* t, bool /*isSpecial*/, int32_t /*index*/, int32_t realIndex) {
        if (t && realIndex + 1 < Count())
            PlaceBeside(t, realIndex, realIndex + 1);
    }
    std::vector<Node*> GetChild(); // takes all children as items, after some came or went

    int32_t ShowStartIndex() const { return m_ShowStartIndex; } // of those in view; -1: none
    int32_t ShowEndIndex() const { return m_ShowEndIndex; }

    void Start() override;
    void LateUpdate() override {} // it lays out only when it is told to

private:
    int32_t Count() const { return int32_t(dataFlagList.size()); }
    Vector2 SizeOf(int32_t index) const;
    float GetPosY(int32_t index) const { return mBaseY + SizeOf(index).y / 2; }
    Node* Find(int32_t index) const;
    void Show(Node* item, int32_t place, int32_t index, bool isFilled = true);
    void Refill(Node* item);
    void PlaceBeside(Node* item, int32_t index, int32_t neighbour);
    void Shift(int32_t by);
    void RefillPassed();
    void RestrictWithinBounds() { mScroll->RestrictWithinBounds(false, true, false); }
    void OnMove();
    void SpringBy(float way);
    float CenterX() const; // of the view, relative to this node
    float ViewWidth() const;

    Ref<UIScrollView> mScroll;
    std::vector<bool> dataFlagList; // whether each has the special look
    std::vector<Ref<Node>> mChildren;
    int32_t m_StartIndex = 0, m_EndIndex = 0;         // that items hold
    int32_t m_ShowStartIndex = 0, m_ShowEndIndex = 0; // that are in view
    Vector2 normalSize, specialSize;
    int32_t m_FarTarget = -1;             // on the way there; -1 for none
    std::vector<Ref<Node>> m_PassedItems; // that still show what was in view before the way began
};

} // namespace client
