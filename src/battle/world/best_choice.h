#pragma once

#include "core/math/my_factor.h"

namespace client {

// The object with the least measure, and of equal ones the first.
template <typename T, typename Measure = MyFactor>
class BestChoice {
public:
    bool IsLess(Measure measure) const { return !m_Choice || measure < m_Measure; }
    void OfferLeast(T* object, Measure measure) {
        if (!IsLess(measure))
            return;
        m_Choice = object;
        m_Measure = measure;
    }
    T* Choice() const { return m_Choice; } // none without any offer

private:
    T* m_Choice = nullptr;
    Measure m_Measure{};
};

} // namespace client
