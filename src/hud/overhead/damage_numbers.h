#pragma once

#include "event/event_records.h"
#include "event/listening.h"
#include "ui/toolkit/copy_pool.h"

namespace client {

// What a blow takes, over whom it hit. In a crowd only the player's own blows and those against him count.
class DamageNumbers : public Component {
    CLIENT_COMPONENT(DamageNumbers, Component)
public:
    Ref<Node> m_HurtItem, m_CritHurtItem; // copied; their tweens let them rise and fade

    void Awake() override;
    void Update() override;

private:
    struct Number {
        Ref<Node> item;
        int32_t objId = -1, damage = 0;
        bool isCrit = false;
        Vector3 place; // stays where the blow fell
        float time = 0;
    };

    void Listen();
    void OnTribeDamage(const Events::TribeDamage& damage);
    void OnNpcDamage(const Events::NpcDamage& damage);
    void SetHurtItem(int32_t attackerId, int32_t objId, int32_t damage, bool isCrit);

    CopyPool m_Hurts, m_CritHurts;
    std::vector<Number> m_Shown;
    Listening m_Listening;
};

} // namespace client
