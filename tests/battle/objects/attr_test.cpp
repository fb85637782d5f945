/*
 * Checks how a tribe's attributes add up from default, base and buff, and how bounds, percentages
 * and closed attributes behave. The tests write single parts through AttrLogic and read back that
 * part or the total. The tribe exists before SetUp replaces the Attr table, so Init is called
 * again after that.
 */
#include "support/tribe_fixture.h"

namespace client {
namespace {

constexpr AttrType PLAIN = AttrType::MELEEATTACK;
constexpr AttrType PERCENT = AttrType::CIRTPRECENT;

class AttrTest : public TribeFixture {
protected:
    void SetUp() override {
        TribeFixture::SetUp();
        const auto id = [](AttrType type) { return std::to_string(static_cast<int32_t>(type)); };
        // NOTDIE has no IsOpen and so stays closed. The Max of -1 sets no bound.
        SetTableRows("Attr", {{{"Id", id(PLAIN)}, {"Max", "10"}, {"Default", "5"}, {"IsOpen", "1"}},
                              {{"Id", id(PERCENT)}, {"Max", "-1"}, {"IsPercent", "1"}, {"IsOpen", "1"}},
                              {{"Id", id(AttrType::NOTDIE)}, {"Max", "1"}}});
        m_Attrs.Init();
    }

    // Must stand before m_Attrs, which is initialised from it.
    Obj_Tribe& m_Tribe = *PooledTool::Create<Obj_Tribe>();
    AttrLogic& m_Attrs = *m_Tribe.ObjAttrLogic();
};

// The rebuild keeps to the bounds only with a buff.
TEST_F(AttrTest, TheDefaultCountsOnceHoweverTotalsAreMade) {
    EXPECT_EQ(m_Attrs.GetTotal(PLAIN), 5);
    // With false the total waits for the rebuild, which gives 20 + 5 = 25, above the Max of 10.
    m_Attrs.SetAttrValue(PLAIN, 20, AttrDataType::BASE, false);
    m_Attrs.ReCalculation();
    EXPECT_EQ(m_Attrs.GetTotal(PLAIN), 25);
    m_Attrs.SetAttrValue(PLAIN, 1, AttrDataType::BASE, true);
    EXPECT_EQ(m_Attrs.GetTotal(PLAIN), 6);
    m_Attrs.AddAttrValue(PLAIN, 1, AttrDataType::BUFF, true);
    EXPECT_EQ(m_Attrs.GetTotal(PLAIN), 7);
    m_Attrs.ReCalculation();
    EXPECT_EQ(m_Attrs.GetTotal(PLAIN), 7);
    // Base 1, default 5 and buffs of 10 make 16, which is cut to 10.
    m_Attrs.AddAttrValue(PLAIN, 9, AttrDataType::BUFF, true);
    EXPECT_EQ(m_Attrs.GetTotal(PLAIN), 10);
}

TEST_F(AttrTest, PercentagesCountThousandths) {
    // A fraction is stored in thousandths, 1/4 as 250, while a whole number is taken as it is: 250
    // + 1250 = 1500, or 3/2. In a plain attribute 1/4 comes to 0.
    EXPECT_EQ(m_Attrs.AddAttrValue(PERCENT, MyFactor(1, 4), AttrDataType::BUFF, true).Value(), 250);
    EXPECT_EQ(m_Attrs.AddAttrValue(PERCENT, 1250, AttrDataType::BUFF, true).FactorValue(), MyFactor(3, 2));
    EXPECT_EQ(m_Attrs.AddAttrValue(PLAIN, MyFactor(1, 4), AttrDataType::BASE, true).Value(), 0);
}

TEST_F(AttrTest, ClosedAndUnknownOnesStay) {
    EXPECT_EQ(m_Attrs.SetAttrValue(AttrType::NOTDIE, 1, AttrDataType::BASE, true).Value(), 0);
    const AttrValue unknown = m_Attrs.SetAttrValue(AttrType::SPIKE, 1, AttrDataType::BASE, true);
    EXPECT_FALSE(unknown.IsValid());
    EXPECT_EQ(unknown.Value(), 0);
}

// Impacts with charges use them up in the total.
TEST_F(AttrTest, AChangeOfTheTotalItselfLasts) {
    m_Attrs.SetAttrValue(PERCENT, 2, AttrDataType::BUFF, true);
    // The buff stays at 2, so a total made anew from its parts would lose this change.
    m_Attrs.AddAttrValue(PERCENT, -1, AttrDataType::TOTAL, true);
    EXPECT_EQ(m_Attrs.GetTotal(PERCENT), 1);
}

} // namespace
} // namespace client
