#pragma once

#include "engine/scene/node.h"
#include "ui/toolkit/ui_picture.h"

#include <deque>
#include <map>

namespace client {

// Stands on a flat figure, whose clothes are pictures: below each bone lies "Slot", and the rows of ItemShow
// name the bones and what lies there in place of the figure's own. Figures that show the same pictures share
// their draw calls.
class SpineChangeSkin : public Component {
    CLIENT_COMPONENT(SpineChangeSkin, Component)
public:
    // Puts on what the row names, in a later frame that has time for it.
    void GetInfo(int32_t itemShowId) { m_ItemShowQueue.push_back(itemShowId); }
    // Gives the slot, or none when one of the two is missing.
    UITexture* CreateRegionAttachmentByTexture(UITexture* slot, const std::shared_ptr<Texture>& texture);
    void DoTweenAlphe(); // fades in
    void Reset();        // to the figure's own clothes, and forgets what was still to be put on

    void Update() override;

private:
    void ChangeSkin(int32_t itemShowId);
    void DoChangeSkin(const std::string& targetSlotName, const std::shared_ptr<Texture>& visorSprite);
    void SetAlpha(float alpha);

    std::deque<int32_t> m_ItemShowQueue;
    std::map<std::string, std::shared_ptr<Texture>> picPool; // by path; none for one that can't be had
    std::map<std::string, std::string> m_SlotIconDic;        // what was put where, by slot
    std::vector<std::pair<Ref<UITexture>, std::shared_ptr<Texture>>> m_OwnPics; // of slots that have changed
};

} // namespace client
