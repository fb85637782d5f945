#pragma once

#include <cstdint>

namespace client {

// The battle's identifiers. Object ids and guids are for the battle's logic alone, which asks for them in the
// same order on every client. Main thread only.
class IDGenerator {
public:
    static int32_t GenerateObjID() { return ++m_lastObjID; }
    static uint64_t GenerateGuid() { return ++m_lastGuid; }
    // Negative, so that these never meet an object of the logic.
    static int32_t GeneratePreShowObjID() { return --m_lastPreShowObjID; }
    static int32_t GenerateObstacleID() { return ++m_lastObstacleID; }
    static int32_t GenerateSortingOrder() { return ++m_lastSortingOrder; }

    // Starts all over, when a battle has ended.
    static void CleanUp() {
        m_lastObjID = 64;
        m_lastPreShowObjID = 0;
        m_lastGuid = 1;
        m_lastObstacleID = 0;
        m_lastSortingOrder = 0;
    }

private:
    static inline int32_t m_lastObjID = 64;
    static inline int32_t m_lastPreShowObjID = 0;
    static inline uint64_t m_lastGuid = 1;
    static inline int32_t m_lastObstacleID = 0;
    static inline int32_t m_lastSortingOrder = 0;
};

} // namespace client
