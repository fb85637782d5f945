/*
 * Computes angles and distances, picks random directions and offsets, and tests whether a target
 * lies in a circle, sector or rectangle. The MyInt3 functions build on each other: distances end
 * in a length in thousandths, angles in MyInt3::AngleInt, and the sector test joins the circle
 * test to an angle. Random picks use the shared SeedRandom, where the number and order of draws
 * are part of the result.
 */
#include "core/math/utils_geometry.h"

#include "core/log_util.h"
#include "core/math/int_math.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"

#include <cmath>

// Battle scripts call all of these, so nothing here may need libm.
namespace client::Utils {

// An angle of 7 becomes about 0.717, but -10 only rises to about -3.717, so callers must pass
// angles less than one turn out of range.
float FormatAngle(float originAngle) {
    if (originAngle < 0)
        return originAngle + FULL_TURN;
    return originAngle >= FULL_TURN ? originAngle - FULL_TURN : originAngle;
}

bool IsSameFloat(float a, float b, float precision) {
    // The comparison is strict, so with a precision of 0 even equal values count as different.
    return std::abs(a - b) < precision;
}

bool IsSameVector3(Vector3 a, Vector3 b, float precision) {
    return IsSameFloat(a.x, b.x, precision) && IsSameFloat(a.y, b.y, precision) &&
           IsSameFloat(a.z, b.z, precision);
}

float GetHorizontalDistance(Vector3 pos1, Vector3 pos2) {
    float x = pos1.x - pos2.x, z = pos1.z - pos2.z;
    return std::sqrt(x * x + z * z);
}

float CalculateHorizontalDegAngle(Vector3 pos1, Vector3 pos2) {
    auto dot = [](Vector3 a, Vector3 b) {
        return static_cast<double>(a.x) * b.x + static_cast<double>(a.y) * b.y +
               static_cast<double>(a.z) * b.z;
    };
    double lengths = std::sqrt(dot(pos1, pos1) * dot(pos2, pos2));
    if (lengths == 0)
        return 0;
    // Rounding can push the quotient just past 1, where Acos would take the root of a negative
    // number.
    double cosine = std::min(std::max(dot(pos1, pos2) / lengths, -1.0), 1.0);
    float degrees = static_cast<float>(PortableMath::Acos(cosine) * (180 / PortableMath::PI));
    // The sign is that of the cross product's y: from +z to +x gives 90, from +x to +z gives -90.
    return pos1.z * pos2.x - pos1.x * pos2.z < 0 ? -degrees : degrees;
}

MyInt3 GetVec3ByAngle(float fAngle) {
    // Floats select the constructor that multiplies by 1000, so angle 0 gives (1000, 0, 0).
    return {static_cast<float>(PortableMath::Cos(fAngle)), 0.0f,
            static_cast<float>(PortableMath::Sin(fAngle))};
}

MyFactor GetDistance(MyInt3 pos1, MyInt3 pos2) {
    return (pos1 - pos2).factorMagnitude();
}

MyFactor GetHorizontalDistance(MyInt3 pos1, MyInt3 pos2) {
    // The parameters are copies, so the caller's heights stay as they were.
    pos1.y = pos2.y = 0;
    return GetDistance(pos1, pos2);
}

MyFactor GetHorizontalSqrDistance(MyInt3 pos1, MyInt3 pos2) {
    // Squared thousandths over a million are square world units: an offset of 3000 and 4000 gives
    // 25000000 / 1000000 = 25.
    return {(pos1 - pos2).sqrMagnitudeLong2D(), 1000000};
}

int32_t GetHorizontalIntDistance(MyInt3 pos1, MyInt3 pos2) {
    return (pos1 - pos2).magnitude2D() / 1000;
}

MyFactor CalculateHorizontalDegAngle(MyInt3 pos1, MyInt3 pos2) {
    MyFactor degrees = CalculateHorizontalAbsDegAngle(pos1, pos2);
    // Opposite directions have a cross product of 0 and keep a positive angle.
    return MyInt3::Cross(pos1, pos2).y < 0 ? -degrees : degrees;
}

MyFactor CalculateHorizontalAbsDegAngle(MyInt3 pos1, MyInt3 pos2) {
    // The height counts here too, since AngleInt works with all three components.
    return MyInt3::AngleInt(pos1, pos2) * IntMath::Rad2Deg;
}

MyInt2 GetRandomMyInt2PosExpectOrigin() {
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    // Sizes run from 1 to 99, so neither component starts at zero and the vector always has a
    // length. Draws of 3, 0, 4, 1 make (3, -4), which normalises to (600, -800).
    int32_t x = random.Range(1, 100);
    int32_t signX = random.Range(0, 2);
    int32_t y = random.Range(1, 100);
    int32_t signY = random.Range(0, 2);
    return MyInt2(signX == 0 ? x : -x, signY == 0 ? y : -y).normalized();
}

MyInt3 GetRandomMyInt3PosExpectOrigin() {
    MyInt2 direction = GetRandomMyInt2PosExpectOrigin();
    return {direction.x, 0, direction.y};
}

MyInt3 GetRandomPosByCircle(MyInt3 forward, MyFactor innerRadius, MyFactor outRadius) {
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    // The radius is drawn before the angle; swapping the two would change the outcome for the same
    // seed.
    MyFactor radius = random.Range(innerRadius, outRadius);
    MyFactor angle = random.Range(MyFactor::zero, MyFactor::one * 360);
    // A direction 1000 long times a radius in world units is an offset in thousandths: 2.5 gives a
    // length of about 2500.
    return forward.RotateY(angle, true) * radius;
}

bool CalculateIsTargetInCircle(MyInt3 originPos, MyInt3 targetPos, MyFactor fRadius) {
    return GetHorizontalSqrDistance(originPos, targetPos) <= fRadius * fRadius;
}

bool CalculateIsTargetInSector(MyInt3 originPos, MyInt3 forwardDir, MyInt3 targetPos, MyFactor fRadius,
                               MyFactor fAngles) {
    MyInt3 direction = targetPos - originPos;
    // At length 1000 each, the two directions have a dot product of about a million at most, which
    // fits the 32 bits of Dot.
    direction.Normalize();
    if (direction.magnitude() == 0)
        return true;
    if (!CalculateIsTargetInCircle(originPos, targetPos, fRadius))
        return false;
    forwardDir.Normalize();
    // Half the opening lies on each side, so 90 admits angles up to 45. Unlike the circle test,
    // this one counts height.
    return CalculateHorizontalAbsDegAngle(direction, forwardDir) <= fAngles / 2;
}

bool CalculateIsTargetInRecangle(MyInt3 originPos, MyInt3 forwardDir, MyInt3 targetPos, MyFactor fWidth,
                                 MyFactor fLength) {
    constexpr int64_t UNIT = 1000000; // thousandths of a position times those of a direction
    MyInt3 offset = targetPos - originPos;
    // This is (z, 0, -x) of the direction as passed in, so its length is the caller's. For a
    // forward of (0, 0, 1000) and an offset of (2000, 0, 3000), `across` is 2 world units and
    // `along` 3.
    MyInt3 sideways = MyInt3::Cross(MyInt3::up, forwardDir);
    forwardDir.Normalize();
    int64_t along = MyInt3::DotLong(offset, forwardDir);
    int64_t across = MyInt3::DotLong(offset, sideways);
    return along >= 0 && MyFactor(along, UNIT) <= fLength &&
           MyFactor(across < 0 ? -across : across, UNIT) <= fWidth;
}

MyFactor CalArcLength(MyInt3 v1, MyInt3 v2, MyFactor angle) {
    MyFactor chord = GetDistance(v1, v2);
    if (angle <= 0 || !(chord > 0))
        return MyFactor::zero;
    MyFactor half = angle / 2 * IntMath::Deg2Rad;
    // Half the chord over the sine of half the angle is the radius: a chord of 2 at 180 degrees
    // gives radius 1 and an arc of about 3.14.
    MyFactor radius = chord / 2 / IntMath::Sin(half.nom, half.den);
    return radius > 0 ? angle * IntMath::Deg2Rad * radius : MyFactor::zero;
}

MyFactor GetSynchronizeNumber(MyFactor num) {
    return MyFactor(static_cast<float>(num.floorInt()));
}

void TryGetValueInArrayOverLast(std::span<const MyFactor> array, int32_t nIndex, MyFactor& value) {
    // Negative indices must go first, because the cast to size_t below would make them huge and
    // select the last value. With three values, index 7 reads entry 2.
    if (nIndex < 0)
        LogUtil::ErrorLog("can not get index " + std::to_string(nIndex) + " in array");
    else if (array.empty())
        LogUtil::ErrorLog("cannot get index " + std::to_string(nIndex) + " in a empty array");
    else
        value = array[std::min(static_cast<size_t>(nIndex), array.size() - 1)];
}

} // namespace client::Utils
