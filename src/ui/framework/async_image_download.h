#pragma once

#include "core/my_action.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace client {

// Pictures by their addresses, which strangers choose: each is fetched once and then kept on the device, as
// small as it shows. Reading them costs no frame anything.
class AsyncImageDownload {
public:
    using DownFinishDelegate = MyAction<const std::string& /*url*/, const std::shared_ptr<Texture2D>&>;

    // The signed-in player's own picture at once. Every other comes by the callback, none when it can't be
    // had. The component runs the loading, or the application when it is switched off.
    static std::shared_ptr<Texture2D> GetTexture(Component* monoObj, const std::string& url,
                                                 const DownFinishDelegate& downFinishDelegate);
    static void LoadMainPlayerIcon(const std::string& url); // the first one stays

private:
    static Routine Load(std::string url, DownFinishDelegate finished);
    static void OnLoadMainPlayerIcon(const std::string& url, const std::shared_ptr<Texture2D>& picture);

    static inline std::shared_ptr<Texture2D> mainPlayerIcon;
    static inline std::string mainPlayerIconUrl;
};

} // namespace client
