/*
 * Checks when boxes, spheres and cylinder sectors meet, which bounds they give and what a pool
 * resets when they come back. Lengths are whole thousandths, so a size of 2000 reaches 1000 to
 * each side, and many cases lie one unit either side of a limit. Shapes come from MyCollisionTool,
 * work out their bounds in UpdateShape and are given back with Release. Bounds are flat: they
 * cover world x and z, not height.
 */
#include "core/collision/my_collision_box.h"

#include "core/collision/my_collision_cylinder_sector.h"
#include "core/collision/my_collision_sphere.h"
#include "core/collision/my_collision_tool.h"
#include "core/pooled_tool.h"
#include "support/battle_numbers.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using Kind = MyCollisionShapeType;

// The ids are fixed at 1 and 2, the shape's own offset is zero and no contact handler is passed.
// An unknown kind gives null; otherwise the caller must release the shape.
MyCollisionShape* Make(Kind kind, MyInt3 location, MyInt3 param, MyInt3 forward = MyInt3::forward) {
    return MyCollisionTool::CreateCollisionByData(location, forward, kind, MyInt3::zero, param, nullptr, 1,
                                                  2);
}

MyCollisionBox& MakeBox(MyInt3 location, MyInt3 size, MyInt3 forward = MyInt3::forward) {
    return static_cast<MyCollisionBox&>(*Make(Kind::Box, location, size, forward));
}

MyCollisionSphere& MakeSphere(MyInt3 location, int32_t radius) {
    return static_cast<MyCollisionSphere&>(*Make(Kind::Sphere, location, {radius, 0, 0}));
}

void ExpectBounds(const MyBounds2D& bounds, int64_t minX, int64_t minZ, int64_t maxX, int64_t maxZ) {
    EXPECT_TRUE(bounds.MinX().nom == minX && bounds.MinY().nom == minZ && bounds.MaxX().nom == maxX &&
                bounds.MaxY().nom == maxZ && bounds.MinX().den == 1000)
        << bounds.MinX().nom << " " << bounds.MinY().nom << " " << bounds.MaxX().nom << " "
        << bounds.MaxY().nom;
}

TEST(MyBounds2D, ContainsStrictly) {
    // The order is least x, least y, greatest x, greatest y, each a fraction. An edge counts as
    // outside, so bounds don't contain even themselves.
    MyBounds2D bounds({1, 1}, {2, 1}, {3, 1}, {4, 1});
    EXPECT_FALSE(bounds.Contains(MyFactor(1, 1), MyFactor(2, 1)));
    EXPECT_TRUE(bounds.Contains(MyFactor(2, 1), MyFactor(3, 1)));
    EXPECT_FALSE(bounds.Contains(MyFactor(3, 1), MyFactor(3, 1)));
    EXPECT_FALSE(bounds.Contains(bounds));
    EXPECT_TRUE(bounds.Contains(MyBounds2D({3, 2}, {5, 2}, {5, 2}, {7, 2})));
    EXPECT_FALSE(bounds.Contains(MyBounds2D({3, 2}, {5, 2}, {5, 2}, {9, 2})));
    EXPECT_FALSE(MyBounds2D().Contains(MyFactor::zero, MyFactor::zero));

    // 5/2 less 1/2 stays 4/2: the width isn't reduced.
    bounds.Update({1, 2}, {0, 1}, {5, 2}, {1, 1});
    EXPECT_TRUE(bounds.Width().nom == 4 && bounds.Width().den == 2);
}

TEST(CollisionShapes, BoxesMeetAtTheirFaces) {
    MyInt3 size(2000, 2000, 2000);
    MyCollisionBox& box = MakeBox(MyInt3::zero, size);
    EXPECT_EQ(box.WorldExtends(), MyInt3::one);
    EXPECT_EQ(box.AvgCollisionRadius(), 866);
    struct Case {
        MyInt3 location, forward;
        bool meets;
    };
    // An eighth of a turn. A box turned this way reaches 1414 along x instead of 1000, so contact
    // ends at 2414, between 2400 and 2420. At (1750, 0, 1750) only the diagonal parts the two: the
    // centres are 2475 apart along it, more than 1000 + 1414, while at 1700 it is 2404.
    MyInt3 eighth(707, 0, 707);
    for (const Case& c :
         {Case{{2000, 0, 0}, MyInt3::forward, true}, Case{{2001, 0, 0}, MyInt3::forward, false},
          Case{{0, 2001, 0}, MyInt3::forward, false}, Case{{0, 0, -2000}, MyInt3::right, true},
          Case{{2000, 2000, 2000}, MyInt3::forward, false}, // a corner: the radii don't reach
          Case{{2400, 0, 0}, eighth, true}, Case{{2420, 0, 0}, eighth, false},
          Case{{1750, 0, 1750}, eighth, false}, Case{{1700, 0, 1700}, eighth, true}}) {
        MyCollisionBox& other = MakeBox(c.location, size, c.forward);
        EXPECT_EQ(box.Intersects(&other), c.meets) << testing::PrintToString(c.location);
        EXPECT_EQ(other.Intersects(&box), c.meets) << testing::PrintToString(c.location);
        other.Release();
    }
    // One that points upwards: only along its own way is there room between them.
    MyCollisionBox& tilted = MakeBox({0, 2000, 1050}, {2000, 2000, 200}, {0, 707, 707});
    // Along (0, 707, 707) the centres lie about 2156 apart. The upright box reaches 1414 that way
    // and the tilted one half its depth, 100. With a depth of 1600 that half is 800, and 2214
    // closes the gap.
    EXPECT_FALSE(box.Intersects(&tilted));
    tilted.SetSize({2000, 2000, 1600});
    tilted.UpdateShape({0, 2000, 1050}, {0, 707, 707});
    EXPECT_TRUE(box.Intersects(&tilted));
    tilted.Release();
    // A point on the face still counts as a hit.
    EXPECT_TRUE(box.Intersects(MyInt3(1000, 0, 0)));
    EXPECT_FALSE(box.Intersects(MyInt3(1001, 0, 0)));
    EXPECT_FALSE(box.Intersects(nullptr));

    box.SetPos({0, 0, 500});
    box.SetSize({1000, 2000, 3000});
    // The offset of 500 along the box's own z turns with it: facing right it adds to x, so 100 +
    // 500 = 600.
    box.UpdateShape({100, 0, 0}, MyInt3::right);
    EXPECT_EQ(box.AxisX(), -MyInt3::forward);
    EXPECT_EQ(box.WorldPos(), MyInt3(600, 0, 0));
    ExpectBounds(box.Bounds(), 100, -1500, 1100, 1500); // as if it had not turned
    // Corners do turn, and come in units of 1000. This one lies at -x, +y, -z in the box's own
    // frame: 600 - 1500 gives -0.9, and with AxisX pointing to -z the other side gives 0.5.
    Vector3 corner = box.GetPoints()[0];
    EXPECT_FLOAT_EQ(corner.x, -0.9f);
    EXPECT_FLOAT_EQ(corner.y, 1);
    EXPECT_FLOAT_EQ(corner.z, 0.5f);
    box.Release();
}

TEST(CollisionShapes, SpheresAreCirclesButForBoxes) {
    MyCollisionSphere& sphere = MakeSphere(MyInt3::zero, 500);
    MyCollisionSphere& above = MakeSphere({1000, 5000, 0}, 500);
    MyCollisionSphere& beside = MakeSphere({1001, 0, 0}, 500);
    // Spheres ignore height between themselves and for points, so 5000 above is no obstacle. A
    // distance equal to both radii, 1000, is still contact.
    EXPECT_TRUE(sphere.Intersects(&above));
    EXPECT_FALSE(sphere.Intersects(&beside));
    EXPECT_TRUE(sphere.Intersects(MyInt3(0, 9000, 500)));

    // Against a box height counts, and the nearest point of the box decides. From (900, 900, 0)
    // the box reaches back to (400, 400, 0), which is 566 away and beyond the radius of 500.
    for (auto [location, meets] : {std::pair{MyInt3(1000, 0, 0), true},
                                   {MyInt3(900, 900, 0), false},
                                   {MyInt3(1000, 1000, 0), false},
                                   {MyInt3(0, 1001, 0), false}}) {
        MyCollisionBox& box = MakeBox(location, MyInt3::one);
        EXPECT_EQ(sphere.Intersects(&box), meets) << testing::PrintToString(location);
        EXPECT_EQ(box.Intersects(&sphere), meets) << testing::PrintToString(location);
        box.Release();
    }
    // The offset is turned to the given forward before the location is added.
    EXPECT_EQ(MyCollisionSphere::UpdatePosition({0, 300, 0}, {1, 2, 3}, MyInt3::right), MyInt3(1, 302, 3));
    EXPECT_EQ(MyCollisionSphere::UpdatePosition({0, 0, 500}, {1, 2, 3}, MyInt3::right), MyInt3(501, 2, 3));
    for (MyCollisionShape* shape : {&sphere, &above, &beside})
        shape->Release();
}

TEST(CollisionShapes, SectorsMeetSpheresWithinTheirOpening) {
    // The height of 500 is split into 250 above and below the location, so a sphere of radius 100
    // loses contact at 350. At 349 its centre is 99 above the top, where it is only 14 in radius
    // (the root of 10000 - 9801), so beyond the rim 5013 meets and 5014 doesn't.
    auto& sector = static_cast<MyCollisionCylinderSector&>(
        *Make(Kind::CylinderSector, MyInt3::zero, MyInt3(5000, 500, 0)));
    struct Case {
        int32_t degree, rotation;
        MyInt3 sphere;
        bool meets;
    };
    // The opening spreads half to each side of forward, and rotation turns it towards x. At 90
    // degrees an edge runs along x = z: (2100, 0, 2000) is 71 from it, within the sphere's 100,
    // and (2400, 0, 2000) is 283 away. Mere touching, at 5000 + 100, is no contact here.
    for (const Case& c : {Case{90, 0, {0, 0, 3000}, true}, Case{90, 0, {0, 0, -3000}, false},
                          Case{90, 0, {2000, 0, 2100}, true},  // the centre just inside the edge
                          Case{90, 0, {2100, 0, 2000}, true},  // outside, but the edge lies within reach
                          Case{90, 0, {2400, 0, 2000}, false}, // beyond that
                          Case{90, 90, {3000, 0, 0}, true}, Case{90, 90, {0, 0, 3000}, false},
                          Case{270, 0, {3000, 0, 0}, true}, Case{270, 0, {0, 0, -3000}, false},
                          Case{360, 0, {0, 0, -3000}, true}, Case{360, 0, {0, 0, 5100}, false},
                          Case{360, 0, {0, 0, 5099}, true}, Case{360, 0, {3000, 350, 0}, false},
                          Case{360, 0, {3000, 349, 0}, true}, Case{360, 0, {0, 349, 5014}, false},
                          Case{360, 0, {0, 349, 5013}, true}, Case{360, 0, {3000, -350, 0}, false}}) {
        sector.SetDegree(c.degree);
        sector.SetRotation(c.rotation);
        sector.UpdateShape(MyInt3::zero, MyInt3::forward);
        MyCollisionSphere& sphere = MakeSphere(c.sphere, 100);
        EXPECT_EQ(sphere.Intersects(&sector), c.meets)
            << c.degree << " " << c.rotation << " " << testing::PrintToString(c.sphere);
        sphere.Release();
    }
    // Even at the sector's centre, a box or a point gives no contact.
    MyCollisionBox& box = MakeBox(MyInt3::zero, MyInt3::one);
    EXPECT_FALSE(box.Intersects(&sector) || sector.Intersects(&box) || sector.Intersects(MyInt3::zero));
    sector.SetDegree(0);
    EXPECT_EQ(sector.Degree(), 1);
    sector.SetDegree(400);
    EXPECT_EQ(sector.Degree(), 360);
    sector.Release();
    box.Release();
}

TEST(CollisionShapes, ComeFromCollidersAndData) {
    ColliderRecord collider{ColliderRecord::Kind::BOX, {0, 0.5f, 0}, {1, 2, 3}, 0.5f, {}};
    auto* box =
        dynamic_cast<MyCollisionBox*>(MyCollisionTool::CreateCollisionFromCollider(&collider, nullptr, 7, 8));
    ASSERT_TRUE(box);
    EXPECT_EQ(box->Pos(), MyInt3(0, 500, 0));
    EXPECT_EQ(box->Size(), MyInt3(1000, 2000, 3000));
    // Unlike a shape from Make, this one has not been placed yet: the offset is known, but the
    // world position is still zero.
    EXPECT_EQ(box->WorldPos(), MyInt3::zero);
    EXPECT_TRUE(box->ObjId() == 7 && box->CollisionId() == 8);

    collider.kind = ColliderRecord::Kind::CAPSULE;
    auto* sphere = dynamic_cast<MyCollisionSphere*>(
        MyCollisionTool::CreateCollisionFromCollider(&collider, nullptr, 7, 8));
    ASSERT_TRUE(sphere);
    EXPECT_EQ(sphere->Radius(), 500);
    collider.kind = ColliderRecord::Kind::OTHER;
    EXPECT_FALSE(MyCollisionTool::CreateCollisionFromCollider(&collider, nullptr, 7, 8));
    EXPECT_FALSE(MyCollisionTool::CreateCollisionFromCollider(nullptr, nullptr, 7, 8));

    auto* sector = dynamic_cast<MyCollisionCylinderSector*>(
        Make(Kind::CylinderSector, {1, 2, 3}, MyInt3(2000, -10, 45)));
    ASSERT_TRUE(sector);
    // The three numbers are radius, height and rotation; a negative height becomes 0 and the
    // opening is the full circle.
    EXPECT_TRUE(sector->Radius() == 2000 && sector->Height() == 0 && sector->Degree() == 360 &&
                sector->Rotation() == 45);
    EXPECT_EQ(sector->WorldPos(), MyInt3(1, 2, 3));
    EXPECT_FALSE(Make(static_cast<Kind>(7), {}, {}));

    // A sphere takes its radius from the first number. WorldRadius stays at the old 500, and the
    // bounds widen only with the UpdateShape below.
    MyCollisionTool::UpdateCollisionScale(*sphere, {800, 5, 5});
    EXPECT_TRUE(sphere->Radius() == 800 && sphere->WorldRadius() == 500);
    sphere->UpdateShape(MyInt3::zero, MyInt3::forward);
    ExpectBounds(sphere->Bounds(), -800, -800, 800, 800);
    for (MyCollisionShape* shape : std::initializer_list<MyCollisionShape*>{box, sphere, sector})
        shape->Release();
}

// Writes down who was called, in a string that the listeners share by reference, so the order
// across them shows. With leaves set it removes itself during the call, through a newly made
// handler: handlers must compare equal by object and method.
struct Listener {
    void OnBoundsChanged(ICollisionObject* object) {
        order += name;
        if (leaves)
            object->RemoveBoundsChanged(BoundsChangedHandler::Of<&Listener::OnBoundsChanged>(this));
    }
    void OnHit(int32_t objId, int32_t type, MyCollisionShape* shape) {
        EXPECT_TRUE(objId == 5 && type == 64 && shape == other);
        order += "hit";
    }
    std::string& order;
    std::string name;
    bool leaves = false;
    MyCollisionShape* other = nullptr;
};

TEST(CollisionShapes, TellOfBoundsAndContactsAndAreReused) {
    std::string order;
    Listener a{order, "a"}, b{order, "b", true}, c{order, "c"};
    MyCollisionSphere& sphere = MakeSphere({1, 2, 3}, 500);
    // a is added twice and is called twice. b leaves in the middle of the round, and neither c nor
    // the second a may be skipped.
    for (Listener* listener : {&a, &b, &c, &a})
        sphere.AddBoundsChanged(BoundsChangedHandler::Of<&Listener::OnBoundsChanged>(listener));
    sphere.UpdateShape(MyInt3::zero, MyInt3::forward);
    EXPECT_EQ(order, "abca");
    // Takes out one registration, the later one: of a, c, a there remain a, c, so the next round
    // adds "ac" and not "ca".
    sphere.RemoveBoundsChanged(BoundsChangedHandler::Of<&Listener::OnBoundsChanged>(&a));
    sphere.UpdateShape({1, 2, 3}, MyInt3::forward);
    EXPECT_EQ(order, "abcaac");
    for (Listener* listener : {&a, &c})
        sphere.RemoveBoundsChanged(BoundsChangedHandler::Of<&Listener::OnBoundsChanged>(listener));

    a.other = &sphere;
    // No handler is set yet, so this adds nothing; the single "hit" comes from the call after
    // Init.
    sphere.TriggerCollision(5, 64, &sphere);
    sphere.Init({}, OnMyCollisionEnter::Of<&Listener::OnHit>(&a), 9, 9);
    sphere.TriggerCollision(5, 64, &sphere);
    EXPECT_EQ(order, "abcaachit");

    sphere.SetCollisionMask(3);
    sphere.SetIsEnabled(false);
    sphere.Release();
    MyCollisionSphere* reused = PooledTool::Create<MyCollisionSphere>();
    while (reused != &sphere) // the pool hands out the oldest first
        reused = PooledTool::Create<MyCollisionSphere>();
    EXPECT_TRUE(reused->ObjId() == -1 && reused->CollisionId() == -1 && reused->IsEnabled() &&
                reused->CollisionMask() == 0);
    // The bounds are not reset with the rest. They are left from the last update around x = 1 and
    // z = 3: 1 - 500 = -499, 3 + 500 = 503.
    ExpectBounds(reused->Bounds(), -499, -497, 501, 503);
    reused->Release();
}

} // namespace
} // namespace client
