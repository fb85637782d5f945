/*
 * Builds the trigonometric tables at compile time and does the battle's transform, interpolation
 * and arc cosine in integers.
 */
#include "core/math/int_math.h"

namespace client {

namespace {

// Filled by the compiler, so they exist before any code runs.
constexpr auto MakeSinTable(int32_t shift) {
    std::array<int32_t, SinCosLookupTable::COUNT> table{};
    for (int32_t i = 0; i < SinCosLookupTable::COUNT; ++i) {
        // A shift of a quarter turn, 1024 steps, turns sine into cosine: entry 0 becomes the sine
        // of step 1024, 10000.
        double radians =
            ((i + shift) % SinCosLookupTable::COUNT) * (2 * PortableMath::PI / SinCosLookupTable::COUNT);
        table[i] = PortableMath::RoundToInt(SinCosLookupTable::FACTOR * PortableMath::Sin(radians));
    }
    return table;
}

constexpr auto MakeAcosTable() {
    // One entry more than COUNT, so both ends have their own: entry 0 is 31416 for -1, entry 1024
    // is 0 for 1.
    std::array<int32_t, AcosLookupTable::COUNT + 1> table{};
    for (int32_t i = 0; i <= AcosLookupTable::COUNT; ++i) {
        double cosine = static_cast<double>(i - AcosLookupTable::HALF_COUNT) / AcosLookupTable::HALF_COUNT;
        table[i] = PortableMath::RoundToInt(10000 * PortableMath::Acos(cosine));
    }
    return table;
}

} // namespace

constexpr std::array<int32_t, SinCosLookupTable::COUNT> SinCosLookupTable::sin_table = MakeSinTable(0);
constexpr std::array<int32_t, SinCosLookupTable::COUNT> SinCosLookupTable::cos_table =
    MakeSinTable(COUNT / 4);
constexpr std::array<int32_t, AcosLookupTable::COUNT + 1> AcosLookupTable::table = MakeAcosTable();

namespace IntMath {

MyInt3 Transform(MyInt3 point, MyInt3 axis_x, MyInt3 axis_y, MyInt3 axis_z, MyInt3 trans) {
    // Summed before dividing, so each component is rounded once: 1499 gives 1, 1500 gives 2.
    MyInt3 t = axis_x * point.x + axis_y * point.y + axis_z * point.z;
    return trans + MyInt3(Divide(t.x, 1000), Divide(t.y, 1000), Divide(t.z, 1000));
}

MyFactor Lerp(MyFactor src, MyFactor dest, MyFactor f) {
    // From 1/2 to 3/4 at 1/2, n is 8 + 2 = 10, and 10 / 2 over 8 gives 5/8.
    int64_t n = src.nom * dest.den * f.den + (src.den * dest.nom - src.nom * dest.den) * f.nom;
    return {Divide(n, f.den), src.den * dest.den};
}

MyFactor Acos(int64_t nom, int64_t den) {
    if (den == 0)
        return MyFactor::zero;
    // Entry 512 stands for cosine 0; 1/3 rounds to offset 171, entry 683.
    int32_t offset = static_cast<int32_t>(Divide(nom * AcosLookupTable::HALF_COUNT, den));
    int64_t index = Clamp(AcosLookupTable::HALF_COUNT + offset, 0, AcosLookupTable::COUNT);
    return {AcosLookupTable::table[index], 10000};
}

} // namespace IntMath

} // namespace client
