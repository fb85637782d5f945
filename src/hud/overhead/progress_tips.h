#pragma once

#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

class WordsRoom;

// What takes its time: opening a heap, one that will appear, waking at a refuge, a friend's grave. And what
// landmarks are good for.
class ProgressTips : public Component {
    CLIENT_COMPONENT(ProgressTips, Component)
public:
    Ref<Node> m_ResourceHeapRes, m_RefugeRes, m_ThermometerItemRes, m_LandmarkRes; // copied

    void Awake() override;
    void UpdateForResHeap(WordsRoom& room);
    void UpdateForRefuge(WordsRoom& room);
    void UpdateForThermonmeter(WordsRoom& room);
    void UpdateForLandmarks(WordsRoom& room);

private:
    template <typename T>
    void TellOf(WordsRoom& room, bool isInDetail);

    // Tips of one kind, reused by their place in each frame's list.
    struct List {
        Ref<Node> original;
        std::vector<Ref<Node>> tips;
        size_t usedCount = 0;

        Node& Next(Node* parent);
        void HideRest();
    };
    List m_Heaps, m_Refuges, m_Graves, m_Landmarks;
};

} // namespace client
