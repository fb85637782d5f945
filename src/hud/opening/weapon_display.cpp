/*
 * Presents the player's weapons around a battle's opening and moves small icons to their buttons.
 * WeaponFlight moves one copy along a curve, and its owners call Advance each frame and act on the
 * single true it gives at the landing. ShowMainWeaponLogic names the weapons during the count and
 * reports the main weapon as active when its flight lands or the battle runs. ShowFlyWeapon shows
 * new second weapons one after another, with a queue and a flag that stays set from the first
 * display until the landing.
 */
#include "hud/opening/weapon_display.h"

#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "config/tables/tab_talent_card.h"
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

CLIENT_COMPONENT_FIELDS(ShowMainWeaponLogic, NameLabel, SecondNameLabel, EffectItem, EffectContainer,
                        WeaponObj, SecondWeaponObj, m_FlyTime)
CLIENT_COMPONENT_FIELDS(SlidesInWithBattle, m_Way)
CLIENT_COMPONENT_FIELDS(ShowFlyWeapon, m_FlyContainer, m_ChangeWeaponBtn, m_FlyEffectItem, m_FlyItem,
                        m_EffectFlash, m_PlayTween, m_FlyTime)

// ---- what flies

void WeaponFlight::Begin(Node* original, Node* parent, const Bezier& way, float delay, float time) {
    // The copy is visible at the first point during the whole delay, and the original stays as it
    // is.
    m_MyObj = Node::Copy(original, parent);
    m_MyObj->SetPosition(way.points[0]);
    m_MyObj->SetActive(true);
    m_MyBezier = way;
    m_RunTime = 0;
    m_DelayTime = delay;
    m_FlyTime = time;
}

// Gives true once, in the frame of the landing, and false while waiting, flying or idle.
bool WeaponFlight::Advance() {
    if (!IsOnItsWay())
        return false;
    m_RunTime += Clock::DeltaTime();
    // With a delay of 1 and a flight of 0.5 seconds, a run time of 1.25 gives 0.5, halfway. Below
    // 0 the delay still runs, and the cap at 1 keeps a long frame from overshooting the target.
    const float part = std::min((m_RunTime - m_DelayTime) / m_FlyTime, 1.0f);
    if (part < 0)
        return false;
    m_MyObj->SetPosition(m_MyBezier.At(part));
    if (part < 1)
        return false;
    End();
    return true;
}

// May be called with nothing in flight, as Forget does.
void WeaponFlight::End() {
    if (m_MyObj)
        m_MyObj->Destroy();
    m_MyObj = nullptr;
}

// ---- the main weapon

static constexpr float NAMED_SCALE = 1.14f; // of the button

void ShowMainWeaponLogic::Awake() {
    m_Listening.To<&ShowMainWeaponLogic::CloseUI>(CCEventDefine::UI_CloseShowMainWeaponUI, this);
    m_Listening.To<&ShowMainWeaponLogic::CreatAndShowFlyEffect>(CCEventDefine::GM_CreatFlyEffect, this);
    m_Listening.To<&ShowMainWeaponLogic::OnCount>(CCEventDefine::ShowCombatOpenTip, this);
}

void ShowMainWeaponLogic::Start() {
    EffectItem->SetActive(false);
    Name(1);
}

void ShowMainWeaponLogic::ShowName(UILabel* label, int32_t cardId) {
    const Tab_TalentCard* card = TableManager::GetTalentCardByID(cardId, 0);
    label->SetText(card ? TextHelper::GetStrDicByID(card->Name) : "");
}

// Each for a second, and at rest in the last one.
void ShowMainWeaponLogic::OnCount(const Events::CombatOpen& count) {
    // The text "2" names the second weapon and "1" names none. Other texts name none if they have
    // a close time, and else the main weapon.
    Name(count.Text == "2" ? 2 : count.Text == "1" || count.CloseTime > 0 ? 0 : 1);
}

// 1 names the main weapon, 2 the second, and 0 neither. Both buttons are set each time, so the one
// named before goes back to its normal size.
void ShowMainWeaponLogic::Name(int32_t weapon) {
    const TribeChooseData* choice =
        CombatManager::Instance().GetTribeChooseDataContainer().GetMainPlayerTribeChooseData();
    const TalentLogic* talents = TalentLogic::OfPlayer();
    ShowName(NameLabel, choice ? choice->GetPlayerMainWeaponTalentId() : -1);
    ShowName(SecondNameLabel, talents ? talents->GetCurEquipedTalentCardId() : -1);
    const Node* bar = UIManager::Instance() ? UIManager::Instance()->GetUIObjByPath("SkillBarRoot") : nullptr;
    const auto name = [&](const char* path, bool isNamed, const UILabel* label, Node* words) {
        Node* button = bar ? bar->Find(path) : nullptr;
        // A button scaled to 0 is left alone, because setting its scale here would make it visible
        // again. Its words are hidden with it, as are words without text.
        const bool isHidden = button && button->LocalScale().x == 0; // by a lesson
        if (button && !isHidden)
            button->SetLocalScale(ONES * (isNamed ? NAMED_SCALE : 1));
        Utils::SetShown(words, isNamed && !isHidden && !label->GetText().empty());
    };
    name("Right/MainWeapon", weapon == 1, NameLabel, WeaponObj);
    name("Right/SubWeapon", weapon == 2, SecondNameLabel, SecondWeaponObj);
}

void ShowMainWeaponLogic::CloseUI() {
    Name(0);
    UIManager::CloseUI(UIDefine::ShowMainWeaponRoot);
}

// A little bent, each time otherwise.
void ShowMainWeaponLogic::CreatAndShowFlyEffect() {
    const Node* bar = UIManager::Instance() ? UIManager::Instance()->GetUIObjByPath("SkillBarRoot") : nullptr;
    const Node* button = bar ? bar->Find("Right/MainWeapon") : nullptr;
    // Without the button the target is the start: the copy stays where it is but still lands, so
    // Update goes on as usual.
    const Vector3 start = EffectItem->Position(), target = button ? button->Position() : start;
    const float distance = Length(target - start);
    // Over a distance of 100 the bend lies 10 to 30 to the right of the start and 0 to 5 above it.
    // It serves as both inner points of the curve.
    const Vector3 bend = start + Vector3{GeneralRandom::Range(0.1f, 0.3f) * distance,
                                         GeneralRandom::Range(0.0f, 0.05f) * distance, 0};
    m_FlyEffect.Begin(EffectItem, EffectContainer, {{start, bend, bend, target}}, 1, m_FlyTime);
}

// The weapon can be used from the first moment on.
void ShowMainWeaponLogic::Update() {
    // Advance stands first so that the flight is moved in each frame, whatever the battle's
    // status.
    if (!m_FlyEffect.Advance() && !CombatUtil::IsStatusOpen())
        return;
    CCEventDefine::UI_ActiveMainWeapon.Enqueue();
    CloseUI();
}

// ---- what comes when it opens

void SlidesInWithBattle::Awake() {
    m_Anchor = GetComponent<UIAnchor>();
    // The offset set in the layout is the final place, and m_Way is how far from it the part
    // begins. In a battle that already runs it is there at once.
    m_Place = m_Anchor->m_Offset.x;
    m_Part = CombatUtil::IsStatusOpen() ? 1 : 0;
    m_Anchor->m_Offset.x = m_Place + m_Way * (1 - m_Part);
}

void SlidesInWithBattle::Update() {
    constexpr float TIME = 0.25f; // seconds
    // Once begun, the slide goes on to its end without asking for the status again.
    if (m_Part >= 1 || (m_Part == 0 && !CombatUtil::IsStatusOpen()))
        return;
    m_Part = std::min(m_Part + Clock::DeltaTime() / TIME, 1.0f);
    // The square makes it slow down on arrival: with a way of 200 it is 200 off at first, 50 at
    // half time and 0 at the end.
    m_Anchor->m_Offset.x = m_Place + m_Way * (1 - m_Part) * (1 - m_Part);
}

// ---- second weapons

void ShowFlyWeapon::Awake() {
    Utils::SetShown(m_EffectFlash, false);
    m_FlyItem->SetActive(false);
    m_FlyEffectItem->SetActive(false);
    m_Listening.To<&ShowFlyWeapon::OnShowWeaponFlyEffect>(CCEventDefine::UI_ShowWeaponFlyEffect, this);
    m_Listening.To<&ShowFlyWeapon::Forget>(CCEventDefine::UI_MainPlayerDie, this);
}

// Stopping Present or the flight means that FinishFly won't come, so the flag is cleared here.
// Left set, it would block all later weapons.
void ShowFlyWeapon::Forget() {
    StopAllRoutines();
    m_TalendIdQue.clear();
    m_ShowNewTalent = false;
    m_FlyEffect.End();
    Utils::SetShown(m_EffectFlash, false);
    Utils::SetShown(m_FlyItem, false);
}

void ShowFlyWeapon::OnShowWeaponFlyEffect(int32_t cardId) {
    // What he brings along is named at its button, and nothing is shown once the battle's panels have gone.
    if (cardId < 1 || !CombatUtil::IsStatusOpen() || !GetNode()->IsActive())
        return;
    m_TalendIdQue.push_back(cardId);
    QueueTalentEffect();
}

void ShowFlyWeapon::QueueTalentEffect() {
    // Unknown cards are dropped and the next is tried. The first known one sets the flag, which
    // ends the loop until FinishFly calls again.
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

// The item stands for 2.9 seconds, with the flash from 0.8 on. The flying copy then waits another
// 0.5 and passes by the container's place, which pulls the curve twice.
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
    // The flag must fall before the queue is asked again, or the next weapon would never start.
    m_ShowNewTalent = false;
    Utils::SetShown(m_EffectFlash, false);
    // Switching it off and on starts the effect anew, even if it was still active from the last
    // arrival.
    if (Node* arrival = m_ChangeWeaponBtn->Find("UI_CD")) {
        arrival->SetActive(false);
        arrival->SetActive(true);
    }
    QueueTalentEffect();
}

} // namespace client
