/*
 * Dresses a figure by replacing the textures of its slots. Queued ids wait until Update finds time
 * for them; each leads to a table row, whose pictures come from a pool by path and go to the slot
 * below the named bone. The first change of a slot notes its own texture, which Reset puts back.
 */
#include "ui/widgets/spine_change_skin.h"

#include "config/tables/tab_item_show.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/profiler_helper.h"
#include "engine/animation/value_tween.h"
#include "engine/assets/resource_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(SpineChangeSkin)

void SpineChangeSkin::Update() {
    // The time is checked between ids, so a row is never split over frames. Ids run in the order
    // they came, and a later one wins a shared slot.
    while (!m_ItemShowQueue.empty() && !ProfilerHelper::IsElapsedTimeOverLimit()) {
        const int32_t id = m_ItemShowQueue.front();
        m_ItemShowQueue.pop_front();
        ChangeSkin(id);
    }
}

void SpineChangeSkin::ChangeSkin(int32_t itemShowId) {
    const Tab_ItemShow* row = TableManager::GetItemShowByID(itemShowId, 0);
    if (!row)
        return LogUtil::ErrorLog("tabItemShow is null, id {0}", itemShowId);
    for (size_t i = 0; i < std::size(row->m_SpineSlot); ++i) {
        const std::string &slot = row->m_SpineSlot[i], &path = row->m_SpineSlotIcon[i];
        if (slot.empty() || slot == "-1" || (m_SlotIconDic.contains(slot) && m_SlotIconDic[slot] == path))
            continue;
        // A reference into the pool, so the load below fills the entry itself. After a failed load
        // it stays null, and the next request that gets here tries again.
        std::shared_ptr<Texture>& picture = picPool[path];
        if (!picture)
            picture = std::dynamic_pointer_cast<Texture>(
                ResourceManager::LoadResource(path, AssetClass::TEXTURE, AssetType::TEXTURE2D));
        if (!picture)
            LogUtil::ErrorLog("data.GetSpineSlotIconbyIndex(i) : {0} ID : {1}", path, itemShowId);
        m_SlotIconDic[slot] = path;
        DoChangeSkin(slot, picture);
    }
}

void SpineChangeSkin::DoChangeSkin(const std::string& targetSlotName,
                                   const std::shared_ptr<Texture>& visorSprite) {
    const Node* bone = GetNode()->FindBelow(targetSlotName);
    const Node* slot = bone ? bone->Find("Slot") : nullptr;
    if (!slot)
        return LogUtil::ErrorLog("未找到Slot:{0}", targetSlotName);
    CreateRegionAttachmentByTexture(slot->GetComponent<UITexture>(), visorSprite);
}

UITexture* SpineChangeSkin::CreateRegionAttachmentByTexture(UITexture* slot,
                                                            const std::shared_ptr<Texture>& texture) {
    // Without a picture the slot keeps what it shows.
    if (!slot || !texture)
        return nullptr;
    // Noted once per slot: if it had A and was given B and then C, Reset must still find A.
    if (std::ranges::none_of(m_OwnPics, [&](const auto& own) { return own.first == slot; }))
        m_OwnPics.emplace_back(slot, slot->MainTexture());
    slot->SetMainTexture(texture);
    return slot;
}

void SpineChangeSkin::DoTweenAlphe() {
    constexpr float SECONDS = 0.3f;
    SetAlpha(0);
    ValueTween::Start(0.0f, 1.0f, SECONDS, MyAction<float>::Of<&SpineChangeSkin::SetAlpha>(this));
}

void SpineChangeSkin::SetAlpha(float alpha) {
    for (UITexture* slot : GetNode()->GetComponentsBelow<UITexture>())
        slot->SetAlpha(alpha);
}

void SpineChangeSkin::Reset() {
    m_ItemShowQueue.clear();
    m_SlotIconDic.clear();
    // Taking the list out leaves it empty, so the next change notes the own pictures anew.
    for (const auto& [slot, own] : std::exchange(m_OwnPics, {})) {
        if (slot)
            slot->SetMainTexture(own);
    }
}

} // namespace client
