/*
 * Builds three pages of switches for the developers' console. Each switch joins a function that
 * makes its label from the present state with one that changes that state, so the label follows
 * the state whenever it is asked for. Some of the states are kept here, others in the classes they
 * steer, such as ObjManager and ConsolePanel. DebugHelper reads the clock's speed back at each
 * update, while DebugAI writes its whole choice into the shared fields of LogUtil. Changing the
 * speed of time or the ticking of objects has to pass MayChangeBattle first.
 */
#include "tools/debug_switches.h"

#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "core/clock.h"
#include "engine/animation/animation_player.h"
#include "engine/effects/particle_system.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/node_tree.h"
#include "show/objects/obj_behaviour_manager.h"
#include "tools/console_panel.h"
#include "tools/debug_console.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(DebugHelper)
CLIENT_COMPONENT_FIELDS(DebugSwitch)
CLIENT_COMPONENT_FIELDS(DebugAI, m_EnableDefaultSetting, m_ObjId, PathColor, MoveTargetColor,
                        TargetAltarColor)

namespace {

// A refusal is logged in the console here, so callers have nothing more to do than leave the state
// as it is.
bool MayChangeBattle() {
    if (!DebugConsole::IsInSharedBattle())
        return true;
    DebugConsole::Instance().Log(DebugConsole::ONLINE, DebugConsole::MessageType::WARNING);
    return false;
}

bool HasPlayer() {
    return ObjManager::Instance().MainPlayer() != nullptr;
}

// Searches depth first and gives the first match, a node before those below it. The ending
// "(Clone)" is accepted as well, so "BaseUIRoot" also finds "BaseUIRoot(Clone)".
Node* Find(Node* node, const std::string& name) {
    if (node->Name() == name || node->Name() == name + "(Clone)")
        return node;
    for (Node* child : node->Children()) {
        if (Node* found = Find(child, name))
            return found;
    }
    return nullptr;
}

} // namespace

// ---- at hand while playing

std::vector<SwitchPage::Switch> DebugHelper::Switches() {
    return {
        {[this] { return OnOff("TimeScale:", m_bIsEnableTimeScale); },
         [this] {
             // This comes before the flag is changed, so that after a refusal the label still
             // agrees with the clock.
             if (!MayChangeBattle())
                 return;
             m_bIsEnableTimeScale = !m_bIsEnableTimeScale;
             Clock::SetTimeScale(m_bIsEnableTimeScale ? c_fTimeSpeed : 1);
         },
         {}},
        {[] { return OnOff("GM: ", DebugConsole::Instance().IsOpen()); },
         [] { DebugConsole::Instance().SetOpen(!DebugConsole::Instance().IsOpen()); },
         {}},
        {[] { return OnOff("ShowFps: ", ConsolePanel::IsFpsShown); },
         [] { ConsolePanel::IsFpsShown = !ConsolePanel::IsFpsShown; },
         {}},
        {[] { return OnOff("ShowGUILog: ", ConsolePanel::IsLogShown); },
         [] { ConsolePanel::IsLogShown = !ConsolePanel::IsLogShown; },
         {}},
        {[this] { return OnOff("AutoRevive:", m_bIsAutoRevive); },
         [this] {
             m_bIsAutoRevive = !m_bIsAutoRevive;
             LockstepSender::SetAutoRevive(m_bIsAutoRevive);
         },
         &HasPlayer},
    };
}

void DebugHelper::Update() {
    // The clock decides, not the last click: if anything else sets the speed to 1, the label goes
    // to off by itself. The exact comparison works because the switch sets this same constant.
    m_bIsEnableTimeScale = Clock::TimeScale() == c_fTimeSpeed; // each battle begins at normal speed
    // The flag belongs to a player in battle; without one it is dropped, so that the label doesn't
    // carry over to the next.
    if (!HasPlayer())
        m_bIsAutoRevive = false;
    SwitchPage::Update();
}

void DebugHelper::OnDestroy() {
    // Only the fast speed is taken back; a speed that something else has set stays.
    if (m_bIsEnableTimeScale)
        Clock::SetTimeScale(1);
}

// ---- parts of what shows

Node* DebugSwitch::FindNode(const std::string& name) {
    // A name that isn't found leaves an empty entry, so the next call searches again. A node that
    // was found is given back without a search.
    Ref<Node>& found = m_Found[name];
    for (const std::vector<Node*>* tops : {&NodeTree::SceneNodes(), &NodeTree::LastingNodes()}) {
        // The nodes of the scene come before the lasting ones, and the first match ends both
        // loops.
        for (size_t i = 0; i < tops->size() && !found; ++i)
            found = Find((*tops)[i], name);
    }
    return found;
}

// The label is also the key in m_IsOff, so two switches with the same label would share one state.
// A missing entry is created as false, which makes every such switch begin as ON. The lambdas keep
// the bare pointer, so name must be a literal or live as long as the switch.
SwitchPage::Switch DebugSwitch::Make(const char* name, Apply apply) {
    return {[this, name] { return OnOff(name, !m_IsOff[name], "ON", "OFF"); },
            [this, name, apply] {
                bool& isOff = m_IsOff[name];
                isOff = !isOff;
                (this->*apply)(!isOff);
            },
            {}};
}

SwitchPage::Switch DebugSwitch::MakeForNode(const char* name, const char* node) {
    return {[this, name] { return OnOff(name, !m_IsOff[name], "ON", "OFF"); },
            [this, name, node] {
                bool& isOff = m_IsOff[name];
                isOff = !isOff;
                // The node is looked up when the switch is used, not when the page is built, so it
                // may appear in between.
                if (Node* found = FindNode(node))
                    found->SetActive(!isOff);
            },
            {}};
}

void DebugSwitch::ShowMainCamera(bool isOn) {
    Node* camera = FindNode("MainCamera");
    // Only the Camera component is disabled; its node stays active, with whatever else it holds.
    if (auto shown = camera ? camera->GetComponent<Camera>() : nullptr)
        shown->SetEnabled(isOn);
}

// All but this console, which shows through the same camera.
void DebugSwitch::ShowInterface(bool isOn) {
    UIManager::EnableAllUIVisible(isOn);
}

void DebugSwitch::ShowObjects(bool isOn) {
    ObjBehaviourManager::Instance().EnableShowTribeModel(isOn);
}

template <typename T>
void DebugSwitch::ShowInScene(bool isOn) {
    Node* scene = SceneModel();
    if (!scene)
        return;
    // The list is complete before the first node is switched, so switching can't disturb the
    // search.
    const std::vector<T*> components = scene->GetComponentsBelow<T>(true);
    // It is the node that is switched, not the component. A node with both a ParticleSystem and a
    // Renderer therefore follows whichever of the two switches was used last.
    for (T* component : components)
        component->GetNode()->SetActive(isOn);
    LogUtil::DebugLog("{0} count {1}", T::Type().name, components.size());
}

std::vector<SwitchPage::Switch> DebugSwitch::Switches() {
    using S = DebugSwitch;
    return {
        Make("Main Camera:", &S::ShowMainCamera),
        Make("UI Camera:", &S::ShowInterface),
        {[] { return OnOff("Tick All:", ObjManager::Instance().EnableAllTick(), "ON", "OFF"); },
         [] {
             // ObjManager itself holds this state, so the switch needs no entry in m_IsOff and
             // shows changes made elsewhere, too.
             ObjManager& objects = ObjManager::Instance();
             if (MayChangeBattle())
                 objects.SetEnableAllTick(!objects.EnableAllTick());
         },
         {}},
        MakeForNode("Scene Root:", "Scenery"),
        Make("Obj Activate:", &S::ShowObjects),
        Make("Scene Particle:", &S::ShowInScene<ParticleSystem>),
        Make("Scene Animation:", &S::ShowInScene<AnimationPlayer>),
        Make("Scene Renderer:", &S::ShowInScene<Renderer>),
        MakeForNode("Yinghuochong:", "yinghuochong_new"),
        MakeForNode("Base UI:", "BaseUIRoot"),
        MakeForNode("Tip UI:", "TipUIRoot"),
        MakeForNode("Little Map:", "LittleMapRoot"),
    };
}

// ---- what bots think

void DebugAI::ChooseDefaults() {
    // Remembering the setting makes this run once for each change, so what is chosen by hand
    // afterwards stays until the setting changes again.
    const bool isOn = m_LastEnableDefaultSetting = m_EnableDefaultSetting;
    // If the setting goes on while no such tribe is found, m_ObjId keeps its value; going off sets
    // it to -1.
    const Obj_Tribe* tribe = isOn ? ObjManager::Instance().FindAliveAITribeObjInScene() : nullptr;
    if (!isOn)
        m_ObjId = -1;
    else if (tribe)
        m_ObjId = tribe->ObjID();
    // Both levels are overwritten, whatever was chosen before; m_DebugOther is left alone.
    m_DebugRate = isOn ? LOG_TYPE::WARNING_LOG : LOG_TYPE::NONE_LOG;
    m_DebugChange = isOn ? LOG_TYPE::ERROR_LOG : LOG_TYPE::NONE_LOG;
    DrawPath = DrawMoveTarget = DrawTargetAltar = isOn;
}

void DebugAI::Update() {
    // The defaults must be chosen before the fields are copied below, or LogUtil would get them
    // one update late.
    if (m_EnableDefaultSetting != m_LastEnableDefaultSetting)
        ChooseDefaults();
    LogUtil::m_AILogObjId = m_ObjId;
    LogUtil::m_AIDebugRate = m_DebugRate;
    LogUtil::m_AIDebugChange = m_DebugChange;
    LogUtil::m_AIDebugOther = m_DebugOther;
    LogUtil::DrawAIPath = DrawPath;
    LogUtil::DrawAIMoveTarget = DrawMoveTarget;
    LogUtil::DrawAITargetAltar = DrawTargetAltar;
    LogUtil::AIPathColor = PathColor;
    LogUtil::AIMoveTargetColor = MoveTargetColor;
    LogUtil::AITargetAltarColor = TargetAltarColor;
    SwitchPage::Update();
}

SwitchPage::Switch DebugAI::ForLevel(const char* name, LOG_TYPE DebugAI::* level) {
    // The names are found by the number of the level, so their order must be that of LOG_TYPE.
    static constexpr const char* LEVELS[] = {"DEGUG", "WARNING", "ERROR", "TEXT", "NONE"};
    return {[this, name, level] { return name + std::string(LEVELS[static_cast<int32_t>(this->*level)]); },
            [this, level] {
                // Goes round through the five names: from 3 to 4, and from 4 by (4 + 1) % 5 back
                // to 0.
                this->*level = static_cast<LOG_TYPE>((static_cast<int32_t>(this->*level) + 1) %
                                                     static_cast<int32_t>(std::size(LEVELS)));
            },
            {}};
}

// This also serves m_EnableDefaultSetting, whose effect comes with the next Update, when
// ChooseDefaults sees the change.
SwitchPage::Switch DebugAI::ForDrawing(const char* name, bool DebugAI::* isDrawn) {
    return {[this, name, isDrawn] { return OnOff(name, this->*isDrawn); },
            [this, isDrawn] { this->*isDrawn = !(this->*isDrawn); },
            {}};
}

void DebugAI::WatchNext() {
    const ObjDic* tribes = ObjManager::Instance().GetObjDicByType(ObjType::OBJ_TRIBE);
    if (!tribes)
        return;
    // One pass finds both the lowest id and the lowest above the watched one, so the order of the
    // dictionary doesn't matter; -1 means none yet. With 3, 7 and 9, watching 3 leads to 7, and
    // watching 9 leads back to 3.
    int32_t first = -1, next = -1;
    for (const auto& [id, obj] : *tribes) {
        first = first < 0 || id < first ? id : first;
        if (id > m_ObjId && (next < 0 || id < next))
            next = id;
    }
    // Without any tribe both are -1, and so is the watched id.
    m_ObjId = next < 0 ? first : next;
}

std::vector<SwitchPage::Switch> DebugAI::Switches() {
    using A = DebugAI;
    return {
        ForDrawing("Default Setting:", &A::m_EnableDefaultSetting),
        {[this] { return "Obj Id:" + std::to_string(m_ObjId); }, [this] { WatchNext(); }, {}},
        ForLevel("AI_RATE:", &A::m_DebugRate),
        ForLevel("AI_CHANGE:", &A::m_DebugChange),
        ForLevel("AI_OTHER:", &A::m_DebugOther),
        ForDrawing("Draw Path:", &A::DrawPath),
        ForDrawing("Draw Target:", &A::DrawMoveTarget),
        ForDrawing("Draw Altar:", &A::DrawTargetAltar),
    };
}

} // namespace client
