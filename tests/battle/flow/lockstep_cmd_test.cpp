/*
 * Gives lockstep commands to a tribe in a running battle and checks what they change: movement,
 * skills, camping, talents, voice and revival. Most tests process a command directly and then let
 * turns run, since many effects show only afterwards; one goes through the sender instead, to see
 * where input ends up. What would go out to the server or the voice service is written down with
 * Tell and read with Told, which also empties the record.
 */
#include "battle/battle_hash.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

using enum LockstepCmdType;

// What each command does to a tribe of a battle that runs.
class LockstepCmdTest : public TribeBattleFixture {
protected:
    static constexpr int32_t WEAPON = 1, DODGE = 2, SOCIAL = 3, TAUNT = 4;
    static constexpr int32_t ALONG_X = 3142; // for moves

    // Tribe(1) can be reached only once Begin has built the battle, so the tables and the player's
    // choice come before it and the skills of the tribe after it.
    LockstepCmdTest() {
        LockstepManager::Instance().Init();
        SetTableRows("CampsiteConfig", {{{"Id", "1"},
                                         {"BuildingTime", "300"},
                                         {"DestroyTime", "300"},
                                         {"ImpactId", "-1"},
                                         {"StunImpactId", "-1"}}});
        std::vector<TableCells> skills;
        // Only the weapon has a second stage; -1 stands for none. Stage 1 has a filling time of
        // 100, which gives an aim some progress to show.
        for (int32_t id : {WEAPON, DODGE, SOCIAL, TAUNT})
            skills.push_back({{"Id", std::to_string(id)},
                              {"SkillExStage_1", "1"},
                              {"SkillExStage_2", id == WEAPON ? "2" : "-1"},
                              {"SkillExStage_3", "-1"},
                              {"SkillExStage_4", "-1"}});
        SetTableRows("SkillTribeBase", skills);
        SetTableRows("SkillTribeStage", {{{"Id", "1"}, {"SkillContinueTime", "500"}, {"FillingTime", "100"}},
                                         {{"Id", "2"}, {"SkillContinueTime", "500"}, {"FillingTime", "0"}}});
        m_Player.CampsiteConfigId = 1;
        TribeChooseData own = m_Player;
        own.ObjId = 1;
        own.Guid = 1001;
        own.TeamType = TeamType::ONE;
        own.ForceType = ForceType::OWN;
        CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList().push_back(own);
        Begin(BattleType::CASUAL, {0, 1}, {{"BattleMode", "2"}});
        Tribe(1).UpdateSkillDataBySkillId(SkillIndex::SI_MAIN_WEAPON, WEAPON, -1);
        Tribe(1).UpdateSkillDataBySkillId(SkillIndex::SI_TAUNT, TAUNT, -1);
    }

    // The manager is a singleton that outlives the test, so the Init of the constructor needs its
    // counterpart here.
    ~LockstepCmdTest() override { LockstepManager::Instance().Release(); }

    // Tells the first and the fifth parameter only. The sender has to pass at least five, or
    // params[4] would read beyond the span.
    void SendSingleLockStepAction(uint32_t, int32_t type, int32_t objId,
                                  std::span<const int32_t> params) override {
        Tell("send", type, objId, params[0], params[4]);
    }
    void SetVoiceMemberGuid(int32_t memberId, uint64_t guid) override { Tell("voice", memberId, guid); }

    // Goes past the sender and the buffer of turns, so the order acts at once. Parameters that
    // aren't given are zero.
    static void Give(LockstepCmdType type, std::array<int32_t, 5> params = {}, int32_t objId = 1) {
        LockstepCmd{type, 0, objId, params}.Process();
    }
    static int32_t ActiveSkill() {
        const SkillAction* skill = Tribe(1).ObjSkillLogic()->GetActivateSkillAction();
        return skill ? skill->SkillId() : -1;
    }
};

TEST_F(LockstepCmdTest, ItMovesAndStops) {
    const MyInt3 start = Tribe(1).Position();
    Give(MOVE_START, {ALONG_X});
    RunSeconds(1);
    const MyInt3 there = Tribe(1).Position();
    EXPECT_GT(there.x, start.x + 100);
    EXPECT_NEAR(there.z, start.z, 50);
    // No turn runs between reading the position and this order, so x must stay exactly the same: a
    // stop that took effect a turn late would show.
    Give(MOVE_STOP);
    RunSeconds(1);
    EXPECT_EQ(Tribe(1).Position().x, there.x);
}

TEST_F(LockstepCmdTest, ItAimsAndUsesSkills) {
    const SkillLogic_Tribe& skills = *Tribe(1).ObjSkillLogic();
    Give(SKILL_AIM_START, {0, 15708}); // along z
    RunSeconds(1);
    ASSERT_TRUE(skills.GetPrepareSkillAction());
    EXPECT_GT(skills.GetSkillTotalFillingProgressByIndex(SkillIndex::SI_MAIN_WEAPON), 0);
    Give(SKILL_AIM_CANCEL, {0, 15708});
    EXPECT_EQ(skills.GetSkillTotalFillingProgressByIndex(SkillIndex::SI_MAIN_WEAPON), 0);
    Give(SKILL_AIM_START, {0, 15708});
    Give(SKILL_ACTIVATE, {0, 15708});
    EXPECT_EQ(ActiveSkill(), WEAPON);
    // The throw must be over by the end of this second, or the first refusal below would find
    // WEAPON still active instead of -1.
    RunSeconds(1);
    SetTableRows("CommunicationCard", {{{"Id", "9"}, {"SkillID", std::to_string(SOCIAL)}}});
    // A card allows its own skill only. Refused are the weapon with the card of another skill, the
    // weapon without a card, and the right skill with card -1.
    for (const auto& [skill, card] : {std::pair(WEAPON, 9), {WEAPON, 0}, {SOCIAL, -1}}) {
        Give(USE_SOCIAL_SKILL, {skill, card});
        EXPECT_EQ(ActiveSkill(), -1) << skill << " " << card;
    }
    Give(USE_SOCIAL_SKILL, {SOCIAL, 9});
    EXPECT_EQ(ActiveSkill(), SOCIAL);
    RunSeconds(1);
    Give(USE_TAUNT_SKILL);
    EXPECT_EQ(ActiveSkill(), TAUNT);
}

// A move that can't begin yet is kept for the throw's end, unless the thumb lets go.
TEST_F(LockstepCmdTest, WhoLetsGoDuringAThrowStaysWhereItEnds) {
    for (const bool isPushedAgain : {false, true}) {
        Give(SKILL_AIM_START, {0, 15708});
        Give(SKILL_ACTIVATE, {0, 15708});
        ASSERT_EQ(ActiveSkill(), WEAPON);
        Give(MOVE_START, {ALONG_X});
        Give(MOVE_STOP);
        if (isPushedAgain)
            Give(MOVE_START, {ALONG_X});
        // Read after the orders but before the next turn, so that even a short step once the throw
        // has ended counts as a move.
        const MyInt3 place = Tribe(1).Position();
        RunSeconds(2);
        EXPECT_EQ(Tribe(1).Position() != place, isPushedAgain);
        EXPECT_EQ(Tribe(1).IsMoving(), isPushedAgain);
        Give(MOVE_STOP);
    }
}

TEST_F(LockstepCmdTest, AnAimGivenUpWhileStunnedDoesntBeginLater) {
    // The pass with the cancel comes first, because the other one leaves the tribe aiming.
    for (const bool isGivenUp : {true, false}) {
        Tribe(1).DisableUseSkill();
        Give(SKILL_AIM_START, {0, 15708});
        if (isGivenUp)
            Give(SKILL_AIM_CANCEL, {0, 15708});
        Tribe(1).EnableUseSkill();
        RunSeconds(1);
        EXPECT_EQ(Tribe(1).ObjSkillLogic()->IsAlreadyPrepareSkill(), !isGivenUp);
    }
}

TEST_F(LockstepCmdTest, ItCampsAndBuysThere) {
    Give(CAMPSITE_BEGIN);
    EXPECT_TRUE(Tribe(1).IsOnCampsite());
    RunSeconds(1);
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "5"}, {"ResType", "6"}, {"ResValue", "1"}}});
    // Upper is the health up to which a row counts. At 200, row 6 with its 100 doesn't fit and row
    // 7 with 900 does. Row 8 has type 3 while the orders ask for 1, and there is no row 9.
    SetTableRows("CampsiteResConsume",
                 {{{"Id", "6"}, {"Type", "1"}, {"Upper", "100"}, {"ResId", "5"}, {"AddCount", "90"}},
                  {{"Id", "7"},
                   {"Type", "1"},
                   {"Upper", "900"},
                   {"ResId", "5"},
                   {"ConsumeCount", "2"},
                   {"AddCount", "50"}},
                  {{"Id", "8"}, {"Type", "3"}, {"Upper", "900"}, {"ResId", "5"}, {"AddCount", "70"}}});
    Tribe(1).ObjAttrLogic()->UpdateHp(200);
    const auto hp = [] { return Tribe(1).GetAttrValue(AttrType::HP).Value(); };
    for (const int32_t another : {6, 8, 9}) { // the price of somebody weaker, of something else, of nothing
        Give(CAMPSITE_RESCONSUME, {1, another});
        EXPECT_EQ(hp(), 200) << another;
    }
    Give(CAMPSITE_RESCONSUME, {1, 7});
    EXPECT_EQ(hp(), 200) << "it is sold for nothing";
    // Of these four, one purchase takes 2: health goes from 200 to 250 and 2 are left. They would
    // pay once more, so the last order, after the camp has ended, can't fail for want of them.
    Tribe(1).ChangeSceneItemResNum(5, 4, ChangeSceneItemSource::Eat);
    Give(CAMPSITE_RESCONSUME, {1, 7});
    EXPECT_EQ(hp(), 250);
    EXPECT_EQ(Tribe(1).GetSceneItemResNumById(5), 2);
    Give(CAMPSITE_END);
    RunSeconds(1);
    EXPECT_FALSE(Tribe(1).IsOnCampsite());
    Give(CAMPSITE_RESCONSUME, {1, 7});
    EXPECT_EQ(hp(), 250);
}

TEST_F(LockstepCmdTest, ItSetsWhatTheTribeKeeps) {
    Give(TALENT_CARD_SELECTED, {3});
    EXPECT_EQ(Tribe(1).ObjTalentLogic()->PrepareChangeTalentSlot(), TalentSlot::TS_SUBWEAPON_RED);
    Give(JOIN_VOICE_ROOM, {12});
    EXPECT_EQ(Told(), "voice 12 1001\n");
    for (int32_t param : {1, 2}) {
        Give(SET_VOICE_PUBLIC_CHANNEL, {param});
        EXPECT_EQ(Tribe(1).IsOpenPublicChannel(), param == 1);
    }
    // Here 2 counts as yes, whereas for the voice channel above it means no.
    for (int32_t param : {2, 0}) {
        Give(SET_AUTO_REVIVE, {param});
        EXPECT_EQ(Tribe(1).IsAutoRevive(), param != 0);
    }
}

TEST_F(LockstepCmdTest, TheDeadReviveWhereTheyFell) {
    // A place of its own, so that a revival at the starting point would show in x.
    Tribe(1).SetPosition({7000, 0, 3000});
    Tribe(1).KillSelf();
    RunSeconds(1);
    ASSERT_TRUE(Tribe(1).IsDie());
    Give(REVIVE);
    RunSeconds(1);
    EXPECT_FALSE(Tribe(1).IsDie());
    EXPECT_EQ(Tribe(1).Position().x, 7000);
}

// Over a slow line one taps again before the first tap shows.
TEST_F(LockstepCmdTest, WhatComesTooSoonBreaksNothingOff) {
    SetTableRows("CommunicationCard", {{{"Id", "9"}, {"SkillID", std::to_string(SOCIAL)}},
                                       {{"Id", "10"}, {"SkillID", std::to_string(DODGE)}}});
    Give(CAMPSITE_BEGIN);
    Give(USE_SOCIAL_SKILL, {SOCIAL, 9});
    // With a cooldown of 500 on the social slot the next order comes too soon. Card 10 does fit
    // DODGE, so the cooldown is what refuses it, and that has to be found out before the running
    // skill is broken off.
    Tribe(1).ObjSkillLogic()->GetSkillDataByIndex(SkillIndex::SI_SOCIAL)->SetCDTime(500);
    ASSERT_EQ(ActiveSkill(), SOCIAL);
    Give(USE_SOCIAL_SKILL, {DODGE, 10});
    EXPECT_EQ(ActiveSkill(), SOCIAL);
    Give(CAMPSITE_BEGIN);
    EXPECT_EQ(ActiveSkill(), SOCIAL);
}

// An order may arrive after the fall, as over any line. Then it costs nothing and does nothing.
TEST_F(LockstepCmdTest, TheFallenOnlySpeak) {
    SetTableRows("CommunicationCard", {{{"Id", "9"}, {"SkillID", std::to_string(SOCIAL)}}});
    Tribe(1).KillSelf();
    RunSeconds(1);
    ASSERT_TRUE(Tribe(1).IsDie());
    // One number over all that BattleHash reads, so a change anywhere in it shows without naming
    // the field.
    const auto state = [] { return BattleHash::Total(BattleHash().Read()); };
    const uint64_t fallen = state();
    // No turn runs within this loop, so only the order itself can alter the state.
    for (const EnumMember& type : EnumMembers<LockstepCmdType>()) {
        const auto order = static_cast<LockstepCmdType>(type.value);
        // These three are for the fallen too and may change the state, so they can't be held
        // against the hash.
        if (order == REVIVE || order == SET_AUTO_REVIVE || order == USE_SOCIAL_SKILL)
            continue;
        Give(order);
        EXPECT_EQ(state(), fallen) << type.name;
    }
    Give(USE_SOCIAL_SKILL, {SOCIAL, 9});
    EXPECT_EQ(ActiveSkill(), SOCIAL);
}

TEST_F(LockstepCmdTest, AgainstOthersNobodyRevivesHimself) {
    // Online, both ways back are closed: the flag isn't taken, and a direct REVIVE leaves him
    // dead.
    CombatManager::Instance().SetIsNeedOnLine(true);
    Give(SET_AUTO_REVIVE, {1});
    EXPECT_FALSE(Tribe(1).IsAutoRevive());
    Tribe(1).KillSelf();
    RunSeconds(1);
    ASSERT_TRUE(Tribe(1).IsDie());
    Give(REVIVE);
    RunSeconds(1);
    EXPECT_TRUE(Tribe(1).IsDie());
}

TEST_F(LockstepCmdTest, InputGoesIntoTheCurrentTurnOrToTheServer) {
    ASSERT_TRUE(ObjManager::Instance().MainPlayer());
    const std::array<int32_t, 6> params{1, 2, 3, 4, 5, 6}; // one too many
    LockstepSender::SendLockstepCmd(SET_AUTO_REVIVE, params);
    // Offline the command only waits in the buffer; it takes effect when RunTurn reaches its turn.
    EXPECT_FALSE(Tribe(1).IsAutoRevive());
    LockstepManager::Instance().RunTurn();
    EXPECT_TRUE(Tribe(1).IsAutoRevive());
    EXPECT_EQ(Told(), "");
    CombatManager::Instance().SetIsNeedOnLine(true);
    // Online the same call goes out instead: kind 16, object 1, then the first and the fifth
    // parameter.
    LockstepSender::SendLockstepCmd(SET_AUTO_REVIVE, params);
    EXPECT_EQ(Told(), "send 16 1 1 5\n");
}

// A player may have left, and nothing stops him from sending nonsense.
TEST_F(LockstepCmdTest, NothingBreaksOnStrangeCommands) {
    // Nobody has the id 99, which is how an order from a player who has left looks. The loop over
    // the extremes then uses one value for all five parameters, so each kind meets it wherever it
    // reads.
    for (const EnumMember& type : EnumMembers<LockstepCmdType>()) {
        Give(static_cast<LockstepCmdType>(type.value), {}, 99);
        for (int32_t param : {-1, 77, INT32_MIN, INT32_MAX})
            Give(static_cast<LockstepCmdType>(type.value), {param, param, param, param, param});
    }
    RunSeconds(2);
    // Strange orders may well log errors. Only a line that names SceneLogicManager fails the test.
    EXPECT_EQ(errors.Take().find("SceneLogicManager"), std::string::npos);
}

} // namespace
} // namespace client
