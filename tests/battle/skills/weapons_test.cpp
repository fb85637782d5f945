/*
 * Plays whole local battles with the game's own data and checks what the stone and the trap do to
 * a foe. The constructor brings the battle to the point where the player may act and the foe can
 * be hurt. A test then places the foe, uses a weapon slot and compares hit points, bands or units.
 * Every test also fails on errors logged during its battle.
 */
#include "battle/flow/combat_util.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obj_range.h"
#include "config/rows/card_id.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "support/error_lines.h"
#include "support/game_data.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace client {
namespace {

// The game's own weapons, in the player's hands. A foe stands where the test puts him.
class WeaponsTest : public testing::Test {
protected:
    WeaponsTest() {
        while (!CombatUtil::IsCanOperate())
            m_Battle.RunTurn();
        // Of the two tribes this keeps the one that is not the player; meeting the player leaves
        // m_Foe as it is.
        for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
            m_Foe = tribe != &m_Player ? tribe : m_Foe;
        // Without this he would walk away from where the tests put him.
        m_Foe->EnableAILogic(false);
        Place(m_Player, 0);
        Place(*m_Foe, 30);        // out of reach
        while (m_Foe->IsImmune()) // as all are at first
            m_Battle.RunTurn();
    }
    ~WeaponsTest() override { EXPECT_EQ(m_Errors.Take(), ""); }

    // World units ahead of the player, who stands in the open.
    static void Place(Obj_Tribe& tribe, int32_t ahead) {
        // In thousandths of a unit. Ahead is along x, the direction in which Use aims: 7 gives x =
        // -55000.
        tribe.ObjMovementLogic()->ForceMoveToPos({-62000 + ahead * 1000, 0, -18000});
    }
    void RunSecond() {
        for (int32_t turn = 0; turn < 15; ++turn)
            m_Battle.RunTurn();
    }
    // Aims for a second, lets go and gives the effects another second, so the outcome can be read
    // on return.
    void Use(SkillIndex slot) {
        m_Player.AimSkillTargetStart(slot, MyInt3::right);
        RunSecond();
        m_Player.UseSkill(slot, MyInt3::right);
        RunSecond();
    }
    int32_t HpOfFoe() const { return m_Foe->GetAttrValue(AttrType::HP).Value(); }

    static constexpr int32_t CASUAL = 11;

    // The order matters, as members are made from top to bottom: the log is watched before
    // anything can write to it, the data is there before the battle, and the player exists only
    // once the battle does.
    ErrorLines m_Errors;
    GameData m_Data;
    LocalBattle m_Battle{{.CopySceneId = CASUAL, .PlayerCount = 2, .Seed = 3, .HasPlayer = true}};
    Obj_Tribe& m_Player = *ObjManager::Instance().MainPlayer();
    Obj_Tribe* m_Foe = nullptr;
};

TEST_F(WeaponsTest, WhomAStoneHitsFalls) {
    Place(*m_Foe, 7);
    RunSecond();
    // A reference to the band's own list, so the count at the end sees who has left it.
    const std::vector<int32_t>& band = m_Foe->MercenaryIDList();
    const int32_t nearest = *std::ranges::min_element(band, {}, [](int32_t id) { // to the player
        return ObjManager::Instance().Find<Obj_Mercenary>(id)->Position().x;
    });
    AttrLogic& attributes = *m_Foe->ObjAttrLogic();
    // With three of 100 each this leaves 201: still three, but any damage brings it to 200 or
    // less, which is enough for two.
    attributes.UpdateHp((attributes.MerCount() - 1) * attributes.MerHp() +
                        1); // so that a single hit fells one
    Use(SkillIndex::SI_MAIN_WEAPON);
    EXPECT_EQ(std::ranges::count(band, nearest), 0) << "another one falls";
}

TEST_F(WeaponsTest, ATrapSnapsOnce) {
    const auto slot = static_cast<TalentSlot>(TableManager::GetTalentCardByID(CardId::TRAP, 0)->TalentSlot);
    m_Player.ObjTalentLogic()->UnlockSubWeaponTalent(slot);
    m_Player.ObjTalentLogic()->EquipTalentCardData(slot);
    RunSecond();
    Use(SkillIndex::SI_SUB_WEAPON);
    const auto count = [&] {
        int32_t traps = 0;
        for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>())
            traps += unit->GetOwnerTribeObj() == &m_Player;
        // Adds one for each unit that belongs to the player, as a true comparison counts as 1.
        return traps;
    };
    EXPECT_EQ(count(), 1);
    const int32_t before = HpOfFoe();
    // He is put down near the trap only after his hit points were noted, so the loss is the trap's
    // work.
    Place(*m_Foe, 4);
    RunSecond();
    EXPECT_LT(HpOfFoe(), before);
    EXPECT_EQ(count(), 0) << "it waits for the next one";
}

} // namespace
} // namespace client
