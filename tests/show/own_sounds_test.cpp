/*
 * Checks which battle events make a sound for the player at this device, and which stay silent.
 * The fixture sets up tables in which each sound fails to load and logs its number, creates a main
 * player and starts the listener. The tests then dispatch events and compare the numbers in the
 * log, in order, with those expected. Events are answered as they are dispatched, whereas the
 * sounds of steps and of the mist come from Update, which looks at the player's state.
 */
#include "show/objects/own_sounds.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/rows/sound_id.h"
#include "config/rows/tip_id.h"
#include "sound/sound_manager.h"
#include "support/temp_roots.h"
#include "support/tribe_fixture.h"

namespace client {

namespace {

// Naming the method through a derived class gives access to it, and the pointer so obtained works
// on any Obj_Tribe. No Walker is ever made.
struct Walker : Obj_Tribe {
    static void IntoMist(Obj_Tribe& tribe) { (tribe.*(&Walker::OnExitSafeArea))(); }
};

// A main player and a foe. Each sound is linked to one that isn't there, and so names itself in the log.
class OwnSoundsTest : public TribeFixture {
protected:
    void SetUp() override {
        TribeFixture::SetUp();
        // Every id links to a base sound of the same number, and the table Sounds stays empty. The
        // failed lookup then logs the very id that was asked for.
        std::vector<TableCells> links;
        for (int32_t id :
             {SoundId::MY_BLOW,        SoundId::JOINED,         SoundId::FALLEN,        SoundId::MIST,
              SoundId::STEPS,          SoundId::SHIELD_HIT,     SoundId::BATTLE_BEGINS, SoundId::CAMP_MADE,
              SoundId::CAMP_BROKEN,    SoundId::COUNT,          SoundId::NEW_WAVE,      SoundId::TRIBE_BEATEN,
              SoundId::MIST_RISES,     SoundId::MIST_CLOSES_IN, SoundId::HURT,          SoundId::BAND_FALLS,
              SoundId::MATE_FALLS,     SoundId::INTO_MIST,      SoundId::WARM,          SoundId::ALTAR,
              SoundId::REBORN,         SoundId::SUN_BREAKS,     SoundId::LAST_MINUTE,   SoundId::WEARS_ON,
              SoundId::MAMMOTH_THREAT, SoundId::GATES_CREAK,    SoundId::ELK_COMES,     SoundId::GIANT_THREAT,
              SoundId::TOTEMS_WAIT,    SoundId::GATES_FALL,     SoundId::WORN_OUT})
            links.push_back({{"Id", std::to_string(id)}, {"SoundBaseId", std::to_string(id)}});
        // The tables have to be filled before the sound manager is initialised and before anything
        // plays.
        SetTableRows("SoundsLink", links);
        SetTableRows("Sounds", {});
        SoundManager::Instance().Init();
        LockstepManager::Instance().Init();
        LockstepManager::Instance().PreStartLockstep();
        Obj_Init_Data data;
        data.ObjID = IDGenerator::GenerateObjID();
        data.Guid = IDGenerator::GenerateGuid();
        data.BaseAttrID = 1;
        data.CampsiteConfigId = 1;
        data.ObjType = ObjType::OBJ_MAIN_PLAYER;
        data.ForceType = ForceType::OWN;
        data.FirstInit = true;
        ObjManager::Instance().CreateNewObj(data.ObjType, data);
        m_Player = ObjManager::Instance().MainPlayer();
        // The listener starts once the main player exists. What the setup itself has logged is
        // then thrown away, so that it isn't taken for a sound.
        m_Sounds.Start();
        m_Errors.Take();
    }
    // Ends what SetUp began before the base class clears up its own part, and empties the links
    // again rather than leaving them in the table.
    void TearDown() override {
        SoundManager::Instance().Release();
        LockstepManager::Instance().StopLockstep();
        SetTableRows("SoundsLink", {});
        TribeFixture::TearDown();
    }
    // Takes the log, which empties it, and keeps the words made of digits alone. A line with 402
    // among its words becomes "402 ", and the space after each number is why the expected texts
    // end in one. Any other number standing alone in the log would be counted as a sound.
    std::string Heard() {
        std::string text;
        std::istringstream lines(m_Errors.Take());
        for (std::string word; lines >> word;)
            text += word.find_first_not_of("0123456789") == word.npos ? word + " " : "";
        return text;
    }
    static void Damage(int32_t attacker, int32_t victim) {
        CCEventDefine::CombatDamage.Dispatch(
            {.AttackerObjId = attacker, .ObjId = victim, .Damage = 1, .Exp = MyFactor::zero});
    }

    TempRoots m_Roots;
    OwnSounds m_Sounds;
    Obj_MainPlayer* m_Player = nullptr;
};

TEST_F(OwnSoundsTest, AreOfWhatConcernsThePlayer) {
    ASSERT_NE(m_Player, nullptr);
    const int32_t foe = MakeTribe(2, 2).ObjID(), own = m_Player->ObjID();
    // Drops whatever making the foe has logged.
    Heard();
    // First the silent cases: nearly the same events as further down, but caused by or about
    // somebody else, without an attacker, or with a count that doesn't change.
    Damage(-1, own); // the mist, or hunger
    CCEventDefine::CombatAddAltarCount.Dispatch(m_Player->Guid() + 1);
    CCEventDefine::CombatOnRevive.Dispatch(
        {.HelperGuid = m_Player->Guid() + 1, .RevivedGuid = m_Player->Guid()});
    CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = 900, .Damage = 1, .AttackerObjId = foe});
    CCEventDefine::CombatOnPoisionDamage.Dispatch(m_Player->Guid() + 1, 3);
    CCEventDefine::UI_TribeMerCountChange.Dispatch({.ObjId = foe, .Difference = -1});
    CCEventDefine::UI_TribeMerCountChange.Dispatch({.ObjId = own, .Difference = 0});
    m_Sounds.Update();
    EXPECT_EQ(Heard(), "");
    // Now the player is the one concerned. Nine events and the ghost's progress give ten numbers
    // in the order of dispatch. The same event for a count can give two sounds: 405 for a gain,
    // 406 for a loss.
    Damage(own, foe);
    CCEventDefine::CombatCutHp.Dispatch({.NpcObjId = 900, .Damage = 1, .AttackerObjId = own});
    CCEventDefine::CombatOnPoisionDamage.Dispatch(m_Player->Guid(), 3);
    CCEventDefine::ImpactImmune.Dispatch(own);
    CCEventDefine::UI_TribeMerCountChange.Dispatch({.ObjId = own, .Difference = 2});
    CCEventDefine::UI_TribeMerCountChange.Dispatch({.ObjId = own, .Difference = -1});
    Damage(foe, own);
    CCEventDefine::CombatAddAltarCount.Dispatch(m_Player->Guid());
    CCEventDefine::CombatOnRevive.Dispatch(
        {.HelperGuid = m_Player->Guid(), .RevivedGuid = m_Player->Guid() + 1});
    // Two of the three values reach 1, yet 419 is heard once.
    for (const float percent : {0.9f, 1.0f, 1.1f}) // a ghost in the sun
        CCEventDefine::UI_UpdateGhostRevivePercent.Dispatch(percent);
    EXPECT_EQ(Heard(), "402 402 407 212 405 406 404 501 415 419 ");
    Walker::IntoMist(*m_Player);
    // The second update finds nothing new and must stay silent; otherwise the sound would start
    // again with every frame.
    m_Sounds.Update();
    m_Sounds.Update();
    EXPECT_EQ(Heard(), "409 "); // as he steps into the mist
    m_Player->SetIsMoving(true);
    // Steps too are begun once and not at each update, though the player goes on moving.
    m_Sounds.Update();
    m_Sounds.Update();
    EXPECT_EQ(Heard(), "408 "); // until he stands
}

TEST_F(OwnSoundsTest, TellTheBattlesCourse) {
    ASSERT_NE(m_Player, nullptr);
    Obj_Tribe& foe = MakeTribe(2, 2);
    Heard();
    // The same event stands for two sounds, told apart by what it carries: a number to count down,
    // or the call with a closing time.
    CCEventDefine::ShowCombatOpenTip.Dispatch({.Text = "1"});
    CCEventDefine::ShowCombatOpenTip.Dispatch({.Text = "!", .CloseTime = 1});
    CCEventDefine::UI_ActiveMainWeapon.Dispatch();
    // Goes through consecutive tip ids, so an id added between these two is dispatched here as
    // well and may lengthen the expected text.
    for (int32_t tip = TipId::MIST_RISES; tip <= TipId::WORN_OUT; ++tip)
        CCEventDefine::ShowBattleNoticeTip.Dispatch(tip, ValueList{});
    CCEventDefine::ShowBattleNoticeTip.Dispatch(TipId::NO_VOICE_CHAT, ValueList{});
    EXPECT_EQ(Heard(), "704 701 707 708 711 705 712 713 651 714 715 621 716 709 718 ");
    CCEventDefine::UI_BattleEvent_StartBuildingCampsite.Dispatch(1200);
    CCEventDefine::UI_BattleEvent_DestroyCapsite.Dispatch(700);
    EXPECT_EQ(Heard(), "417 418 ");
    CCEventDefine::CombatTribeDie.Dispatch(m_Player->ObjID(), false);
    EXPECT_EQ(Heard(), "403 ");
    // The foe has fallen to the player. Both dispatches name the same foe and killer, so the
    // second argument alone decides between silence and 706.
    foe.SetKillerObjId(m_Player->ObjID());
    CCEventDefine::CombatTribeDie.Dispatch(foe.ObjID(), true);
    EXPECT_EQ(Heard(), "");
    CCEventDefine::CombatTribeDie.Dispatch(foe.ObjID(), false);
    EXPECT_EQ(Heard(), "706 ");
    // A friend's fall has a sound of its own, 717, and needs no killer.
    const Obj_Tribe& mate = MakeTribe(2, 2, TeamType::INVALID, ForceType::FRIEND);
    CCEventDefine::CombatTribeDie.Dispatch(mate.ObjID(), false);
    EXPECT_EQ(Heard(), "717 ");
}

} // namespace
} // namespace client
