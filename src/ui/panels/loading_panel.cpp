/*
 * Shows one launch tip, picked by the clock, and maps loading progress onto the bar; it closes
 * itself in the lobby.
 */
#include "ui/panels/loading_panel.h"

#include "config/running_scene.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "event/lockstep_view.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LoadingPanel, m_TipLabel, m_Bar, m_TipIds)

void LoadingPanel::Start() {
    if (m_TipIds.empty())
        return;
    // At 12.34 seconds with 5 tips, 123 % 5 picks index 3.
    const size_t chosen = size_t(Clock::RealtimeSinceStartup() * 10) % m_TipIds.size();
    m_TipLabel->SetText(TextHelper::GetLaunchTipByID(m_TipIds[chosen]).value_or(""));
}

void LoadingPanel::ShowProgress(int32_t percent) {
    const LockstepView& battle = LockstepView::Get();
    const float part = static_cast<float>(percent) / 100;
    // At 40 percent the bar stands at 0.2 while the scene loads, at 0.7 while reconnecting, else
    // at 0.4.
    m_Bar->SetValue(battle.SceneLoading() ? part / 2 : battle.Reconnecting() ? (1 + part) / 2 : part);
}

void LoadingPanel::Update() {
    if (RunningScene::Current().IsOnLobbyScene())
        UIManager::CloseLoadingPanel();
}

} // namespace client
