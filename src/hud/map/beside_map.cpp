/*
 * Each frame the anchor gets m_Offset while the big map is open, otherwise the offset Awake found
 * there.
 */
#include "hud/map/beside_map.h"

#include "hud/map/little_map_logic.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BesideMap, m_Offset)

void BesideMap::Awake() {
    m_Anchor = GetComponent<UIAnchor>();
    m_Usual = m_Anchor->m_Offset;
}

void BesideMap::Update() {
    m_Anchor->m_Offset = LittleMapLogic::IsBigMapOpen() ? m_Offset : m_Usual;
}

} // namespace client
