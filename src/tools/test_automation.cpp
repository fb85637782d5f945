/*
 * Answers questions about the game's state that come as lines of text on standard input. Awake
 * fills m_Queries with a function for each name, and Find has nothing to return before that. Each
 * Update adds what ReadInput got to m_Unread, cuts off the finished lines and hands them to
 * AnswerLine, which looks the name up and prints the result. The functions above compute the
 * answers when asked, so nothing is cached between questions.
 */
#include "tools/test_automation.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_helper.h"
#include "config/running_scene.h"
#include "core/math/general_random.h"
#include "core/text.h"
#include "engine/scene/node.h"
#include "lobby/user_account_data.h"
#include "net/room/room_network_system.h"
#include "ui/framework/ui_manager.h"

#include <cstdio>
#include <poll.h>
#include <unistd.h>

namespace client {

CLIENT_COMPONENT_FIELDS(TestAutomation)

namespace {

const char* YesNo(bool isTrue) {
    return isTrue ? "true" : "false";
}

bool IsInBattle() {
    return RunningScene::Current().IsOnBattleScene();
}
bool IsRoomConnected() {
    return RoomNetworkSystem::Instance().IsConnected();
}
bool IsMatched() {
    return RunningScene::Current().IsOnLobbyScene() && IsRoomConnected();
}
bool CanRevive() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return IsInBattle() && player && player->IsDie();
}

std::string GetShowModeTypeInLobby() {
    const UIManager* panels = UIManager::Instance();
    // The lower index wins when both modes are active; without a UIManager the loop doesn't run
    // and the answer is -1.
    for (int32_t i = 0; i < 2 && panels; ++i) {
        const Node* mode =
            panels->GetNode()->Find(Text::Format("BaseUIRoot/MainUIPanel(Clone)/Center/Mode{0}", i));
        if (mode && mode->IsActive())
            return std::to_string(i);
    }
    return "-1";
}

// Positions come in thousandths of a unit, so an x of 2500 becomes 2.5.
Vector3 InUnits(MyInt3 place) {
    return Vector3{static_cast<float>(place.x), static_cast<float>(place.y), static_cast<float>(place.z)} /
           1000;
}

// Towards a foe, the middle, something summoned, or anywhere.
Vector3 GetRandomMoveDir() {
    const MyFactor RADIUS(10);
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (!player || player->IsDie())
        return {};
    const Vector3 own = InUnits(player->Position());
    Vector3 target;
    // A 1 matches no case, so target stays at the origin and the way leads to the middle; a 0 or 2
    // that finds nobody within RADIUS ends the same way.
    switch (GeneralRandom::Range(0, 4)) {
    case 0:
        if (const Obj_Tribe* foe = ObjHelper::GetClosetDisatanceEnemyTribe(player, RADIUS, false))
            target = InUnits(foe->Position());
        break;
    case 2:
        if (const Obj_Summoned* summoned = ObjHelper::FindSceneSummoned(player->Position(), RADIUS))
            target = InUnits(summoned->Position());
        break;
    case 3: {
        const float angle = GeneralRandom::Range(0.0f, 360.0f);
        // The forward axis turned about the vertical by the angle; own is added here only because
        // the return takes it off again.
        target = own + Quaternion::FromEuler({0, angle, 0}) * AXIS_Z;
        break;
    }
    default:
        break;
    }
    return target - own;
}

std::string GetTargetObjMoveDir() {
    if (!IsInBattle())
        return "0,0";
    const Vector3 way = GetRandomMoveDir();
    // The height is dropped: the answer holds the x and z of the way, in that order.
    const Vector2 direction = Normalized(Vector2{way.x, way.z});
    return Text::Format("{0},{1}", direction.x, direction.y);
}

TestAutomation::Query Check(bool (*check)()) {
    return [check](const std::string&) { return YesNo(check()); };
}
TestAutomation::Query Tell(std::string (*tell)()) {
    return [tell](const std::string&) { return tell(); };
}

} // namespace

void TestAutomation::Awake() {
    m_Queries = {
        {"checkIsLaunch", Check([] { return UserAccountData::IsLaunch; })},
        {"checkIsLogin", Check(&UserAccountData::IsLogin)},
        {"checkIsNeedRegister", Check(&UserAccountData::IsNeedRegister)},
        // Both tell of the battle's connection, and whether it stands: drivers rely on it.
        {"checkIsLobbyDisconnected", Check(&IsRoomConnected)},
        {"checkIsRoomDisconnected", Check(&IsRoomConnected)},
        {"checkIsMatchedOK", Check(&IsMatched)},
        {"checkIsCanOperate", Check([] { return IsInBattle() && CombatUtil::IsCanOperate(); })},
        {"checkIsCanClickRevive", Check(&CanRevive)},
        {"checkIsCombatFinished", Check([] { return IsInBattle() && CombatUtil::IsStatusEnd(); })},
        {"getShowModeTypeInLobby", Tell(&GetShowModeTypeInLobby)},
        {"getTargetObjMoveDir", Tell(&GetTargetObjMoveDir)},
        {"getCanUseSkillIndex", Tell([] { return std::string("-1"); })},
    };
}

const TestAutomation::Query* TestAutomation::Find(const std::string& name) const {
    const auto found = m_Queries.find(name);
    return found == m_Queries.end() ? nullptr : &found->second;
}

void TestAutomation::AnswerLine(const std::string& line) {
    // Without a blank, find gives npos and min cuts it to the length. For "checkIsLogin" blank is
    // 12, the name is the whole line, and the argument starts at min(13, 12), which gives an empty
    // string where substr(13) would throw.
    const size_t blank = std::min(line.find(' '), line.size());
    const std::string name = line.substr(0, blank);
    if (const Query* query = Find(name)) {
        std::printf("%s: %s\n", name.c_str(),
                    (*query)(line.substr(std::min(blank + 1, line.size()))).c_str());
        // Output into a pipe is buffered, so without the flush the driver could wait long for its
        // answer.
        std::fflush(stdout);
    }
}

// Nothing is read from a terminal: there the client may run in the background.
std::string TestAutomation::ReadInput() {
    pollfd input{STDIN_FILENO, POLLIN, 0};
    char text[512];
    // The zero timeout makes poll return at once; read is reached only when input is ready, so it
    // doesn't hold up the frame.
    if (isatty(STDIN_FILENO) || poll(&input, 1, 0) <= 0 || !(input.revents & POLLIN))
        return "";
    const ssize_t count = read(STDIN_FILENO, text, sizeof(text));
    return count > 0 ? std::string(text, static_cast<size_t>(count)) : "";
}

void TestAutomation::Update() {
    m_Unread += ReadInput();
    for (size_t end; (end = m_Unread.find('\n')) != std::string::npos;) {
        const std::string line = m_Unread.substr(0, end);
        // The line is taken out with its line break, and a rest without one waits: "checkIs" in
        // one frame and "Login\n" in the next are answered as one question.
        m_Unread.erase(0, end + 1);
        AnswerLine(line);
    }
}

} // namespace client
