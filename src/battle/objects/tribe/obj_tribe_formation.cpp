// Where the mercenaries stand around their leader.
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/mercenary_walk.h"
#include "core/math/int_math.h"
#include "core/math/utils_geometry.h"

#include <algorithm>

namespace client {

namespace {

// How far out, in radii of a mercenary, neighbours that touch stand on a ring with this step in degrees.
MyFactor RingFactor(MyFactor step) {
    const MyFactor angle = step / 2 * IntMath::Deg2Rad;
    return MyFactor::one / IntMath::Sin(angle.nom, angle.den);
}

// Of so many neighbours that touch.
MyFactor RingRadius(MyFactor merRadius, int32_t count) {
    const MyFactor angle = MyFactor(360, count) / 2 * IntMath::Deg2Rad;
    return merRadius / IntMath::Sin(angle.nom, angle.den);
}

constexpr int32_t MOST_ON_RING = 6; // of more, one stands in the middle

// That of a ring of seven. Larger bands stand closer instead.
MyFactor MaxRingFactor() {
    static const MyFactor s_Factor = RingFactor(MyFactor(360, 7));
    return s_Factor;
}

} // namespace

// Fills the places for a band of that size, and sets the tribe's radius to match. The result is how far out
// the outermost stand.
MyFactor Obj_Tribe::CalculateAllMersFillingPos(MyFactor fMerRadius, int32_t nMerNum) {
    m_CurMersPosList.clear();
    MyFactor extent = MyFactor::zero;
    if (nMerNum <= 0) {
        m_fRadius = MyFactor::zero;
    } else if (m_CurShapeType == TribeShapeType::CAMPSITE) {
        extent = m_fRadius = CAMPSITE_RADIUS;
        FillRing(extent, MyFactor(360, nMerNum), nMerNum, 1);
    } else if (nMerNum == 1) {
        extent = m_fRadius = fMerRadius;
        m_CurMersPosList.push_back(MyInt3::zero);
    } else if (m_CurShapeType != TribeShapeType::NORMAL) {
        extent = FillLine(fMerRadius * 2, nMerNum);
        m_fRadius = extent + fMerRadius;
    } else if (nMerNum <= MOST_ON_RING) {
        extent = RingRadius(fMerRadius, nMerNum);
        FillRing(extent, MyFactor(360, nMerNum), nMerNum, 1);
        m_fRadius = extent + fMerRadius;
    } else { // one in the middle
        const MyFactor step(360, nMerNum - 1);
        extent = fMerRadius * IntMath::Min(RingFactor(step), MaxRingFactor());
        m_CurMersPosList.push_back(MyInt3::zero);
        FillRing(extent, step, nMerNum - 1, -1);
        m_fRadius = extent + fMerRadius;
    }
    return extent;
}

// From straight ahead, in turn to both sides; `firstSide` is 1 or -1.
void Obj_Tribe::FillRing(MyFactor fRadius, MyFactor step, int32_t count, int32_t firstSide) {
    const MyInt3 ahead = m_Forward * fRadius;
    for (int32_t i = 0; i < count; ++i) {
        const int32_t side = i % 2 == 1 ? firstSide : -firstSide;
        m_CurMersPosList.push_back(ahead.RotateY(step * ((i + 1) / 2) * side, true));
    }
}

// A large band stands close together. Its ring is the larger all the same, or it would look like a small one.
float Obj_Tribe::GetFootCircleMinRadius() const {
    constexpr float GROWTH = 0.02f; // for each person
    const float radius = Obj::GetFootCircleMinRadius();
    const auto count = static_cast<int32_t>(m_CurMersPosList.size());
    if (m_CurShapeType != TribeShapeType::NORMAL || count <= MOST_ON_RING)
        return radius;
    const float ofSmall = (RingRadius(m_fMerRadius, MOST_ON_RING) + m_fMerRadius).single();
    return std::max(radius, ofSmall) + GROWTH * static_cast<float>(count - MOST_ON_RING);
}

// Across the leader's way or along it, from the middle in turn to both sides.
MyFactor Obj_Tribe::FillLine(MyFactor distance, int32_t count) {
    const MyInt3 direction =
        m_CurShapeType == TribeShapeType::LINE ? MyInt3::Cross(MyInt3::up, m_Forward).Normalize() : m_Forward;
    const MyInt3 step = direction * distance;
    const bool isOdd = count % 2 == 1;
    for (int32_t i = 0; i < count; ++i) {
        const int32_t side = i % 2 == 0 ? 1 : -1;
        const MyFactor place = isOdd ? MyFactor(static_cast<float>((i + 1) / 2))
                                     : MyFactor(static_cast<float>((i + 2) / 2)) - MyFactor::half;
        m_CurMersPosList.push_back(step * (place * side));
    }
    return isOdd ? distance * (count / 2) : distance * (MyFactor(count, 2) - MyFactor::half);
}

// Gives each place to the mercenary that is closest to it, as long as there are any.
void Obj_Tribe::DistributePosToReadyAbsorbedMers() {
    const Scratch<std::vector<Obj_Mercenary*>> free;
    for (Obj_Mercenary* mercenary : TargetMercenaries(*this))
        free->push_back(mercenary);
    for (MyInt3 offset : m_CurMersPosList) {
        Obj_Mercenary** closest = nullptr;
        MyFactor closestDistance;
        for (Obj_Mercenary*& mercenary : free) {
            if (!mercenary)
                continue;
            const MyFactor distance =
                Utils::GetHorizontalDistance(m_Position + offset, mercenary->Position());
            if (closest && distance >= closestDistance)
                continue;
            closest = &mercenary;
            closestDistance = distance;
        }
        if (!closest)
            break;
        (*closest)->SetPosOffSetToOwner(offset);
        (*closest)->SetIsInTeamShapePos(true);
        *closest = nullptr;
    }
    AdjustTribeScale();
}

void Obj_Tribe::RefillPlaces(MyFactor fMerRadius, int32_t count) {
    CalculateAllMersFillingPos(fMerRadius, count);
    DistributePosToReadyAbsorbedMers();
}

void Obj_Tribe::AdjustTribeScale() {
    if (IsDie())
        return;
    UpdateCollisionScale(m_fRadius);
    const float innerRadius =
        m_CurShapeType == TribeShapeType::CAMPSITE ? m_fRadius.single() : GetFootCircleMinRadius();
    UpdateRingMeshScale(innerRadius, innerRadius + GetFootCircleWidth());
}

void Obj_Tribe::ChangeMersPositionByOtherShape(TribeShapeType nShapeType, MyFactor fCloseMerRadius) {
    if (nShapeType != TribeShapeType::NORMAL && nShapeType != m_CurShapeType) {
        m_CurShapeType = nShapeType;
        RefillPlaces(fCloseMerRadius, static_cast<int32_t>(m_CurMersPosList.size()));
    }
    if (nShapeType == TribeShapeType::CAMPSITE)
        SetArrowFadeOut();
}

void Obj_Tribe::ChangeMersPositionByNormalShape() {
    if (m_CurShapeType == TribeShapeType::NORMAL)
        return;
    const bool wasCampsite = m_CurShapeType == TribeShapeType::CAMPSITE;
    m_CurShapeType = TribeShapeType::NORMAL;
    RefillPlaces(m_fMerRadius, static_cast<int32_t>(m_CurMersPosList.size()));
    if (wasCampsite)
        SetArrowFadeIn();
}

// The place on the formation's edge that is most directly behind the leader.
MyInt3 Obj_Tribe::GetNewBornMerAbsorbedPosition() {
    const int32_t count = static_cast<int32_t>(m_CurMersPosList.size());
    const MyFactor extent = CalculateAllMersFillingPos(m_fMerRadius, count + 1);
    if (count == 0)
        return m_CurMersPosList[0];
    const MyInt3 behind = -m_Forward;
    MyInt3 result = behind;
    MyFactor best(-1, 1);
    for (size_t i = 0; i < m_CurMersPosList.size(); ++i) {
        const MyInt3 place = m_CurMersPosList[i];
        if (place.factorMagnitude() != extent)
            continue;
        const MyFactor angle = Utils::CalculateHorizontalDegAngle(place, behind);
        if (i > 0 && angle >= best)
            continue;
        best = angle;
        result = place;
    }
    return result;
}

// Somewhere around the formation, that far from its edge.
MyInt3 Obj_Tribe::GetNewBornMerRandomAbsorbedPosition(MyFactor innerRadius, MyFactor outRadius) {
    if (IsOnCampsite())
        m_CurShapeType = TribeShapeType::CAMPSITE;
    CalculateAllMersFillingPos(IsOnCampsite() ? CAMPSITE_RADIUS : m_fMerRadius,
                               static_cast<int32_t>(m_CurMersPosList.size()) + 1);
    return Utils::GetRandomPosByCircle(m_Forward, m_fRadius + innerRadius, m_fRadius + outRadius);
}

void Obj_Tribe::ArrageSummondsShape(MyFactor interval, const std::vector<int32_t>& sumList) {
    Obj_Summoned::ArrageSummondsShape(interval, sumList);
}

} // namespace client
