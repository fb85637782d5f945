#pragma once

#include "core/log_util.h"
#include "tools/switch_page.h"

#include <map>

// The pages of the developers' console beside its log.
namespace client {

// What one wants at hand while playing: fast time, the figures on the screen, and revival.
class DebugHelper : public SwitchPage {
    CLIENT_COMPONENT(DebugHelper, SwitchPage)
public:
    static constexpr float c_fTimeSpeed = 5;

    void Update() override;
    void OnDestroy() override;

protected:
    std::vector<Switch> Switches() override;

private:
    bool m_bIsEnableTimeScale = false;
    bool m_bIsAutoRevive = false;
};

// Switches cameras, parts of the scene and of the interface off, to see what costs or hides.
class DebugSwitch : public SwitchPage {
    CLIENT_COMPONENT(DebugSwitch, SwitchPage)
public:
    // Below all nodes, hidden ones included; remembered, so that what was hidden is found again.
    Node* FindNode(const std::string& name);

protected:
    std::vector<Switch> Switches() override;

private:
    using Apply = void (DebugSwitch::*)(bool isOn);
    Switch Make(const char* name, Apply apply);
    Switch MakeForNode(const char* name, const char* node);
    void ShowMainCamera(bool isOn);
    void ShowInterface(bool isOn);
    void ShowObjects(bool isOn);
    template <typename T>
    void ShowInScene(bool isOn);
    Node* SceneModel() { return FindNode("Scenery"); }

    std::map<std::string, bool> m_IsOff;
    std::map<std::string, Ref<Node>> m_Found;
};

// Chooses whose thoughts are logged, and which of them. While its page shows, its choice replaces any other.
class DebugAI : public SwitchPage {
    CLIENT_COMPONENT(DebugAI, SwitchPage)
public:
    bool m_EnableDefaultSetting = false; // some tribe, and what matters most
    int32_t m_ObjId = 0;
    LOG_TYPE m_DebugRate = LOG_TYPE::NONE_LOG, m_DebugChange = LOG_TYPE::NONE_LOG,
             m_DebugOther = LOG_TYPE::NONE_LOG;
    bool DrawPath = false, DrawMoveTarget = false, DrawTargetAltar = false;
    Color PathColor{0, 0, 1, 1}, MoveTargetColor{0, 1, 1, 1}, TargetAltarColor{1, 0, 0, 1};

    void Update() override;

protected:
    std::vector<Switch> Switches() override;

private:
    void ChooseDefaults();
    Switch ForLevel(const char* name, LOG_TYPE DebugAI::* level);
    Switch ForDrawing(const char* name, bool DebugAI::* isDrawn);
    void WatchNext();

    bool m_LastEnableDefaultSetting = false;
};

} // namespace client
