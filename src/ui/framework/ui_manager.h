#pragma once

#include "ui/framework/player_icon.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// Stands on the interface's root and loads what is shown there.
class UIManager : public Component {
    CLIENT_COMPONENT(UIManager, Component)
public:
    static UIManager* Instance() { return s_Instance; } // none before the root is made

    using UpdatePlayerIconDelegate =
        MyAction<PlayerIcon*, UISprite*, bool /*useSprite*/, const std::string& /*url*/, int32_t /*iconBgId*/,
                 bool /*fitTexture*/>;
    // Puts a new icon below the sprite, at once or when it has loaded, and then hands it to the callback with
    // the other values. Without a manager that is an error in the log.
    static void LoadPlayerIcon(const UpdatePlayerIconDelegate& updatePlayerIcon, UISprite* sprite,
                               bool useSprite, const std::string& url, int32_t iconBgId, bool fitTexture);

    void Awake() override { s_Instance = this; }

protected:
    virtual void AddPlayerIcon(const UpdatePlayerIconDelegate& updatePlayerIcon, UISprite* sprite,
                               bool useSprite, const std::string& url, int32_t iconBgId, bool fitTexture) = 0;

private:
    static inline Ref<UIManager> s_Instance;
};

} // namespace client
