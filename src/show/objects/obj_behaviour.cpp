/*
 * Ties an object of the battle to the node that shows it. A table says which kinds of object get
 * which show components; Init fills the slots from it, and Update drives them each frame with what
 * it reads from the battle object. Every 30th frame the distance to the camera's focus is
 * measured, and the flags set then decide how much is done for the object until the next time.
 * Visibility is the sum of several separate wishes, which SetVisible brings together. Since nodes
 * are used again, CleanUp runs both before and after each use, and Release works through the parts
 * before it drops them.
 */
#include "show/objects/obj_behaviour.h"

#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_energy_point.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "config/rows/animation_id.h"
#include "config/rows/effect_id.h"
#include "config/rows/model_id.h"
#include "config/rows/unit_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/tab_weapon_in_hand.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/pooled_tool.h"
#include "engine/assets/resource_manager.h"
#include "show/objects/anim_component.h"
#include "show/objects/apperceive_controller.h"
#include "show/objects/buff_circle.h"
#include "show/objects/effect_component.h"
#include "show/objects/light_progress.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/objects/pedestal_light.h"
#include "show/objects/pre_move_trail_component.h"
#include "show/objects/range_effect.h"
#include "show/objects/trans_component.h"
#include "show/objects/tribe_rings.h"
#include "show/shown_scene.h"
#include "show/side_look.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ObjBehaviour)

namespace {

// Dearer work is done once in this many frames. See UpdateOptimizeData.
constexpr int32_t EVALUATION_FRAMES = 30;
constexpr float HAND_IS_EMPTY = 0.6f; // seconds, as is the next
constexpr float WHITE_TIME = 0.09f;
constexpr float WAKES_AT = 6;     // how near a tribe may come to a beast that sleeps
constexpr int32_t SUN_LIGHTS = 9; // around an energy point, one on each of its stones
constexpr float SUN_LIGHTS_RADIUS = 2.12f;
constexpr float HELD_HEIGHT = 0.5f; // at which a weapon is carried that will fly

// One bit for each type: a type with the value 3 gives 1 << 3 = 8. Values have to stay below 32,
// since a wider shift of a 32-bit number is undefined.
constexpr uint32_t Kinds(std::initializer_list<ObjType> types) {
    uint32_t bits = 0;
    for (ObjType type : types)
        bits |= 1u << static_cast<uint32_t>(type);
    return bits;
}

// A row of the table below: the slot a part goes into, a mask from Kinds of the types that have
// it, and how to make one.
struct PartRule {
    ShowPart part;
    uint32_t kinds;
    IObjShowComponent* (*create)();
};
template <typename T>
constexpr PartRule Part(uint32_t kinds) {
    // Slot and class both come from T, so a row can't put a component into another one's slot.
    return {T::PART, kinds, []() -> IObjShowComponent* { return PooledTool::Create<T>(); }};
}

// All bits set, so a type that is added later has these parts too unless it is taken out.
constexpr uint32_t ALL = ~0u;

// Which objects have which part. They are set up in this order, and dropped in the order of ShowPart.
constexpr PartRule PARTS[] = {
    Part<PreMoveTrailComponent>(Kinds({ObjType::OBJ_MAIN_PLAYER})),
    Part<ModelComponent>(ALL),
    Part<AnimComponent>(ALL &
                        ~Kinds({ObjType::OBJ_PEDESTAL, ObjType::OBJ_RES_BUILDING, ObjType::OBJ_SCENE_BLOCK,
                                ObjType::OBJ_SCENE_MODEL, ObjType::OBJ_GRASS})),
    Part<TransComponent>(ALL),
    Part<EffectComponent>(ALL),
    Part<BuffCircle>(Kinds({ObjType::OBJ_MAIN_PLAYER, ObjType::OBJ_OTHER_PLAYER, ObjType::OBJ_NPC})),
    Part<PedestalLight>(Kinds({ObjType::OBJ_PEDESTAL})),
    Part<RangeEffect>(Kinds(
        {ObjType::OBJ_RES_HEAP, ObjType::OBJ_GRAVE, ObjType::OBJ_ALTAR, ObjType::OBJ_TALENT_CARD_ITEM})),
    Part<ApperceiveController>(Kinds({ObjType::OBJ_MAIN_PLAYER})),
    Part<LightProgress>(Kinds({ObjType::OBJ_ENERGY_POINT})),
};

} // namespace

// Back to the state of a node nobody has used. The waiting calls go first, since they would
// otherwise open a hand or show a model for the next object.
void ObjBehaviour::CleanUp() {
    CancelCalls<&ObjBehaviour::EnableShow>();
    CancelCalls<&ObjBehaviour::OpenHand>();
    CancelCalls<&ObjBehaviour::FillHand>();
    CancelCalls<&ObjBehaviour::EndAim>();
    m_OwnerObj = nullptr;
    m_Info = {};
    m_IsPreShow = false;
    // Begins as near and visible, so a new object is updated in full until its distance has first
    // been measured.
    m_IsEnableShow = m_IsVisiable = true;
    m_bIsCurNeedUpdateTrans = m_bIsCurNeedUpdateEffect = true;
    m_bIsCurNeedUpdateInLittleMap = false;
    m_IsEvaluationFrame = true;
    m_FrameCounter = 0;
    // Neutral stands for no ring at the feet yet, so the first real side counts as a change in
    // ShowSide.
    m_ShownSide = ForceType::NEUTRAL;
    m_IsInHands = m_IsAiming = false;
    m_DressedCount = 0;
    // No frame has this number, so the first blow is always shown.
    m_StruckFrame = -1;
}

void ObjBehaviour::Init(Obj* ownerObj, const Info& info) {
    CleanUp();
    m_Info = info;
    m_OwnerObj = ownerObj;
    // Without an object this is only a preview, and the type and model are those the caller put
    // into info.
    m_IsPreShow = !ownerObj;
    if (ownerObj) {
        // With an object its own values win over the caller's. This must be done before the parts
        // are made, because CreatePart chooses by this type.
        m_Info.ObjType = ownerObj->GetObjType();
        m_Info.OwnerObjIdofOwner = ownerObj->OwnerObjID();
        m_Info.BaseAttrId = ownerObj->BaseAttrID();
        m_Info.ModelID = ownerObj->LogicModelID();
    }
    // Goes through the table in its order, and CreatePart leaves out what this type doesn't have.
    for (const PartRule& rule : PARTS)
        CreatePart(rule.part);
    // From here on the parts are used, so all of them have to exist by now.
    if (IsTribeType()) {
        PlayTribeEffect();
        ShowAtFeet(ObjBehaviourManager::Instance().IsEnableShowTribeModel());
    }
    if (IsMerType())
        ShowSide();
    if (m_Info.ObjType == ObjType::OBJ_SUMMONED)
        ShowCarried();
    if (auto* lights = Get<LightProgress>())
        lights->InitProgress(EffectId::SUN_DARK, EffectId::SUN_LIT, -1, SUN_LIGHTS, SUN_LIGHTS_RADIUS, 0);
    // Puts the node in its place right away instead of at the first Update.
    UpdateTransformComponent();
}

void ObjBehaviour::PlayTribeEffect() {
    auto* effects = Get<EffectComponent>();
    if (!m_OwnerObj || effects == nullptr)
        return;
    if (const Tab_ObjTribeBaseAttr* row = TableManager::GetObjTribeBaseAttrByID(m_Info.BaseAttrId, 0)) {
        const ForceType force = m_OwnerObj->GetForceType();
        const bool isEachAgainstAll = CombatManager::Instance().IsMeleeCombat();
        // When each fights against all, friends too are shown with the enemy's ring.
        const SideLook& look =
            SideLook::Of(force == ForceType::FRIEND && isEachAgainstAll ? ForceType::ENEMY : force);
        // The look holds a pointer to a member, which picks the column of the tribe's row where
        // the effect for that side stands.
        effects->PlayEffect(row->*look.BandRing, PlayEffectDelegate::Of<&ObjBehaviour::ColorRing>(this));
    }
    if (TribeRings* rings = effects->Rings())
        rings->InitRingMesh();
}

void ObjBehaviour::CreatePart(ShowPart part) {
    // The result of find is used without a check, so each part asked for needs a row in PARTS.
    if (std::ranges::find(PARTS, part, &PartRule::part)->kinds & Kinds({m_Info.ObjType}))
        AddPart(part);
}

// Makes the part whatever the object's type is; the check of the type is in CreatePart. The new
// part is put into its slot before its Init runs, so whatever Init sets off can already find it.
void ObjBehaviour::AddPart(ShowPart part) {
    const PartRule* rule = std::ranges::find(PARTS, part, &PartRule::part);
    IObjShowComponent*& slot = m_Parts[static_cast<size_t>(part)];
    PooledTool::Drop(slot); // a model that is there already has brought its animation
    slot = rule->create();
    slot->Init(this);
}

void ObjBehaviour::DropParts() {
    for (IObjShowComponent*& part : m_Parts)
        PooledTool::Drop(part);
}

void ObjBehaviour::ReloadAnimComponent() {
    // Dropped here although AddPart would do so too, because CreatePart does nothing for types
    // that have no animation.
    PooledTool::Drop(m_Parts[static_cast<size_t>(ShowPart::ANIM)]);
    CreatePart(ShowPart::ANIM);
}

void ObjBehaviour::Release() {
    // This and the next line reach the model and the effects through the parts, so they must come
    // before DropParts.
    SetVisible(true); // the next user gets it so
    ShowAtFeet(true);
    DropParts();
    CleanUp();
    ResourceManager::DestroyResource(GetNode());
}

// With its scene, when nobody gave it back.
void ObjBehaviour::OnDestroy() {
    DropParts();
}

// Only companions and graves have clothes. Null means there is no such object behind this node,
// which also holds for a preview. Otherwise the pointer leads to the object's own list and mustn't
// be kept longer than the object.
const std::vector<int32_t>* ObjBehaviour::GetClothes() const {
    if (IsMerType()) {
        const auto* mercenary = dynamic_cast<const Obj_Mercenary*>(OwnerObj());
        return mercenary ? &mercenary->Clothes() : nullptr;
    }
    const auto* grave = dynamic_cast<const Obj_Grave*>(OwnerObj());
    return grave ? &grave->Clothes() : nullptr;
}

// ---- each frame

void ObjBehaviour::Update() {
    // Comes first because nearly all that follows reads the flags it sets.
    UpdateOptimizeData();
    UpdateTransformComponent();
    // Asks for the type in m_Info and not for the object, so that a preview is animated too.
    if (IsMerType() || m_Info.ObjType == ObjType::OBJ_SUMMONED || m_Info.ObjType == ObjType::OBJ_NPC ||
        m_Info.ObjType == ObjType::OBJ_MAIN_PLAYER) { // what is shown of the last ahead of its turn
        if (auto* anim = Get<AnimComponent>())
            anim->Update();
    }
    // The part isn't checked for null: PARTS gives one to each energy point.
    if (const auto* point = ObjCast<Obj_EnergyPoint>(OwnerObj()); point && m_IsEvaluationFrame)
        Get<LightProgress>()->UpdateProgress(point->CurFillPercent());
    if (m_Info.ObjType == ObjType::OBJ_NPC && m_IsEvaluationFrame)
        LetBeastSleep();
    if (IsMerType() && m_bIsCurNeedUpdateEffect)
        ShowSide();
    if (m_Info.ObjType == ObjType::OBJ_SUMMONED)
        ShowCarried();
    if (IsTribeType()) {
        DressBand();
        WarnOfAim();
        for (ShowPart part : {ShowPart::BUFF_CIRCLE, ShowPart::APPERCEIVE, ShowPart::EFFECT}) {
            if (IObjShowComponent* component = m_Parts[static_cast<size_t>(part)])
                component->Update();
        }
    }
}

// By clothes, and by a ring at the feet of who is on them.
void ObjBehaviour::ShowSide() {
    // Companions who are down count as neutral. They lose their ring, but their clothes keep the
    // colours of their last side.
    const auto* companion = ObjCast<Obj_Mercenary>(OwnerObj());
    const bool isUp = companion && companion->IsOnValidCalTargetState();
    const ForceType side = isUp ? companion->GetForceType() : ForceType::NEUTRAL;
    auto* effects = Get<EffectComponent>();
    auto* model = Get<ModelComponent>();
    // Those out of sight have time: all at once would take long.
    if (side == m_ShownSide || effects == nullptr || model == nullptr || !effects->IsVisible() ||
        ShownScene::Current().IsFar(GetNode()->Position()))
        return;
    if (isUp)
        model->Look<&ModelMaterial::SetSideColors>(side);
    // The exchange stores the new side and returns the old one, whose ring is stopped. From enemy
    // to neutral, for example, the enemy's ring stops and none follows.
    effects->StopEffect(SideLook::Of(std::exchange(m_ShownSide, side)).FootRing, true);
    if (side != ForceType::NEUTRAL)
        effects->PlayEffect(SideLook::Of(side).FootRing,
                            PlayEffectDelegate::Of<&ObjBehaviour::ColorRing>(this));
}

// Foes have one for all, and each team its colour. Another team may have used it before.
void ObjBehaviour::ColorRing(Node* effect) {
    // Runs as a callback of PlayEffect, so it counts on neither the node nor the object being
    // there.
    if (effect == nullptr || !m_OwnerObj || m_OwnerObj->GetForceType() != ForceType::ENEMY)
        return;
    const Color color = SideLook::ColorOf(ForceType::ENEMY, m_OwnerObj->GetTeamType());
    for (RingMesh* ring : effect->GetComponentsBelow<RingMesh>(true))
        if (ring->SharedMaterials()[0]->GetColor("_Color") != color)
            ring->Materials()[0]->SetColor("_Color", color);
}

// What will fly is in people's hands until then. What will be set down shows where already.
void ObjBehaviour::ShowCarried() {
    const auto* unit = ObjCast<Obj_Summoned>(OwnerObj());
    const bool isCarried = unit && unit->IsInHands() && unit->Row();
    // A thing flies when it starts at a height of 0.5 or more, or when it comes from the main
    // weapon. Only such a thing is hidden while it is carried.
    const bool flies = isCarried && (unit->Row()->LogicOffsetY >= HELD_HEIGHT ||
                                     unit->SumSlotType() == SummonSlotType::SKILL_MAIN_WEAPON);
    // Acts on a change only. SetVisible gets the same wish as before and works out the result anew
    // with m_IsInHands.
    if (std::exchange(m_IsInHands, flies) != flies)
        SetVisible(m_IsVisiable);
}

// All carry the tribe's main weapon. Whoever is first wears its crown; when he falls, the next one takes it.
// Whoever joins is dressed at once, all else is looked after now and then.
void ObjBehaviour::DressBand() {
    const auto* tribe = ObjCast<Obj_Tribe>(OwnerObj());
    // The count holds those whose model was there to be dressed. With five in the band and four
    // models loaded, 4 and 5 differ, so it tries again each frame until the fifth is there.
    if (!tribe || !tribe->ObjTribeBaseAttr() || !tribe->ObjTalentLogic() ||
        (!m_IsEvaluationFrame && m_DressedCount == tribe->MercenaryIDList().size()))
        return;
    m_DressedCount = 0;
    const Tab_WeaponInHand* inHand = nullptr;
    for (const auto& [slot, weapon] : tribe->ObjTalentLogic()->WeaponTalentDataDic()) {
        if (weapon.IsValid() && weapon.IsMainWeapon())
            inHand = TableManager::GetWeaponInHandByID(weapon.TabTalentCardId(), 0);
    }
    // Types count from 1, so type 1 has the first crown and type 3 the one two further on.
    int32_t crown = ModelId::FIRST_CROWN + tribe->ObjTribeBaseAttr()->Type - 1;
    for (int32_t objId : tribe->MercenaryIDList()) {
        const ObjBehaviour* behaviour = ObjBehaviourManager::Instance().GetLogicObjBehaviour(objId);
        if (auto* model = behaviour ? behaviour->Get<ModelComponent>() : nullptr) {
            // The exchange gives the crown to the first companion with a model and -1 to all after
            // him. One whose model isn't there yet is passed over and doesn't use it up.
            model->Wear(ModelComponent::WornOn::HEAD, std::exchange(crown, -1));
            model->Wear(ModelComponent::WornOn::HAND, inHand ? inHand->HandModelId : -1);
            ++m_DressedCount;
        }
    }
}

void ObjBehaviour::WarnOfAim() {
    constexpr int32_t WARNING = 3;        // of the stage's parameters: what warns of the strike itself
    constexpr float UNTIL_STRIKE = 0.15f; // seconds from letting go until that shows
    const auto* tribe = ObjCast<Obj_Tribe>(OwnerObj());
    // Each step of this chain may give null and ends it, so a tribe that is too far away counts as
    // not aiming.
    const SkillLogic_Tribe* skills = tribe && m_bIsCurNeedUpdateTrans ? tribe->ObjSkillLogic() : nullptr;
    const SkillAction* aimed = skills ? skills->GetPrepareSkillAction() : nullptr;
    const Tab_SkillTribeStage* stage = aimed ? tribe->GetCurSkillStageById(aimed->SkillId()) : nullptr;
    const bool isAiming =
        stage && stage->GetParamValuebyIndex(WARNING) > 0 && tribe->GetForceType() == ForceType::ENEMY;
    auto* effects = Get<EffectComponent>();
    // Goes on only when aiming begins or ends. Without effects the flag isn't touched, so the
    // change isn't lost.
    if (effects == nullptr || std::exchange(m_IsAiming, isAiming) == isAiming)
        return;
    // The sign stays for another 0.15 seconds, until the warning of the strike itself can be seen.
    if (!isAiming)
        return CallLater<&ObjBehaviour::EndAim>(UNTIL_STRIKE);
    // Aiming again within that time would otherwise have its new sign taken away by the call still
    // waiting.
    CancelCalls<&ObjBehaviour::EndAim>();
    effects->StopEffect(EffectId::AIM, true);
    effects->PlayEffect(EffectId::AIM);
}

void ObjBehaviour::EndAim() {
    if (auto* effects = Get<EffectComponent>())
        effects->StopEffect(EffectId::AIM, true);
}

// Until somebody comes near or has hurt it. Those on their way never do.
void ObjBehaviour::LetBeastSleep() {
    const auto* beast = ObjCast<Obj_Npc>(OwnerObj());
    auto* anim = Get<AnimComponent>();
    if (beast == nullptr || anim == nullptr || !m_bIsCurNeedUpdateTrans)
        return;
    // Lost health or a first point to walk to keeps it awake whatever the distance. Otherwise one
    // living tribe nearer than 6 is enough. As this is asked only on evaluation frames, a beast
    // may wake up to 30 frames late.
    bool isAwake = beast->CurHp() < beast->MaxHp() || beast->AIFirstPointId() != -1;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        isAwake = isAwake || (!tribe->IsDie() && Distance(tribe->ShowPos(), beast->ShowPos()) < WAKES_AT);
    if (isAwake)
        anim->ResetBaseAnimIdGroup();
    else
        anim->SetBaseAnimIdGroup(AnimationId::SLEEP, AnimationId::RUN);
    if (auto* model = Get<ModelComponent>())
        isAwake ? model->ShowRingMesh() : model->CloseRingMesh();
}

// Burning ground hurts again and again, which is no blow.
static bool IsInFire(const Vector3& place) {
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
        // Half a unit is added to the radius: ground with a radius of 2 counts up to a distance of
        // 2.5.
        if (unit->BaseAttrID() == UnitId::BURNING_GROUND &&
            Distance(unit->ShowPos(), place) < unit->Radius().single() + 0.5f)
            return true;
    }
    return false;
}

void ObjBehaviour::ShowStruck() {
    auto* model = Get<ModelComponent>();
    auto* effects = Get<EffectComponent>();
    if (model == nullptr || effects == nullptr || !m_bIsCurNeedUpdateEffect ||
        IsInFire(GetNode()->Position()))
        return;
    // Each one struck flashes, while the effect below is played once for the whole band.
    model->Look<&ModelMaterial::SetMaterialWhiteTexture>(WHITE_TIME);
    const auto* companion = ObjCast<Obj_Mercenary>(OwnerObj());
    const Obj_Tribe* tribe = companion ? companion->OwnerPlayer() : nullptr;
    // The frame is kept on the tribe's behaviour, which its companions share. Those without a
    // tribe use their own.
    ObjBehaviour* band = tribe ? ObjBehaviourManager::Instance().GetLogicObjBehaviour(tribe->ObjID()) : this;
    // Three companions struck in frame 120: the first finds an older number, stores 120 and plays
    // the effect; the other two find 120 and don't.
    if (band && std::exchange(band->m_StruckFrame, Clock::FrameCount()) != Clock::FrameCount())
        effects->PlayEffect(EffectId::BLOW);
}

void ObjBehaviour::LetFly(float seconds) {
    const auto* model = Get<ModelComponent>();
    // Only the one who wears the crown throws, so a band shows one empty hand and not many.
    if (model == nullptr || !model->IsWorn(ModelComponent::WornOn::HEAD))
        return;
    // Calls from an earlier throw would otherwise fill the hand in the middle of this one. With
    // 0.2 seconds it opens at 0.2 and is full again at 0.8.
    CancelCalls<&ObjBehaviour::OpenHand>();
    CancelCalls<&ObjBehaviour::FillHand>();
    CallLater<&ObjBehaviour::OpenHand>(seconds);
    CallLater<&ObjBehaviour::FillHand>(seconds + HAND_IS_EMPTY);
}

void ObjBehaviour::OpenHand() {
    if (auto* model = Get<ModelComponent>())
        model->ShowWorn(ModelComponent::WornOn::HAND, false);
}

void ObjBehaviour::FillHand() {
    if (auto* model = Get<ModelComponent>())
        model->ShowWorn(ModelComponent::WornOn::HAND, true);
}

void ObjBehaviour::UpdateOptimizeData() {
    // True on every 30th call. The flags below keep their values for the frames between.
    m_IsEvaluationFrame = ++m_FrameCounter % EVALUATION_FRAMES == 0;
    if (!m_IsEvaluationFrame)
        return;
    m_FrameCounter = 0;
    // All is on unless the distance says otherwise, so a node without an object is always updated
    // in full.
    m_bIsCurNeedUpdateTrans = m_bIsCurNeedUpdateEffect = m_bIsCurNeedUpdateInLittleMap = true;
    if (!m_OwnerObj)
        return;
    const Vector3 way = m_OwnerObj->ShowPos() - ShownScene::Current().FocusPos;
    constexpr float STEPS = 6; // how far somebody comes until the next look
    const float distance = Dot(way, way), seen = ShownScene::Current().SeenRadius + STEPS;
    // Distances are compared as squares, which saves the root. With a seen radius of 20 the limit
    // is at least 26 * 26 = 676, so nothing that may come into view before the next look is left
    // standing.
    if (distance > std::max(static_cast<float>(GlobalConfig::SqrtTransformOptimizeDistance()), seen * seen)) {
        m_bIsCurNeedUpdateTrans = false;
        // The limits for effects and the little map matter only beyond the first one; nearer
        // objects have both.
        m_bIsCurNeedUpdateEffect = distance <= static_cast<float>(GlobalConfig::SqrtEffectOptimizeDistance());
        m_bIsCurNeedUpdateInLittleMap =
            distance <= static_cast<float>(GlobalConfig::SqrtLittleMapOptimizeDistance());
    }
}

void ObjBehaviour::UpdateTransformComponent() {
    // Far objects still move on evaluation frames, so they follow their object in jumps and aren't
    // left behind.
    if (m_IsEvaluationFrame || m_bIsCurNeedUpdateTrans) {
        if (auto* trans = Get<TransComponent>())
            trans->Update();
    }
}

// ---- visibility

void ObjBehaviour::SetVisible(bool bVisible) {
    // Keeps what the caller asked for, apart from what comes out of it. EnableShow, DisableShow
    // and ShowCarried can then apply the same wish again when their own condition changes.
    m_IsVisiable = bVisible;
    for (ShowPart part : {ShowPart::TRANS, ShowPart::MODEL, ShowPart::EFFECT, ShowPart::BUFF_CIRCLE}) {
        if (IObjShowComponent* component = m_Parts[static_cast<size_t>(part)])
            component->SetVisible(bVisible && m_IsEnableShow && !m_IsInHands);
    }
    // A side that changed while the effects were hidden is caught up with here, so it has to come
    // after the loop.
    if (IsMerType())
        ShowSide();
}

void ObjBehaviour::ShowAtFeet(bool isShown) const {
    const auto* effects = Get<EffectComponent>();
    if (Node* feet = effects ? effects->CommonEffectTransform() : nullptr)
        feet->SetActive(isShown);
}

void ObjBehaviour::EnableShow() {
    m_IsEnableShow = true;
    ShowAtFeet(true);
    SetVisible(m_IsVisiable);
}

void ObjBehaviour::DisableShow() {
    // Outweighs each SetVisible(true) until EnableShow, while the wish itself is still remembered.
    m_IsEnableShow = false;
    SetVisible(m_IsVisiable);
}

void ObjBehaviour::EnableShowLater(float seconds) {
    // CleanUp cancels this, so the call can't reach the next object that uses the node.
    CallLater<&ObjBehaviour::EnableShow>(seconds);
}

} // namespace client
