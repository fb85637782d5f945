// What a guide has the panels show. Most of it is told to their scripts, which raise the finish event that
// they are given when the player has done what was asked.
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "bridge/guide/guide_step.h"
#include "bridge/guide/guide_targets.h"
#include "event/event.h"
#include "event/event_define.h"
#include "event/game_event_manager.h"
#include "event/show_actions.h"
#include "show/camera/camera_controller.h"
#include "ui/framework/ui_tools.h"

namespace client {

namespace {

using L = CLEventDefine;

// Where the finish event's name stands among the arguments.
enum class FinishName { NONE, SECOND, LAST };

// Puts isShow and the arguments in one list and queues it for the panels' scripts. PLACE decides
// where the name of the guide's finish event goes. With arguments a and b, NONE sends {isShow, a,
// b}, SECOND sends {isShow, finish, a, b} and LAST sends {isShow, a, b, finish}. The scripts read
// by position, so a change of place has to be made on both sides.
template <const std::string_view& EVENT, FinishName PLACE, typename... A>
void TellPanel(GuideAction& guide, bool isShow, A... arguments) {
    ValueList values{isShow, Value(std::move(arguments))...};
    // The name is asked of the guide when the step runs, not when the script scheduled it. isShow
    // is in the list in any case, so begin() + 1 is a valid place even without further arguments.
    if (PLACE != FinishName::NONE)
        values.insert(PLACE == FinishName::LAST ? values.end() : values.begin() + 1, guide.FinishEventName());
    Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(EVENT, Args(values));
}

// A stick that is hidden while it is pushed would stay so.
void EnableFullScreenMaskUI(GuideAction& guide, bool isEnabled) {
    TellPanel<L::UI_GuideEvent_ShowFullScreenMaskUI, FinishName::NONE>(guide, isEnabled);
    // The stick is reset as the mask comes up and not as it goes, the reverse of ShowMoveGuideUI.
    if (isEnabled)
        CCEventDefine::UI_ResetJoyStick.Enqueue();
}

void ShowMoveGuideUI(GuideAction& guide, bool isShow, std::string strDefinePath,
                     std::string strSubTransPath) {
    TellPanel<L::UI_GuideEvent_ShowMoveGuide, FinishName::NONE>(guide, isShow, strDefinePath,
                                                                strSubTransPath);
    // Here the reset belongs to the end of the lesson; while the guide is shown the player needs
    // the stick.
    if (!isShow)
        CCEventDefine::UI_ResetJoyStick.Enqueue();
}

// strDicId is a number, whatever its prefix suggests. The panel also gets the node over which the
// bubble stands: the player's own or that of the closest enemy tribe.
void ShowBubbleTextGuideUI(GuideAction& guide, bool isShow, int32_t strDicId, bool isMainPlayer) {
    // Without a player nothing is sent, not even the order to hide.
    const Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    if (!player)
        return;
    const Obj_Tribe* speaker = isMainPlayer ? player : GetClosetEnemyTribe();
    TellPanel<L::UI_GuideEvent_ShowBubbleTextGuide, FinishName::NONE>(guide, isShow, strDicId,
                                                                      CameraController::ShownNode(speaker));
}

// The lesson is to take the weapon in the fourth place of the wheel.
void OnChangeWeaponGuideCallBack(Args paramArr) {
    // Place 4 raises the guide's finish event, while another, say 2, raises its failed event. The
    // handler carries no state, so it looks up the running guide at each change of weapon and does
    // nothing between guides.
    constexpr int32_t WANTED = 4;
    if (const GuideAction* guide = Singleton<GuideManager>::GetInstance()->CurGuideAction())
        GameEventDispatch::DispatchEventToCGuide(
            paramArr.Get<int32_t>(0) == WANTED ? guide->FinishEventName() : guide->FailedEventName(),
            Value());
}

// The panel is given the finish event, and the change of weapon is listened to here as well.
// Showing registers the handler and hiding removes it, so a script that shows this guide has to
// hide it too; otherwise later changes of weapon would finish or fail whatever guide runs then.
void ShowWeaponChangeDragGuideUI(GuideAction& guide, bool isShow, std::string strDefinePath,
                                 std::string strSubTransPath, std::string strWeaponChangeDefinePath,
                                 std::string strWeaponChangeSubTransPath) {
    TellPanel<L::UI_GuideEvent_ShowWeaponChangeDragGuide, FinishName::SECOND>(
        guide, isShow, strDefinePath, strSubTransPath, strWeaponChangeDefinePath,
        strWeaponChangeSubTransPath);
    GameEventManager* events = Singleton<GameEventManager>::GetInstance();
    const auto handler = EventHandler::Of<&OnChangeWeaponGuideCallBack>();
    if (isShow)
        events->RegisterEventHandler(CCEventDefine::GU_ChangeWeaponEvent, handler);
    else
        events->RemoveEventHandler(CCEventDefine::GU_ChangeWeaponEvent, handler);
}

// Goes straight to the UIRootControl script instead of through TellPanel's queue, and takes no
// arguments beyond the delay.
void EnableBattleMaskStartUI(GuideAction&) {
    GameEventDispatch::DispatchEventToLWithLuaTabName("UIRootControl", L::UI_Scene_ShowBattleMaskStartUI);
}

void EnableShowUI(GuideAction&, bool isShow, std::string strDefinePath, std::string strSubTransPath) {
    QueueShow(Show::UiSubPathShow{isShow, strDefinePath, strSubTransPath});
}

// Both nodes are looked up when the step runs, so a panel may still be opened during the delay. If
// either is not found, nothing moves. No event tells the guide that the move is over.
void ShowUIObjTweenMove(GuideAction&, std::string strSelfDefinePath, std::string strSelfSubTransPath,
                        std::string strOriginDefinePath, std::string strOriginSubTransPath,
                        float fDuringTime) {
    Node* self = UITools::FindSubPathObj(strSelfDefinePath, strSelfSubTransPath);
    Node* origin = UITools::FindSubPathObj(strOriginDefinePath, strOriginSubTransPath);
    if (self && origin)
        UITools::MakeUITransformDoTweenMove(self, origin, self->LocalPosition(), fDuringTime);
}

} // namespace

// For steps that do nothing but tell a panel. What follows the event is the place of the finish
// name and then the types of the script's arguments, which have to be spelled out since no call is
// there to deduce them from. ShowCommonTextGuideUI with SECOND and int32_t becomes
// ScriptShowCommonTextGuideUI(delay, isShow, number) and sends {isShow, finish, number}.
#define TELL_STEP(Step, Event, ...)                                                                          \
    GUIDE_STEP_AS("Script" #Step, &TellPanel<L::UI_GuideEvent_##Event, FinishName::__VA_ARGS__>)

std::span<const ScriptMember> GuidePanelSteps() {
    // Static, because the returned span only points into it.
    static constexpr ScriptMember steps[] = {
        GUIDE_STEP(EnableBattleMaskStartUI),
        GUIDE_STEP(EnableFullScreenMaskUI),
        GUIDE_STEP(EnableShowUI),
        GUIDE_STEP(ShowUIObjTweenMove),
        GUIDE_STEP(ShowBubbleTextGuideUI),
        GUIDE_STEP(ShowMoveGuideUI),
        GUIDE_STEP(ShowWeaponChangeDragGuideUI),
        TELL_STEP(ShowCommonFingerGuideUI, ShowCommonFingerGuide, SECOND, std::string, std::string),
        TELL_STEP(ShowCommonTextGuideUI, ShowCommonTextGuide, SECOND, int32_t),
        TELL_STEP(ShowStepTextGuideUI, ShowStepTextGuide, NONE, int32_t, int32_t),
        TELL_STEP(ShowBaseOperateGuideUI, ShowBaseOperateGuide, SECOND),
        TELL_STEP(ShowSkillBtnGuideUI, ShowSkillGuide, LAST, std::string, std::string, bool, bool),
        TELL_STEP(ShowSelectOperateModeGuideUI, ShowSelectOperateModeGuide, SECOND),
        TELL_STEP(ShowMeatResDescGuideUI, ShowMeatResDescGuide, SECOND),
        TELL_STEP(ShowHeartResDescGuideUI, ShowHeartResDescGuide, SECOND),
        TELL_STEP(ShowAttackAnimGuideUI, ShowAttackAnimGuide, SECOND),
        TELL_STEP(ShowDodgeAnimGuideUI, ShowDodgeAnimGuide, SECOND),
        TELL_STEP(ShowWeaponDescGuideUI, ShowWeaponDescGuide, SECOND, int32_t),
        TELL_STEP(ShowWeaponChangeAnimGuideUI, ShowWeaponChangeAnimGuide, SECOND),
        TELL_STEP(ShowBlackBox, ShowBlackBox, NONE),
        TELL_STEP(ShowTribeResDescGuideUI, ShowTribeResDescGuide, SECOND),
        TELL_STEP(ShowScissorsDescGuideUI, ShowScissorsDescGuide, SECOND),
        TELL_STEP(ShowDodgeDescGuideUI, ShowDodgeDescGuide, SECOND),
    };
    return steps;
}

} // namespace client
