#pragma once

#include "app/lobby_stage.h"
#include "engine/scene/template.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_progress_bar.h"

namespace client {

// What the player can do at the lobby's fire: read up on the ranks, say a name, and have the others dance.
class LobbyPanel : public Component {
    CLIENT_COMPONENT(LobbyPanel, Component)
public:
    Ref<LobbyStage> m_Stage;
    Ref<Node> m_Content; // shows once the texts are loaded
    std::shared_ptr<Template> m_Rank;
    Ref<UIGrid> m_Ranks;
    Ref<UIInput> m_Name;
    Ref<UILabel> m_Greeting, m_DanceText;
    Ref<UISlider> m_Volume;

    void ToggleDance();
    void Greet();
    void Fight(); // with bots, on this device alone
    void SetVolume();
    void OpenSettings();

    void Start() override { StartRoutine(Open()); }
    void Update() override;

private:
    Routine Open();
    void ShowTexts();

    int32_t m_Language = -1; // of the texts that show
    int32_t m_DanceTextId = 0;
    bool m_IsReady = false; // the texts are there
};

} // namespace client
