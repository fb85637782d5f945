#include "ui/framework/ui_manager.h"

#include "core/log_util.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIManager)

void UIManager::LoadPlayerIcon(const UpdatePlayerIconDelegate& updatePlayerIcon, UISprite* sprite,
                               bool useSprite, const std::string& url, int32_t iconBgId, bool fitTexture) {
    if (s_Instance)
        s_Instance->AddPlayerIcon(updatePlayerIcon, sprite, useSprite, url, iconBgId, fitTexture);
    else
        LogUtil::ErrorLog("ui manager is not init");
}

} // namespace client
