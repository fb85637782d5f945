#pragma once

#include "engine/math/curve.h"

namespace client {

// A number that differs from particle to particle and over time: "3", "2 ~ 4" for anything between, a curve,
// or two curves with "~" between them.
class ParticleValue {
public:
    ParticleValue(float constant = 0) : m_Low(constant), m_High(constant) {}
    ParticleValue(Curve low, Curve high) : m_Low(std::move(low)), m_High(std::move(high)) {}

    // `chance` runs from 0 to 1 and belongs to the particle.
    float At(float time, float chance) const {
        float low = m_Low.At(time);
        return (low + (m_High.At(time) - low) * chance) * m_Multiplier; // a constant stays exact
    }
    void Multiply(float factor) { m_Multiplier *= factor; }

private:
    Curve m_Low, m_High;
    float m_Multiplier = 1;
};

void ReadField(std::string_view text, ParticleValue& value); // throws FormatError

} // namespace client
