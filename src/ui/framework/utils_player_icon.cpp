/*
 * Puts a PlayerIcon in the place of a sprite, which gives its depth and size and is then switched
 * off. An icon already below the sprite is filled at once; otherwise UIManager loads one and hands
 * it to ShowInPlaceOf. Frames chosen before the icon exists wait in s_PendingFrames under their
 * sprite and are taken from there when it arrives.
 */
#include "ui/framework/utils_player_icon.h"

#include "config/tables/utils_tables.h"
#include "core/log_util.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>

namespace client::Utils {

namespace {

// The frames of icons that are still loading.
struct PendingFrame {
    Ref<UISprite> sprite;
    int32_t frameId;
};
std::vector<PendingFrame> s_PendingFrames;

// Drops the sprite's earlier entry and those of sprites that are gone, so a sprite has at most one
// entry and the last frame set wins.
void AddIconFrameIdToCache(UISprite* sprite, int32_t iconFrameId) {
    std::erase_if(s_PendingFrames,
                  [&](const PendingFrame& frame) { return !frame.sprite || frame.sprite == sprite; });
    s_PendingFrames.push_back({sprite, iconFrameId});
}

// A waiting frame goes before the one from the request. If an icon was asked for with frame 3 and
// UpdatePlayerIconFrame set 7 before it came, it shows 7. The entry is used up by this.
int32_t TakeIconFrameId(UISprite* sprite, int32_t iconBgId) {
    auto pending = std::find_if(s_PendingFrames.begin(), s_PendingFrames.end(),
                                [&](const PendingFrame& frame) { return frame.sprite == sprite; });
    if (pending == s_PendingFrames.end())
        return iconBgId;
    int32_t frameId = pending->frameId;
    s_PendingFrames.erase(pending);
    return frameId;
}

// A panel may be filled while it is hidden.
PlayerIcon* IconOf(const UISprite* sprite) {
    return sprite->GetNode()->GetComponentBelow<PlayerIcon>(true);
}

void ShowInPlaceOf(PlayerIcon* pi, UISprite* sprite, bool useSprite, const std::string& url, int32_t iconBgId,
                   bool fitTexture) {
    if (!pi || !sprite)
        return;
    int32_t frameId = TakeIconFrameId(sprite, iconBgId);
    pi->UpdateDepth(sprite->Depth());
    pi->UpdateSize(sprite->Width(), sprite->Height(), fitTexture, 1);
    pi->Init(useSprite, url, frameId, fitTexture);
    // Only the sprite component is switched off. The icon lies below the sprite's node and would
    // vanish with it if the node were made inactive.
    sprite->SetEnabled(false);
}

} // namespace

void UpdatePlayerIcon(PlayerIcon* pi, int32_t iconType, int32_t iconId, const std::string& socialIconUrl,
                      int32_t iconBgId, bool squareMode, bool fitTexture) {
    if (!pi)
        return;
    bool isLocal = true;
    std::string url;
    GetIconData(iconType, iconId, socialIconUrl, squareMode, isLocal, url);
    pi->Init(isLocal, url, iconBgId, fitTexture);
}

void ReplacePlayerIconFromUISprite(UISprite* sprite, int32_t iconType, int32_t IconId,
                                   const std::string& socialIconUrl, int32_t iconBgId, bool squareMode,
                                   bool fitTexture) {
    if (!sprite)
        return;
    bool isLocal = false;
    std::string url;
    GetIconData(iconType, IconId, socialIconUrl, squareMode, isLocal, url);
    if (PlayerIcon* pi = IconOf(sprite)) {
        ShowInPlaceOf(pi, sprite, isLocal, url, iconBgId, fitTexture);
        return;
    }
    // Must come before the load: with a kept template the callback runs inside the call below and
    // takes the entry. Stored afterwards, it would stay behind.
    AddIconFrameIdToCache(sprite, iconBgId);
    UIManager::LoadPlayerIcon(UIManager::UpdatePlayerIconDelegate::Of<&ShowInPlaceOf>(), sprite, isLocal, url,
                              iconBgId, fitTexture);
}

void UpdatePlayerIconFrame(UISprite* sprite, int32_t iconFrameId) {
    if (!sprite)
        return;
    if (PlayerIcon* pi = IconOf(sprite)) {
        pi->UpdateIconFrame(iconFrameId, false);
        return;
    }
    // The frame isn't lost: ShowInPlaceOf picks it up if an icon is made for this sprite later.
    AddIconFrameIdToCache(sprite, iconFrameId);
    LogUtil::WarningLog(
        "update player icon frame error can not find PlayerIcon component on sprite {0} children",
        sprite->GetNode()->Name());
}

} // namespace client::Utils
