#pragma once

#include "core/math/my_int3.h"

#include <span>

// Angles, distances, random places and area tests.
//
// Operations on MyInt3, MyInt2 and MyFactor belong to the battle and are alike on every client: positions in
// thousandths of a world unit, distances in world units, angles in degrees. Those on floats serve mostly
// input and presentation, with angles in radians where nothing else is said. "Horizontal" leaves the height
// out.
namespace client::Utils {

inline constexpr float FULL_TURN = 6.2831855f;

float FormatAngle(float originAngle); // corrected by one turn at the most
bool IsSameFloat(float a, float b, float precision);
bool IsSameVector3(Vector3 a, Vector3 b, float precision);
float GetHorizontalDistance(Vector3 pos1, Vector3 pos2);
// Degrees from -180 to 180. The height counts; a vector without length makes no angle.
float CalculateHorizontalDegAngle(Vector3 pos1, Vector3 pos2);
// Lockstep commands carry the angle, so this is alike on every client too. Angle 0 lies along x, a quarter
// turn along z.
MyInt3 GetVec3ByAngle(float fAngle);

MyFactor GetDistance(MyInt3 pos1, MyInt3 pos2);
MyFactor GetHorizontalDistance(MyInt3 pos1, MyInt3 pos2);
MyFactor GetHorizontalSqrDistance(MyInt3 pos1, MyInt3 pos2);    // exact
int32_t GetHorizontalIntDistance(MyInt3 pos1, MyInt3 pos2);     // whole world units, rounded down
MyFactor CalculateHorizontalDegAngle(MyInt3 pos1, MyInt3 pos2); // from -180 to 180; the height counts
MyFactor CalculateHorizontalAbsDegAngle(MyInt3 pos1, MyInt3 pos2);

// These draw from the battle's SeedRandom. The directions are never zero.
MyInt2 GetRandomMyInt2PosExpectOrigin();
MyInt3 GetRandomMyInt3PosExpectOrigin();
// An offset whose length lies between the radii; `forward` is a unit direction.
MyInt3 GetRandomPosByCircle(MyInt3 forward, MyFactor innerRadius, MyFactor outRadius);

// Edges count as inside, and so does a target that stands on the origin.
bool CalculateIsTargetInCircle(MyInt3 originPos, MyInt3 targetPos, MyFactor fRadius);
// fAngles is the whole opening, centred on `forwardDir`.
bool CalculateIsTargetInSector(MyInt3 originPos, MyInt3 forwardDir, MyInt3 targetPos, MyFactor fRadius,
                               MyFactor fAngles);
// Reaches fLength ahead and fWidth to each side; `forwardDir` is a unit direction on the ground.
bool CalculateIsTargetInRecangle(MyInt3 originPos, MyInt3 forwardDir, MyInt3 targetPos, MyFactor fWidth,
                                 MyFactor fLength);

// Of the circle through both points on which they lie `angle` degrees apart.
MyFactor CalArcLength(MyInt3 v1, MyInt3 v2, MyFactor angle);

MyFactor GetSynchronizeNumber(MyFactor num); // the whole part
// An index past the end reads the last value. A negative one and an empty list leave `value` and log an
// error.
void TryGetValueInArrayOverLast(std::span<const MyFactor> array, int32_t nIndex, MyFactor& value);

} // namespace client::Utils
