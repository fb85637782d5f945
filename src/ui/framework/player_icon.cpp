/*
 * Shows a player's head, as an atlas sprite or a downloaded picture, inside a frame that may carry
 * a particle effect. Init notes what is wanted, sizes the parts, picks the source and then sets
 * the frame. A picture that isn't at hand comes later through OnDownloadFinished, which compares
 * it with what is wanted by then. The frame's row can change the head's scale, so
 * UpdateFrameEffect goes back to UpdateSize. BindRenderQueueToWidget sits on the effect's
 * renderers and gives them the drawing order of the effect root.
 */
#include "ui/framework/player_icon.h"

#include "config/tables/tab_effect.h"
#include "config/tables/tab_icon_frame.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"
#include "engine/effects/particle_scaler.h"
#include "engine/render/renderer.h"
#include "ui/framework/async_image_download.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/utils_widgets.h"

namespace client {

CLIENT_COMPONENT_FIELDS(PlayerIcon, m_Sprite, m_Texture, m_WaitAnim, m_Frame, m_EffectRoot, m_DefaultIcon,
                        m_DefaultSize, m_FitTextureMinSize, m_WaitScale)
CLIENT_COMPONENT_FIELDS(BindRenderQueueToWidget, bindTarget)

void PlayerIcon::Init(bool useSprite, const std::string& url, int32_t bgId, bool fitTexture) {
    // Both are set before the download is asked for, since OnDownloadFinished measures the answer
    // against them.
    m_UseSprite = useSprite;
    m_IconUrl = url;
    UpdateSize(int32_t(m_Size.x), int32_t(m_Size.y), fitTexture, m_IconScale);
    if (useSprite) {
        m_Sprite->SetSpriteName(url);
        Show(true, false);
    } else {
        // The default stands in while the picture is on its way; one that is at hand replaces it
        // within this call.
        m_Sprite->SetSpriteName(m_DefaultIcon);
        Show(true, true);
        if (auto picture = AsyncImageDownload::GetTexture(
                this, url, AsyncImageDownload::DownFinishDelegate::Of<&PlayerIcon::OnDownloadFinished>(this)))
            SetTexture(picture);
    }
    // Forced even for the same frame, because an effect is scaled to m_Size only when it is made.
    UpdateIconFrame(bgId, true);
}

void PlayerIcon::Show(bool isSprite, bool isWaiting) {
    m_Sprite->GetNode()->SetActive(isSprite);
    m_Texture->GetNode()->SetActive(!isSprite);
    m_WaitAnim->SetActive(isWaiting);
}

void PlayerIcon::OnDownloadFinished(const std::string& url, const std::shared_ptr<Texture2D>& picture) {
    if (m_UseSprite || url != m_IconUrl) // another was asked for meanwhile
        return;
    if (picture)
        return SetTexture(picture);
    LogUtil::ErrorLog("load icon error by url {0}", m_IconUrl);
    // Init has already put the default icon into the sprite, so only the waiting animation has to
    // go.
    Show(true, false);
}

// The picture must not be null: its own width and height decide how it is fitted.
void PlayerIcon::SetTexture(const std::shared_ptr<Texture2D>& picture) {
    m_Texture->SetMainTexture(picture);
    Utils::UpdateTextureSize(*m_Texture, m_IconSize, m_IconSize, picture->Width(), picture->Height(),
                             m_FitTexture, m_FitTextureMinSize);
    Show(false, false);
}

// The head is square and follows the width alone. At 100 by 100 with a scale of 0.8 the head gets
// 80, the frame 100 by 100 and, with m_WaitScale at 0.8, the waiting animation 80 by 80.
void PlayerIcon::UpdateSize(int32_t width, int32_t height, bool fitTexture, float scale) {
    const auto resize = [](UIWidget* widget, int32_t newWidth, int32_t newHeight) {
        if (widget) {
            widget->SetWidth(newWidth);
            widget->SetHeight(newHeight);
        }
    };
    m_FitTexture = fitTexture;
    m_IconScale = scale;
    m_Size = {float(width), float(height)};
    m_IconSize = int32_t(float(width) * scale);
    resize(m_Sprite, m_IconSize, m_IconSize);
    if (const auto& picture = m_Texture->MainTexture())
        Utils::UpdateTextureSize(*m_Texture, m_IconSize, m_IconSize, picture->Width(), picture->Height(),
                                 m_FitTexture, m_FitTextureMinSize);
    resize(m_Frame, width, height);
    resize(m_WaitAnim->GetComponent<UISprite>(), int32_t(float(width) * m_WaitScale),
           int32_t(float(height) * m_WaitScale));
}

// A depth of 10 puts the head at 10, the frame and the waiting animation at 11 and the effect root
// at 12.
void PlayerIcon::UpdateDepth(int32_t depth) {
    m_Sprite->SetDepth(depth);
    m_Texture->SetDepth(depth);
    if (auto waiting = m_WaitAnim->GetComponent<UISprite>())
        waiting->SetDepth(depth + 1);
    m_Frame->SetDepth(depth + 1);
    m_EffectRoot->SetDepth(depth + 2);
}

// ---- the frame

void PlayerIcon::UpdateIconFrame(int32_t iconFrameIconId, bool forceChange) {
    // An unknown id leaves m_BgId at the last known frame. After 5 and then an unknown id, 5 must
    // be set again, which only m_HasFrame tells.
    if (!forceChange && iconFrameIconId == m_BgId && m_HasFrame)
        return;
    if (m_CurEffect)
        ResourceManager::RecycleResource(m_CurEffect);
    // UpdateFrameEffect may return without a new effect, and then nothing must be left to recycle
    // twice.
    m_CurEffect = nullptr;
    const Tab_IconFrame* frame = TableManager::GetIconFrameByID(iconFrameIconId, 0);
    m_Frame->SetSpriteName(frame ? frame->SpriteName : "");
    m_HasFrame = frame != nullptr;
    if (!frame)
        return;
    UpdateFrameEffect(*frame);
    m_BgId = iconFrameIconId;
}

void PlayerIcon::UpdateFrameEffect(const Tab_IconFrame& frame) {
    const Tab_Effect* effect =
        frame.EffectId == -1 ? nullptr : TableManager::GetEffectByID(frame.EffectId, 0);
    if (!effect)
        return;
    if (m_DefaultSize.x <= 0 || m_DefaultSize.y <= 0)
        return LogUtil::ErrorLog("update icon frame effect error default size {0} {1}", m_DefaultSize.x,
                                 m_DefaultSize.y);
    m_CurEffect = ResourceManager::NewObject(effect->ABPath, AssetType::EFFECT, true, effect->IsAutoDestroy);
    if (m_CurEffect) {
        m_CurEffect->SetParent(m_EffectRoot->GetNode());
        m_CurEffect->SetLocalPosition({});
        m_CurEffect->SetLocalEuler({});
        auto* scaler = m_CurEffect->EnsureComponent<ParticleScaler>();
        // The smaller ratio keeps the effect within the icon: 150 by 120 against 100 by 100 gives
        // 1.2.
        scaler->m_ParticleScale = std::min(m_Size.x / m_DefaultSize.x, m_Size.y / m_DefaultSize.y);
        scaler->CheckAndApplyScale();
        for (Renderer* renderer : m_CurEffect->GetComponentsBelow<Renderer>(true))
            renderer->GetNode()->EnsureComponent<BindRenderQueueToWidget>()->bindTarget = m_EffectRoot;
    }
    UpdateSize(int32_t(m_Size.x), int32_t(m_Size.y), m_FitTexture, frame.IconScale);
}

void PlayerIcon::OnDestroy() {
    if (m_CurEffect)
        ResourceManager::RecycleResource(m_CurEffect);
}

// The queue is copied each time this runs, so the renderer follows its widget to another draw
// call. While the widget has none, the last order stays.
void BindRenderQueueToWidget::OnWillDraw() {
    auto renderer = GetComponent<Renderer>();
    const UIDrawCall* place = bindTarget ? bindTarget->DrawCall() : nullptr;
    if (!renderer || !place)
        return;
    for (const MaterialPtr& material : renderer->Materials()) {
        if (material)
            material->SetRenderQueue(place->renderQueue);
    }
    renderer->SetSortingOrder(bindTarget->Panel()->SortingOrder());
}

} // namespace client
