#include "hud/opening/weapon_display.h"

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/math/general_random.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "ui/framework/ui_define.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(ShowMainWeaponLogic, IconSprite, NameLabel, EffectItem, EffectContainer, CoverEffect,
                        CoverStayEffect, WeaponObj, BgTweenAlpha, m_FlyTime)
CLIENT_COMPONENT_FIELDS(ShowFlyWeapon, m_FlyContainer, m_ChangeWeaponBtn, m_FlyEffectItem, m_FlyItem,
                        m_EffectFlash, m_PlayTween, m_FlyTime)

// ---- what flies

void WeaponFlight::Begin(Node* original, Node* parent, const Bezier& way, float delay, float time) {
    m_MyObj = Node::Copy(original, parent);
    m_MyObj->SetPosition(way.points[0]);
    m_MyObj->SetActive(true);
    m_MyBezier = way;
    m_RunTime = 0;
    m_DelayTime = delay;
    m_FlyTime = time;
}

bool WeaponFlight::Advance() {
    if (!IsOnItsWay())
        return false;
    m_RunTime += Clock::DeltaTime();
    const float part = std::min((m_RunTime - m_DelayTime) / m_FlyTime, 1.0f);
    if (part < 0)
        return false;
    m_MyObj->SetPosition(m_MyBezier.At(part));
    if (part < 1)
        return false;
    m_MyObj->Destroy();
    m_MyObj = nullptr;
    return true;
}

// ---- the main weapon

void ShowMainWeaponLogic::Listen() {
    m_Listening.To<&ShowMainWeaponLogic::CloseUI>(CCEventDefine::UI_CloseShowMainWeaponUI, this);
    m_Listening.To<&ShowMainWeaponLogic::CreatAndShowFlyEffect>(CCEventDefine::GM_CreatFlyEffect, this);
}

void ShowMainWeaponLogic::Start() {
    Utils::SetShown(CoverEffect, false);
    Utils::SetShown(CoverStayEffect, false);
    EffectItem->SetActive(false);
    ShowMainWeaponInfo();
}

void ShowMainWeaponLogic::CloseUI() {
    UIManager::CloseUI(UIDefine::ShowMainWeaponRoot);
}

void ShowMainWeaponLogic::ShowMainWeaponInfo() {
    const TribeChooseData* choice =
        CombatManager::Instance().GetTribeChooseDataContainer().GetMainPlayerTribeChooseData();
    if (choice == nullptr)
        return;
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(choice->GetPlayerMainWeaponTalentId(), 0);
    const Tab_TalentCardLevel* level =
        card ? TableManager::GetTalentCardLevelByID(card->GetLvAttrbyIndex(0), 0) : nullptr;
    if (card != nullptr)
        NameLabel->SetText(TextHelper::GetStrDicByID(card->Name));
    if (level != nullptr)
        IconSprite->SetSpriteName(level->Icon);
    StartRoutine(ShowCover());
}

Routine ShowMainWeaponLogic::ShowCover() {
    constexpr int32_t REVEAL = 2; // the tweens' group
    co_await Seconds(2);
    Utils::SetShown(CoverEffect, true);
    co_await Seconds(2.5f);
    for (Tweener* tween : WeaponObj->GetComponentsBelow<Tweener>(true)) {
        if (tween->m_TweenGroup == REVEAL)
            tween->PlayForward();
    }
    Utils::SetShown(CoverStayEffect, true);
    CreatAndShowFlyEffect();
}

// A little bent, each time otherwise.
void ShowMainWeaponLogic::CreatAndShowFlyEffect() {
    const Node* bar = UIManager::Instance() ? UIManager::Instance()->GetUIObjByPath("SkillBarRoot") : nullptr;
    const Node* button = bar ? bar->Find("Right/MainWeapon") : nullptr;
    const Vector3 start = EffectItem->Position(), target = button ? button->Position() : start;
    const float distance = Length(target - start);
    const Vector3 bend = start + Vector3{GeneralRandom::Range(0.1f, 0.3f) * distance,
                                         GeneralRandom::Range(0.0f, 0.05f) * distance, 0};
    m_FlyEffect.Begin(EffectItem, EffectContainer, {{start, bend, bend, target}}, 1, m_FlyTime);
}

void ShowMainWeaponLogic::Update() {
    if (m_FlyEffect.IsOnItsWay() && m_FlyEffect.HasSetOut()) {
        Utils::SetShown(CoverStayEffect, false);
        if (BgTweenAlpha && !BgTweenAlpha->IsEnabled() && BgTweenAlpha->Factor() == 0)
            BgTweenAlpha->PlayForward();
    }
    if (m_FlyEffect.Advance()) {
        CCEventDefine::UI_ActiveMainWeapon.Enqueue();
        CloseUI();
    }
}

// ---- second weapons

void ShowFlyWeapon::Awake() {
    Utils::SetShown(m_EffectFlash, false);
    m_FlyItem->SetActive(false);
    m_FlyEffectItem->SetActive(false);
    m_Listening.To<&ShowFlyWeapon::OnShowWeaponFlyEffect>(CCEventDefine::UI_ShowWeaponFlyEffect, this);
}

void ShowFlyWeapon::OnShowWeaponFlyEffect(int32_t cardId) {
    if (cardId < 1)
        return;
    m_TalendIdQue.push_back(cardId);
    QueueTalentEffect();
}

void ShowFlyWeapon::QueueTalentEffect() {
    while (!m_ShowNewTalent && !m_TalendIdQue.empty()) {
        const Tab_TalentCard* card = TableManager::GetTalentCardByID(m_TalendIdQue.front(), 0);
        m_TalendIdQue.pop_front();
        if (card == nullptr)
            continue;
        m_ShowNewTalent = true;
        for (const Node* item : {m_FlyItem.Get(), m_FlyEffectItem.Get()}) {
            if (const Node* icon = item->Find("Icon"))
                icon->GetComponent<UISprite>()->SetSpriteName(card->SkillIcon);
        }
        m_FlyItem->SetActive(true);
        if (m_PlayTween)
            m_PlayTween->PlayForward();
        StartRoutine(Present());
    }
}

Routine ShowFlyWeapon::Present() {
    co_await Seconds(0.8f);
    Utils::SetShown(m_EffectFlash, true);
    co_await Seconds(2.1f);
    m_FlyItem->SetActive(false);
    const Vector3 start = m_FlyEffectItem->Position(), target = m_ChangeWeaponBtn->Position(),
                  middle = m_FlyContainer->Position();
    m_FlyEffect.Begin(m_FlyEffectItem, m_FlyContainer, {{start, middle, middle, target}}, 0.5f, m_FlyTime);
}

void ShowFlyWeapon::Update() {
    if (m_FlyEffect.Advance())
        FinishFly();
}

void ShowFlyWeapon::FinishFly() {
    m_ShowNewTalent = false;
    Utils::SetShown(m_EffectFlash, false);
    if (Node* arrival = m_ChangeWeaponBtn->Find("UI_CD")) {
        arrival->SetActive(false);
        arrival->SetActive(true);
    }
    QueueTalentEffect();
}

} // namespace client
