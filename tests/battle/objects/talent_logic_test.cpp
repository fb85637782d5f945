/*
 * Checks which weapon a tribe's talent cards put into its hand, when a change takes effect and
 * which card it would drop. The fixture numbers cards, levels, items and skills alike, so the
 * skill of the main weapon index tells both card and level: 103 is card 3 at its first level, 115
 * card 5 at its second. The tribe begins with cards 5 and 1 and has the skill of card 5 in use.
 * The tests then act through TalentLogic and mostly read that skill.
 */
#include "battle/objects/tribe/talent_logic.h"

#include "battle/skills/skill/skill_logic_tribe.h"
#include "support/tribe_fixture.h"

#include <set>

namespace client {
namespace {

// Card N lies in slot N; its skill is 100 + N, and 110 + N a level higher.
class TalentLogicTest : public TribeFixture {
protected:
    void SetUp() override {
        TribeFixture::SetUp();
        std::vector<TableCells> cards, levels, items, skills;
        for (int32_t card = 1; card <= 5; ++card) {
            const std::string id = std::to_string(card), better = std::to_string(card + 10);
            cards.push_back({{"Id", id},
                             {"TalentSlot", id},
                             {"LvAttr_1", id},
                             {"LvAttr_2", better},
                             {"RareLv", card == 2 || card == 3 ? "4" : "1"}});
            // Only cards 2 and 3 have the higher RareLv of 4, on which the choice of the dropped
            // card depends.
            levels.push_back({{"Id", id}, {"SkillId", std::to_string(100 + card)}});
            levels.push_back({{"Id", better}, {"SkillId", std::to_string(110 + card)}});
            items.push_back(
                {{"Id", std::to_string(200 + card)}, {"TalentCardId", id}, {"TalentCardLv", "1"}});
            skills.push_back({{"Id", std::to_string(100 + card)}});
            skills.push_back({{"Id", std::to_string(110 + card)}});
        }
        SetTableRows("TalentCard", cards);
        SetTableRows("TalentCardLevel", levels);
        SetTableRows("ObjTalentCardItemBaseAttr", items);
        SetTableRows("SkillTribeBase", skills);
        // The tribe comes after the tables, as its cards and skills are looked up in them.
        m_Tribe = &MakeTribe();
        m_Talents = m_Tribe->ObjTalentLogic();
        OrderedMap<int32_t, int32_t> loadout;
        loadout.Add(5, 0);
        loadout.Add(1, 0);
        m_Talents->InitUserTalentData(loadout);
    }
    int32_t WeaponSkill() const {
        return m_Tribe->ObjSkillLogic()->GetSkillIdByIndex(SkillIndex::SI_MAIN_WEAPON);
    }

    Obj_Tribe* m_Tribe = nullptr;
    TalentLogic* m_Talents = nullptr;
};

TEST_F(TalentLogicTest, TheFirstSubWeaponThatIsFoundIsTakenIntoTheHand) {
    EXPECT_EQ(WeaponSkill(), 105);
    // Card 1 lies in this slot from the start, but the slot must be unlocked before it can be
    // used.
    m_Talents->EquipTalentCardData(TalentSlot::TS_SUBWEAPON_BLUE);
    EXPECT_EQ(WeaponSkill(), 105); // still locked
    m_Talents->EquipTalentCardDataByWeapon(203);
    EXPECT_EQ(WeaponSkill(), 103);
    // Finding a second sub weapon leaves the first in the hand.
    m_Talents->EquipTalentCardDataByWeapon(204);
    EXPECT_EQ(WeaponSkill(), 103);
    EXPECT_TRUE(m_Talents->GetTalentUnLockStatus(TalentSlot::TS_SUBWEAPON_YELLOW));
}

TEST_F(TalentLogicTest, WhoComesBackHasWhatHisWeaponGives) {
    SetTableRows(
        "Impact",
        {{{"ImpactID", "7"}, {"ContinueTime", "-1"}, {"FadeOutRule", "-1"}, {"SuccessPercent", "1000"}}});
    // Replaces the level rows, so that card 5 now also gives impact 7. A tribe of its own is made
    // for this, as the one from SetUp had its cards before the change.
    SetTableRows("TalentCardLevel", {{{"Id", "5"}, {"SkillId", "105"}, {"ImpactId", "7"}}});
    Obj_Tribe& tribe = MakeTribe(3, 3);
    OrderedMap<int32_t, int32_t> loadout;
    loadout.Add(5, 0);
    tribe.ObjTalentLogic()->InitUserTalentData(loadout);
    ASSERT_TRUE(tribe.HasImpact(7, false));
    // He has to be without hit points before he is revived.
    tribe.ObjAttrLogic()->UpdateHp(0);
    Obj_Init_Data data;
    // With the same ids the revival applies to the tribe already there, which is why the reference
    // can be asked again afterwards.
    data.ObjID = tribe.ObjID();
    data.Guid = tribe.Guid();
    data.BaseAttrID = 1;
    data.ObjType = ObjType::OBJ_OTHER_PLAYER;
    ObjManager::Instance().RevivePlayer(data);
    EXPECT_TRUE(tribe.HasImpact(7, false));
}

TEST_F(TalentLogicTest, AnotherWeaponTakesItsTime) {
    GlobalSettings settings = GlobalConfig::Values();
    // That is 150 milliseconds. Ticks of 66 make 66, 132 and 198, so the third brings the change.
    settings.CampsiteChangeSkillTime = 0.15f;
    GlobalConfig::Use(settings);
    m_Talents->UnlockSubWeaponTalent(TalentSlot::TS_SUBWEAPON_BLUE);
    EXPECT_EQ(WeaponSkill(), 101);
    m_Talents->DelayEquipTalentCardData(TalentSlot::TS_MAINWEAPON);
    m_Talents->Tick(66);
    // Asking again for the same slot must not start the time anew, or only 132 would have passed
    // at the third tick.
    m_Talents->DelayEquipTalentCardData(TalentSlot::TS_MAINWEAPON); // goes on
    m_Talents->Tick(66);
    EXPECT_EQ(WeaponSkill(), 101);
    m_Talents->Tick(66);
    EXPECT_EQ(WeaponSkill(), 105);
    m_Talents->DelayEquipTalentCardData(TalentSlot::TS_SUBWEAPON_BLUE);
    // The main weapon is in the hand already, so asking for it calls off the pending change, and
    // even a long tick alters nothing.
    m_Talents->DelayEquipTalentCardData(TalentSlot::TS_MAINWEAPON); // thinks better of it
    m_Talents->Tick(1000);
    EXPECT_EQ(WeaponSkill(), 105);
}

TEST_F(TalentLogicTest, TheMainWeaponImproves) {
    // Card 5 goes to its second level, whose skill is 115 instead of 105.
    m_Talents->TryMakeMainWeaponTalentLevelUp(1);
    EXPECT_EQ(WeaponSkill(), 115);
    m_Talents->TryMakeMainWeaponTalentLevelUp(0);
    EXPECT_EQ(m_Talents->GetTalentCardLv(5), 1);
}

TEST_F(TalentLogicTest, DropsOneOfTheRarest) {
    // The result is the id of the item that belongs to the card, 201 for card 1. Card 5 is not
    // chosen, although it is as common.
    EXPECT_EQ(m_Talents->UnEquipRandomTalentCardData(), 201);
    m_Talents->EquipTalentCardDataByWeapon(202);
    EXPECT_EQ(m_Talents->UnEquipRandomTalentCardData(), 202);
    m_Talents->EquipTalentCardDataByWeapon(203);
    std::set<int32_t> dropped;
    // Card 202 was already returned above and still turns up here, so the call names a card
    // without removing it. Of 50 even picks between two cards, it is very unlikely that one is
    // missing.
    for (int i = 0; i < 50; ++i)
        dropped.insert(m_Talents->UnEquipRandomTalentCardData());
    EXPECT_EQ(dropped, (std::set{202, 203}));
}

} // namespace
} // namespace client
