#pragma once

#include "engine/engine_log.h"
#include "engine/scene/component.h"

namespace client {

// The root of the running application, alive for the whole process: initialises the managers once, calls them
// every frame in one fixed order, and releases them at the end. Code everywhere runs its routines on it.
class GameManager : public Component {
    CLIENT_COMPONENT(GameManager, Component)

public:
    // None before the start and after the end.
    static GameManager* gameManager() { return m_gameManager; }

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Start() override;
    void Update() override;
    void LateUpdate() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override;
    void OnDestroy() override;

private:
    void Init();
    void InitGameSetting();
    void InitGameNotDestroyObj();
    void InitGameFrameComponents();
    void UpdateByFrame();
    void LateUpdateByFrame();
    void Release();
    void OnLog(const std::string& message, EngineLogKind kind);

    static bool m_bIsHaveInitGame;
    static Ref<GameManager> m_gameManager;
};

} // namespace client
