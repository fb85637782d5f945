#pragma once

#include "engine/math/vector.h"

namespace client {

// A value on its way to another: fast at first, slow at the end. Who holds it moves it on; a copy goes on
// from where the original stood.
template <typename V>
class Glide {
public:
    Glide() = default;
    explicit Glide(V value) : m_From(value), m_To(value) {}

    V Value() const {
        const float left = 1 - (m_Length > 0 ? m_Passed / m_Length : 1);
        return left <= 0 ? m_To : m_To + (m_From - m_To) * (left * left);
    }
    void MoveTo(V target, float seconds) {
        m_From = Value();
        m_To = target;
        m_Length = seconds;
        m_Passed = 0;
    }
    void Step(float seconds) { m_Passed = m_Passed + seconds < m_Length ? m_Passed + seconds : m_Length; }

private:
    V m_From{}, m_To{};
    float m_Length = 0, m_Passed = 0; // seconds
};

} // namespace client
