/*
 * Checks where mercenaries stand around their leader and how large the tribe becomes by it. The
 * normal shape depends only on the size of the band, while the other shapes are asked for by name
 * and last until the normal one is restored. Places are compared as sorted lists, so it doesn't
 * matter who stands where.
 */
#include "core/math/int_math.h"
#include "support/tribe_fixture.h"

namespace client {
namespace {

class TribeFormationTest : public TribeFixture {
protected:
    // Where they stand, in hundredths of a world unit from the leader, who looks along z.
    static std::vector<std::pair<int32_t, int32_t>> Places(const Obj_Tribe& tribe) {
        std::vector<std::pair<int32_t, int32_t>> places;
        for (size_t i = 0; i < tribe.MercenaryIDList().size(); ++i) {
            // Offsets are in thousandths of a unit. Divide rounds to the nearest, so 707 becomes
            // 71 and 866 becomes 87.
            const MyInt3 place = Mer(tribe, i).PosOffSetToOwner();
            places.push_back({IntMath::Divide(place.x, 10), IntMath::Divide(place.z, 10)});
        }
        std::sort(places.begin(), places.end());
        return places;
    }
    using List = std::vector<std::pair<int32_t, int32_t>>;
};

TEST_F(TribeFormationTest, RingsGrowWithTheBandUpToAPoint) {
    // The radius is the distance of the outermost mercenary plus half a unit. Four stand 0.707
    // from the middle, one unit from their neighbours, which gives 1.207. Seven are one in the
    // middle and six at a distance of 1, which gives 1.5.
    const struct {
        int32_t count;
        MyFactor radius; // of the whole tribe
        List places;
    } cases[] = {
        {1, {1, 2}, {{0, 0}}},
        {2, {1, 1}, {{0, -50}, {0, 50}}},
        {4, {1207, 1000}, {{-71, 0}, {0, -71}, {0, 71}, {71, 0}}},
        {7, {3, 2}, {{-87, -50}, {-87, 50}, {0, -100}, {0, 0}, {0, 100}, {87, -50}, {87, 50}}},
    };
    for (const auto& each : cases) {
        const Obj_Tribe& tribe = MakeTribe(20, each.count);
        EXPECT_EQ(Places(tribe), each.places) << each.count;
        EXPECT_LT(IntMath::abs(tribe.Radius() - each.radius), MyFactor(1, 500)) << each.count;
    }
    // From eight on, more mercenaries no longer make the tribe larger.
    const MyFactor largest = MakeTribe(20, 8).Radius();
    EXPECT_EQ(MakeTribe(20, 20).Radius(), largest);
}

TEST_F(TribeFormationTest, LinesRowsAndCampsites) {
    Obj_Tribe& tribe = MakeTribe(20, 4);
    // Four in a line stand two units apart around the leader's place, and the radius of 4 reaches
    // one unit beyond the outer ones.
    tribe.ChangeMersPositionByOtherShape(TribeShapeType::LINE, MyFactor::one);
    EXPECT_EQ(Places(tribe), (List{{-300, 0}, {-100, 0}, {100, 0}, {300, 0}}));
    EXPECT_EQ(tribe.Radius(), 4);
    tribe.ChangeMersPositionByOtherShape(TribeShapeType::ROW, MyFactor::one);
    EXPECT_EQ(Places(tribe), (List{{0, -300}, {0, -100}, {0, 100}, {0, 300}}));
    // A camp is a ring at a distance of 3, and here nothing is added for the mercenaries
    // themselves.
    tribe.ChangeMersPositionByOtherShape(TribeShapeType::CAMPSITE, MyFactor::one);
    EXPECT_EQ(Places(tribe), (List{{-300, 0}, {0, -300}, {0, 300}, {300, 0}}));
    EXPECT_EQ(tribe.Radius(), 3);
    tribe.ChangeMersPositionByNormalShape();
    EXPECT_EQ(Places(tribe), (List{{-71, 0}, {0, -71}, {0, 71}, {71, 0}}));
}

} // namespace
} // namespace client
