// Items to pick up, and what a dead tribe leaves.
#include "battle/battle_host.h"
#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/creation/creation_frame.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/rows/impact_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_impact.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/tab_obj_talent_card_item_base_attr.h"
#include "config/text/text_helper.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"
#include "core/singleton.h"
#include "event/event_define.h"

namespace client {

namespace {

// Drops reach this function at once, after a delay or through a kill. The position is in
// thousandths while the distances are already converted. An item without a table row gives -1
// before any id is drawn, and a killer of -1 means that there is none.
int32_t CreateItem(int32_t itemId, int32_t ownerObjId, MyInt3 position, MyFactor minDistance,
                   MyFactor maxDistance, int32_t killerObjId) {
    const Tab_ObjSceneItemBaseAttr* row = TableManager::GetObjSceneItemBaseAttrByID(itemId, 0);
    if (!row)
        return -1;
    // The data type is SUMMONED although the registry gets OBJ_SCENE_ITEM. Items that stand on a
    // scene point carry TOTEM instead, so the data type alone does not identify an item.
    Obj_Init_Data data = NewInitData(ObjInitType::SUMMONED, itemId, row->CharModelID);
    data.OwnerObjID = ownerObjId;
    data.IsSummoned = true;
    data.IsCustomizePos = true;
    PlaceAt(data, position);
    data.DropMinDistance = minDistance;
    data.DropMaxDistance = maxDistance;
    data.KillerTribeObjId = killerObjId;
    return Create(ObjType::OBJ_SCENE_ITEM, data);
}

// The item, its owner, the place, and the two distances in thousandths.
void OnCreateDelayResource(std::span<const int32_t, TIME_EVENT_PARAMS> params) {
    // These indices depend on the order in which CreateDelayResource hands its values to
    // PushEvent; change both together.
    const MyInt3 position(params[2], 0, params[3]);
    // The safe area is tested when the event fires, not when it is queued, so a place that lies
    // outside by then gets no item. Without a safe area the test is skipped.
    if (CombatUtil::IsHaveSafeArea() && !CombatUtil::CheckInCurSafeArea(position, MyFactor::zero))
        return;
    CreateItem(params[0], params[1], position, MyFactor(params[4], 1000), MyFactor(params[5], 1000), -1);
}

// Its own camp fire makes it larger, too.
bool HasLargestLarder(const Obj_Tribe& tribe) {
    // A maximum of -1 means that there is no upper bound, so such a tribe never counts as full.
    // With a maximum of 200, a value of 200 is full and 199 is not.
    const AttrValue limit = tribe.GetAttrValue(AttrType::MEATLIMIT);
    return limit.Max() != -1 && limit.Value() >= limit.Max();
}

} // namespace

// Drops at height 0 and without a killer. Unlike the delayed path, this one does not ask for the
// safe area.
int32_t CombatUtil::CreateResource(int32_t nItemId, int32_t ownerObjId, int32_t posX, int32_t posZ,
                                   MyFactor dropMinDistance, MyFactor dropMaxDistance) {
    return CreateItem(nItemId, ownerObjId, {posX, 0, posZ}, dropMinDistance, dropMaxDistance, -1);
}

// A delay of zero or less creates the item at once and returns its id. With a real delay the
// result is -1 even though all went well, because the object gets its id only when the event
// fires.
int32_t CombatUtil::CreateDelayResource(int32_t nItemId, int32_t ownerObjId, int32_t posX, int32_t posZ,
                                        MyFactor dropMinDistance, MyFactor dropMaxDistance,
                                        int32_t delayTime) {
    if (delayTime <= 0)
        return CreateResource(nItemId, ownerObjId, posX, posZ, dropMinDistance, dropMaxDistance);
    // The event carries whole numbers, so the distances travel as thousandths, rounded up: 1.5 is
    // sent as 1500, and OnCreateDelayResource divides by 1000 again.
    SceneLogicManager::Instance().PushEvent(static_cast<uint32_t>(delayTime), 1, -1,
                                            TimeEventAction<int32_t>::Of<&OnCreateDelayResource>(), nItemId,
                                            ownerObjId, posX, posZ, (dropMinDistance * 1000).ceilInt(),
                                            (dropMaxDistance * 1000).ceilInt());
    return -1;
}

// The item's row is looked up here as well as in CreateItem, so that an unknown item is reported
// as false before the loop starts. A missing attacker or a count below one gives false, too.
bool CombatUtil::CreateKillResource(int32_t nItemId, int32_t count, const Obj_Tribe* attacker,
                                    const Obj_Tribe* defender, MyInt3 pos) {
    if (!attacker || count <= 0 || !TableManager::GetObjSceneItemBaseAttrByID(nItemId, 0))
        return false;
    // Each unit becomes an object of its own at the same position. The defender is the owner, or
    // -1 if there is none, and the attacker is entered as the killer.
    for (int32_t i = 0; i < count; ++i)
        CreateItem(nItemId, defender ? defender->ObjID() : -1, pos, GlobalConfig::AutoFlySceneItemMinDis(),
                   GlobalConfig::AutoFlySceneItemMaxDis(), attacker->ObjID());
    return true;
}

// Position, force, team and owner are taken from the arguments as they are; only the direction is
// made up here. An unknown card gives -1 before any id or random number is used.
int32_t CombatUtil::CreateTalentCardItem(int32_t weaponItemId, MyFactor posX, MyFactor posZ,
                                         ForceType nForceType, TeamType nTeamType, int32_t ownerObjId,
                                         int32_t ownerTribeObjId, uint64_t ownerTribeGuid) {
    const Tab_ObjTalentCardItemBaseAttr* row =
        TableManager::GetObjTalentCardItemBaseAttrByID(weaponItemId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::TALENT_CARD_ITEM, weaponItemId, row->CharModelID);
    data.PosX = posX;
    data.PosZ = posZ;
    // The number comes from the shared seeded generator, so an added, removed or moved draw
    // changes what later draws return.
    const int32_t direction = Singleton<SeedRandom>::GetInstance()->Range(0, 360);
    data.Dir = MyFactor(direction, 1);
    data.ForceType = nForceType;
    data.TeamType = nTeamType;
    data.OwnerObjID = ownerObjId;
    data.OwnerTribeObjID = ownerTribeObjId;
    data.OwnerTribeGuid = ownerTribeGuid;
    return Create(ObjType::OBJ_TALENT_CARD_ITEM, data);
}

// Moves the position by a random direction times the radius. With equal bounds the radius is fixed
// and no number is drawn for it, so the two cases advance the shared generator differently.
MyInt3 CombatUtil::RandomCirclePos(MyInt3 pos, MyFactor minR, MyFactor maxR) {
    const MyInt3 direction = Utils::GetRandomMyInt3PosExpectOrigin();
    const MyFactor radius = minR == maxR ? minR : Singleton<SeedRandom>::GetInstance()->Range(minR, maxR);
    return pos + direction * radius;
}

// What the tribe carried is limited by itself, what drops together with what is there already.
void CombatUtil::CreateTribeItems(int32_t ownerTribeObjID, uint64_t ownerTribeGuid, int32_t dropListId,
                                  int32_t cardId, int32_t cardCount, OrderedMap<int32_t, int32_t>& items,
                                  std::vector<int32_t>& buffs, int32_t& tribeMeatLimit,
                                  int32_t& weaponItemId) {
    // The results go into containers of the caller and add to what they already hold. Carried
    // resources come first, then the drop list, then the card, and the order matters because the
    // limit for a drop counts what has been entered before it.
    const CombatManager& combat = CombatManager::Instance();
    if (const PlayerCombatData* player =
            combat.PlayerCombatDataContainer().GetTribeCombatData(ownerTribeGuid)) {
        for (const auto& [itemId, count] : player->SceneItems) {
            const Tab_ObjSceneItemBaseAttr* row = TableManager::GetObjSceneItemBaseAttrByID(itemId, 0);
            if (row && row->ItemType == static_cast<int32_t>(SceneItemType::SIT_RESOURCE) && count >= 1)
                items[itemId] += combat.GetGraveItemLimit(itemId, count);
        }
    }
    if (dropListId != -1) {
        for (const DropResult& drop : DropManager::Instance().GetDropResultByDropListId(dropListId)) {
            // Only resources and impacts are taken over; a result of another type is passed over.
            const auto type = static_cast<DropItemType>(drop.resultType);
            // The limited sum is assigned and not added, because it already contains the earlier
            // amount. If 40 are entered and 10 drop, the limit is asked for 50 and its answer
            // replaces the 40. A resource that is not there yet starts from 0.
            if (type == DropItemType::DIT_RESOURCE)
                items[drop.resultId] =
                    combat.GetGraveItemLimit(drop.resultId, drop.resultNum + items[drop.resultId]);
            else if (type == DropItemType::SIT_IMPACT)
                buffs.push_back(drop.resultId);
        }
    }
    // Cards are added in full, without the limit for graves. A card id of -1 stands for no card.
    if (cardId != -1)
        items[cardId] += cardCount;
    // If the tribe is no longer registered, the meat limit and the weapon id keep the values they
    // came in with, so the caller has to set them beforehand. The items and buffs gathered so far
    // remain.
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(ownerTribeObjID);
    if (!tribe)
        return;
    buffs.insert(buffs.end(), tribe->DeadImpactTabIdList().begin(), tribe->DeadImpactTabIdList().end());
    tribeMeatLimit = tribe->DeadMeatLimit();
    weaponItemId = tribe->DeadWeaponItemId();
}

// Colours that wait for their weapon count, too.
bool CombatUtil::HasAllOf(const Obj_Tribe& tribe, int32_t impactId) {
    // Awakening is not counted in stacks: the tribe has all of it once no weapon is locked.
    // Without talent logic the answer is false.
    if (impactId == ImpactId::AWAKENING)
        return tribe.ObjTalentLogic() && !tribe.ObjTalentLogic()->HasLockedWeapon();
    // A full larder ends the question early, as another such buff could not enlarge it. A larder
    // that is not full still goes through the count of stacks below.
    if (impactId == GlobalConfig::PickGraveMeatLimitBuffId() && HasLargestLarder(tribe))
        return true;
    const ImpactLogic* impacts = tribe.ObjImpactLogic();
    const Tab_Impact* row = TableManager::GetImpactByID(impactId, 0);
    if (!impacts || !row)
        return false;
    // Impacts with an altar colour are counted in the list of colours received, the others in the
    // list of impacts.
    const auto count =
        row->AltarColor != 0
            ? std::ranges::count(impacts->GotColorBuffList(), impactId, &ImpactInfo::ImpactId)
            : std::ranges::count(impacts->ImpactList(), impactId, &ImpactAction::GetImpactInfoId);
    // A row with 0 has no limit, so the answer is false however many there are. A negative number
    // counts as 1, so a single impact is enough, while 3 needs three of them.
    return row->MaxOverlayCount != 0 && count >= std::max(row->MaxOverlayCount, 1);
}

void CombatUtil::GiveBuff(Obj_Tribe& objTribe, int32_t impactId) {
    const Tab_Impact* row = TableManager::GetImpactByID(impactId, 0);
    // The question has to come before ReceiveOwnImpact. Asked afterwards, it could count the new
    // impact as well, and a buff with a limit of 1 would then show no tip even the first time. The
    // impact itself is given in either case, also to tribes other than the main player's.
    if (row && row->StartTipId != -1 && objTribe.IsMainPlayer() && !HasAllOf(objTribe, impactId)) {
        // A row with TipContainName has a tip text with a gap for the buff's own name, so that
        // name is looked up first and passed in.
        const std::string text =
            row->TipContainName
                ? TextHelper::GetStrDicByID(row->StartTipId, TextHelper::GetStrDicByID(row->NameId))
                : TextHelper::GetStrDicByID(row->StartTipId);
        CCEventDefine::ShowBattleEventTip.Dispatch({.Text = text, .Icon = row->BuffIcon});
    }
    objTribe.ReceiveOwnImpact(impactId);
}

// Hands on what CreateTribeItems gathered. With addItems false the resources are left out, but the
// buffs and the larger larder are still given.
void CombatUtil::DropItemToTribe(Obj_Tribe& objTribe, const OrderedMap<int32_t, int32_t>& items,
                                 const std::vector<int32_t>& buffs, int32_t tribeMeatLimit, bool addItems) {
    if (addItems)
        objTribe.ChangeSceneItemResNum(items, ChangeSceneItemSource::ResHeap);
    for (int32_t impactId : buffs)
        GiveBuff(objTribe, impactId);
    // This comparison follows the buffs, since one of them may already have raised the limit. A
    // tribe at 100 that meets a limit of 120 gets one buff, however large the gap is, and a tribe
    // at 120 gets none.
    if (objTribe.ObjAttrLogic()->MeatLimit() >= tribeMeatLimit)
        return;
    GiveBuff(objTribe, GlobalConfig::PickGraveMeatLimitBuffId());
}

// Adds the counts over different items, so 3 of one and 2 of another make 5. An empty map gives 0.
int32_t CombatUtil::GetItemTotalCount(const OrderedMap<int32_t, int32_t>& items) {
    int32_t total = 0;
    for (const auto& [itemId, count] : items)
        total += count;
    return total;
}

} // namespace client
