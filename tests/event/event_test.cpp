/*
 * Sends events and show actions and checks that the receivers get the values in their own types.
 * In the first half m_Listening ties the Listener's methods to events, which are dispatched either
 * with typed arguments or by name with loose values, as scripts do, and each method notes what it
 * heard as text. In the second half QueueShow packs a struct into a record, the center hands it to
 * a handler, and ReadShow unpacks it again. Both halves also check what happens to missing,
 * superfluous or unsuitable values.
 */
#include "event/event_define.h"
#include "event/listening.h"
#include "event/show_actions.h"
#include "event/show_handlers.h"
#include "support/error_lines.h"

#include "core/profiler_helper.h"

#include <gmock/gmock.h>

#include <sstream>

namespace client {
namespace {

struct Listener {
    void OnDie(int32_t objId, bool isForced) {
        heard.push_back(std::to_string(objId) + (isForced ? "!" : ""));
    }
    // A missing time is noted as -1, to tell it from a time of 0.
    void OnReset(int32_t objId, std::optional<int32_t> milliseconds) {
        heard.push_back(std::to_string(objId) + "/" + std::to_string(milliseconds.value_or(-1)));
    }
    void OnStand(uint64_t guid, uint32_t milliseconds) {
        heard.push_back(std::to_string(guid) + "/" + std::to_string(milliseconds));
    }
    // Takes the event as one record, while OnCutPlain takes its members one by one. Both write the
    // same line, so the test can compare the two ways.
    void OnCut(const Events::NpcDamage& damage) {
        OnCutPlain(damage.NpcObjId, damage.Damage, damage.AttackerObjId, damage.IsCrit);
    }
    void OnCutPlain(int32_t npcObjId, int32_t damage, int32_t attackerObjId, bool isCrit) {
        std::ostringstream line;
        line << attackerObjId << " hits " << npcObjId << " by " << damage << (isCrit ? "!" : "");
        heard.push_back(line.str());
    }
    std::vector<std::string> heard;
};

class EventTest : public testing::Test {
protected:
    void SetUp() override {
        m_Listening.To<&Listener::OnDie>(CCEventDefine::CombatTribeDie, &m_Listener);
        m_Listening.To<&Listener::OnReset>(CCEventDefine::CombatResetRefreshEventDataCD, &m_Listener);
        m_Listening.To<&Listener::OnStand>(CCEventDefine::CombatAddTotalStandTime, &m_Listener);
    }
    void TearDown() override { Singleton<GameEventManager>::GetInstance()->Release(); }
    // Empties the list while comparing, so the next call sees just what was heard since.
    void Expect(std::vector<std::string> heard) { EXPECT_EQ(std::exchange(m_Listener.heard, {}), heard); }

    Listener m_Listener;
    // Declared after the listener, so it is destroyed first.
    Listening m_Listening;
    ErrorLines m_Log;
};

TEST_F(EventTest, HandlersGetWhatTheEventNames) {
    CCEventDefine::CombatTribeDie.Dispatch(7, true);
    CCEventDefine::CombatResetRefreshEventDataCD.Dispatch(8, std::nullopt);
    CCEventDefine::CombatResetRefreshEventDataCD.Dispatch(8, 500);
    Expect({"7!", "8/-1", "8/500"});
    m_Listening.End();
    CCEventDefine::CombatTribeDie.Dispatch(7, true);
    Expect({});
}

TEST_F(EventTest, RecordsTravelMemberByMember) {
    m_Listening.To<&Listener::OnCut>(CCEventDefine::CombatCutHp, &m_Listener);
    m_Listening.To<&Listener::OnCutPlain>(CCEventDefine::CombatCutHp, &m_Listener);
    CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = 7, .Damage = 30, .AttackerObjId = 2, .IsCrit = true});
    Expect({"2 hits 7 by 30!", "2 hits 7 by 30!"});
    GameEventDispatch::DispatchEventToC("CombatCutHp", {7, 30});
    // Members that weren't sent keep their defaults: the attacker is -1 and the hit isn't
    // critical.
    Expect({"-1 hits 7 by 30", "-1 hits 7 by 30"});
}

// Scripts send numbers of other types, long ids as text, and mistakes.
TEST_F(EventTest, WhatScriptsSendIsConvertedOrRefused) {
    // The largest 64-bit number. As a double it would be rounded, hence the text.
    GameEventDispatch::DispatchEventToC("CombatAddTotalStandTime", {"18446744073709551615", 66.0});
    GameEventDispatch::DispatchEventToC("CombatResetRefreshEventDataCD", {2.5});
    // 2.5 loses its fraction, and the missing second argument is allowed because it is optional.
    Expect({"18446744073709551615/66", "2/-1"});

    const std::pair<std::vector<Value>, const char*> mistakes[] = {
        {{}, "argument 1 is missing; there are 0"},
        {{5}, "argument 2 is missing; there are 1"},
        {{"five", true}, "argument 1: "},
        {{5000000000.0, true}, "doesn't fit into int"},
    };
    for (const auto& [arguments, reason] : mistakes) {
        // Dispatched once for each check, as Take hands over the lines logged so far.
        GameEventDispatch::DispatchEventToC("CombatTribeDie", Args(arguments));
        EXPECT_THAT(m_Log.Take(), testing::HasSubstr(std::string("CombatTribeDie: ")));
        GameEventDispatch::DispatchEventToC("CombatTribeDie", Args(arguments));
        EXPECT_THAT(m_Log.Take(), testing::HasSubstr(reason));
    }
    Expect({});
}

// Whatever an object asks to be shown is read back as it was, real numbers to a thousandth.
TEST(ShowActions, AreReadAsTheyWereQueued) {
    auto* processer = Singleton<ShowActionProcesser>::GetInstance();
    // Static, because the handler below captures nothing.
    static std::vector<ShowActionData> s_Shown;
    static ValueList s_Values;
    for (ShowActionType type : {ShowActionType::OBJ_BIND_TRANS_TO_TARGET_OBJ, ShowActionType::CAMERA_DO_ZOOM})
        processer->RegisterAction(type, [](const ShowActionData& data) {
            s_Shown.push_back(data);
            // The record just refers to its values, so they are copied while the handler runs.
            // Each call overwrites the copy, which in the end holds those of the zoom.
            s_Values.assign(data.ObjectParamArr.begin(), data.ObjectParamArr.end());
        });
    AsyncShowCenter* center = Singleton<AsyncShowCenter>::GetInstance();
    center->Init();
    QueueShow(70, ObjType::OBJ_NPC, Show::BindTransToTargetObj{5, 4, 1, {1.5f, -0.0019f, 0}, {0, 90, 0}, 2});
    QueueShow(Show::CameraDoZoom{{1, 2, 3}, 0.5f, 4});
    // Without a fresh watch Update might find its time used up and show nothing.
    ProfilerHelper::StartWatch();
    center->Update();
    processer->Release();

    ASSERT_EQ(s_Shown.size(), 2u);
    EXPECT_EQ(s_Shown[0].ObjId, 70);
    const auto bind = ReadShow<Show::BindTransToTargetObj>(s_Shown[0]);
    EXPECT_EQ(bind.TargetObjId, 5);
    EXPECT_FLOAT_EQ(bind.Position.x, 1.5f);
    // -0.0019 is -1.9 thousandths, and the fraction is cut off rather than rounded, so -0.001 is
    // left.
    EXPECT_FLOAT_EQ(bind.Position.y, -0.001f);
    EXPECT_FLOAT_EQ(bind.Rotation.y, 90);
    EXPECT_EQ(bind.Scale, 2);
    // Points the record at the copy, as the values it came with need not exist any longer. The
    // binding above travels in plain numbers and needs no such step.
    s_Shown[1].ObjectParamArr = Args(s_Values.data(), 3);
    const auto zoom = ReadShow<Show::CameraDoZoom>(s_Shown[1]);
    EXPECT_EQ(zoom.OriginTargetOffset, (Vector3{1, 2, 3}));
    EXPECT_EQ(zoom.ZoomCtrlType, 4);
    // Not given when queueing, so it has its default.
    EXPECT_EQ(zoom.LookAtZ, -1);
}

TEST(ShowActions, TakeOnlyWhatTheyAskFor) {
    // The record refers to the caller's list, which must live until it has been read.
    const auto with = [](const ValueList& values) {
        ShowActionData data;
        data.ObjectParamArr = values;
        return data;
    };
    const ValueList mode{3, 2, 0.5}; // a whole number and a double in place of seconds
    const auto change = ReadShow<Show::CameraChangeMode>(with(mode));
    EXPECT_EQ(change.ModeChangeMoveTime, 2);
    EXPECT_EQ(change.FadeoutTime, 0.5f);
    EXPECT_EQ(change.AnimId, -1);
    const ValueList panel{"Panel", 5};
    // A value of the wrong type in place of the callback leaves it empty instead of failing.
    EXPECT_FALSE(ReadShow<Show::UiShow>(with(panel)).OnOpen) << "5 is no callback";
    EXPECT_FALSE(IsShowAction<Show::UiShow>(with({"Panel", 5, 6, 7})));

    const ValueList none, real{1.5f}, two{Vector3(), 1.0f};
    // Unlike the optional values above, these are required: a missing or unsuitable one throws.
    // The zoom takes three values and gets two.
    EXPECT_ANY_THROW(ReadShow<Show::OpenCameraShake>(with(none)));
    EXPECT_ANY_THROW(ReadShow<Show::OpenCameraShake>(with(real)));
    EXPECT_ANY_THROW(ReadShow<Show::CameraDoZoom>(with(two)));
}

} // namespace
} // namespace client
