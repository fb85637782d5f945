/*
 * Boils the battle's state down to one hash for each field of each kind. BeginKind opens a kind,
 * after which the objects report their members to OnMember, and objects of the same kind mix their
 * values into the same entries. The result lives in m_Fields, which the next read clears. Total
 * folds such a list into a single number.
 */
#include "battle/battle_hash.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj.h"
#include "battle/objects/obj_manager.h"
#include "core/math/seed_random.h"
#include "core/singleton.h"

namespace client {

const std::vector<BattleHash::FieldHash>& BattleHash::Read() {
    m_Fields.clear();
    BeginKind("Combat");
    ReadRandomSource();
    CombatManager::Instance().ReadState(*this);
    SceneLogicManager::Instance().ReadState(*this);
    for (int32_t type = 0; type < static_cast<int32_t>(ObjType::MAX); ++type)
        ReadKind(static_cast<ObjType>(type));
    return m_Fields;
}

const std::vector<BattleHash::FieldHash>& BattleHash::ReadTribes() {
    m_Fields.clear();
    BeginKind("Combat");
    ReadRandomSource();
    ReadKind(ObjType::OBJ_TRIBE);
    return m_Fields;
}

// One draw more or less shows at once, long before anything else goes another way.
void BattleHash::ReadRandomSource() {
    // A copy, so that this draw doesn't move the battle's own generator on.
    SeedRandom random = *Singleton<SeedRandom>::GetInstance();
    OnMember("SeedRandom", static_cast<uint64_t>(random.Range(0, INT32_MAX)));
}

void BattleHash::BeginKind(std::string_view name) {
    m_Kind = name;
    m_First = m_Next = m_Fields.size();
    m_Places.clear();
}

void BattleHash::ReadKind(ObjType type) {
    const ObjDic* objects = ObjManager::Instance().GetObjDicByType(type);
    if (!objects || ObjManager::GetConvertObjType(type) != type)
        return; // both kinds of player are among the tribes
    BeginKind(EnumName(type));
    for (const auto& [objId, obj] : *objects) {
        // Each object starts over at the kind's first field, since it is likely to report the same
        // fields in the same order.
        m_Next = m_First;
        if (obj->IsValid())
            obj->ReadState(*this);
    }
}

void BattleHash::OnMember(std::string_view name, uint64_t value) {
    // Compares where the names lie and not their text, which is cheap. A wrong guess costs only
    // the lookup in Find.
    const bool isNext = m_Next < m_Fields.size() && m_Fields[m_Next].field.data() == name.data();
    const size_t at = isNext ? m_Next : Find(name);
    m_Fields[at].hash = Mix(m_Fields[at].hash, value);
    m_Next = at + 1;
}

size_t BattleHash::Find(std::string_view name) {
    // Keyed by address, so names must stay where they are while they are in use. Equal text at a
    // second address is found by the search below and shares the entry.
    const auto [place, isNew] = m_Places.try_emplace(name.data(), m_Fields.size());
    if (isNew) {
        const auto found = std::find_if(m_Fields.begin() + static_cast<ptrdiff_t>(m_First), m_Fields.end(),
                                        [name](const FieldHash& field) { return field.field == name; });
        place->second = static_cast<size_t>(found - m_Fields.begin());
        if (found == m_Fields.end())
            m_Fields.push_back({m_Kind, name, 0});
    }
    return place->second;
}

uint64_t BattleHash::Total(const std::vector<FieldHash>& fields) {
    uint64_t total = 0;
    for (const FieldHash& field : fields) {
        if (field.hash == 0)
            continue;
        uint64_t name = 0;
        for (std::string_view part : {field.kind, field.field})
            for (char letter : part)
                name = Mix(name, static_cast<uint64_t>(letter));
        // Adding makes the order of the fields irrelevant, and the unsigned sum may wrap. The name
        // is mixed in so that equal hashes of different fields count differently.
        total += Mix(name, field.hash);
    }
    return total;
}

} // namespace client
