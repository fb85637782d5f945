#pragma once

#include "engine/scene/component.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

struct Tab_IconFrame;

// A player's head within a frame that he chose. The head is a sprite of the atlas, or a picture by its
// address; until that has come, and when it can't be had, the default one shows.
class PlayerIcon : public Component {
    CLIENT_COMPONENT(PlayerIcon, Component)
public:
    Ref<UISprite> m_Sprite;
    Ref<UITexture> m_Texture; // what was downloaded
    Ref<Node> m_WaitAnim;
    Ref<UISprite> m_Frame;
    Ref<UIWidget> m_EffectRoot; // above the frame's particles
    std::string m_DefaultIcon;
    Vector2 m_DefaultSize{100, 100};     // for which the frames' effects are made
    Vector2 m_FitTextureMinSize{32, 32}; // of pictures that show as large as they are
    float m_WaitScale = 0.8f;            // of the icon

    void Init() { Init(m_UseSprite, m_IconUrl, m_BgId, false); } // once more
    // Shows the sprite `url` of the atlas, or the picture at that address. The frame is one of the frame
    // table.
    virtual void Init(bool useSprite, const std::string& url, int32_t bgId, bool fitTexture);
    // `scale` is the head's size within the frame.
    virtual void UpdateSize(int32_t width, int32_t height, bool fitTexture, float scale);
    virtual void UpdateDepth(int32_t depth);
    virtual void UpdateIconFrame(int32_t iconFrameIconId, bool forceChange);
    const std::string& IconUrl() const { return m_IconUrl; }

    void OnDestroy() override;

private:
    void Show(bool isSprite, bool isWaiting);
    void SetTexture(const std::shared_ptr<Texture2D>& picture);
    void OnDownloadFinished(const std::string& url, const std::shared_ptr<Texture2D>& picture);
    void UpdateFrameEffect(const Tab_IconFrame& frame);

    bool m_UseSprite = true;
    std::string m_IconUrl;
    Vector2 m_Size{100, 100};
    int32_t m_IconSize = 100; // of the head, which is square
    int32_t m_BgId = -1;
    bool m_HasFrame = false; // else an unknown one was asked for since
    float m_IconScale = 1;
    bool m_FitTexture = false;
    Ref<Node> m_CurEffect;
};

// Draws what isn't a widget at a widget's place among the others.
class BindRenderQueueToWidget : public Component {
    CLIENT_COMPONENT(BindRenderQueueToWidget, Component)
public:
    Ref<UIWidget> bindTarget;
    void OnWillDraw() override;
};

} // namespace client
