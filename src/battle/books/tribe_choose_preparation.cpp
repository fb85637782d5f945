// Chooses what the roster's new entries leave open. Each step goes over all of them before the next begins,
// so that the draws come in one order.
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/scene_points.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/random_pick.h"
#include "battle/world/obj_range.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/tab_item_show.h"
#include "config/tables/tab_item_show_special.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/tab_skin_package.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_package.h"
#include "config/tables/tab_tribe_ai_base_info.h"
#include "config/tables/tab_tribe_ai_rule.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/define/point_type.h"
#include "core/define/tip_type.h"
#include "core/log_util.h"
#include "core/math/utils_geometry.h"

#include <algorithm>

namespace client {

namespace {

// One of the ids in the row's columns that name a row, or -1 when none does.
template <typename Row, typename Lookup>
int32_t DrawExisting(const Row& row, int32_t count, int32_t (Row::*at)(int32_t) const, const Lookup& lookup) {
    // The missing ids are sorted out first, so that one draw is enough and none is made for an
    // empty list. Columns 7, 12, 7 where 12 has no row give the list 7, 7: an id named twice stays
    // in it twice.
    std::vector<int32_t> ids;
    for (int32_t i = 0; i < count; ++i)
        if (const int32_t id = (row.*at)(i); lookup(id))
            ids.push_back(id);
    return ids.empty() ? -1 : ids[DrawIndex(ids.size())];
}

const Tab_TribeAIRule* RuleOf(const TribeChooseData& data) {
    return TableManager::GetTribeAIRuleByID(data.AIRuleId, 0);
}

const Tab_TribeAIBaseInfo* BaseInfoOf(const Tab_TribeAIRule* rule) {
    return rule ? TableManager::GetTribeAIBaseInfoByID(rule->AIBaseInfoId, 0) : nullptr;
}

// A bot whose rule names no base information is left alone.
bool IsBotWithoutBase(const TribeChooseData& data) {
    // A bot for whom no rule was found at all gives false here: it goes on through InitClothes and
    // InitTalents, and gets default skills and a drawn weapon.
    return data.IsAI && RuleOf(data) && !BaseInfoOf(RuleOf(data));
}

void SetUnlessNone(int32_t& target, int32_t id) {
    if (id != -1)
        target = id;
}

// Clothes needs its four entries before this, as WearPackage sees to; they are head, body, hands
// and legs in that order. A model of -1 leaves what an earlier item put on.
void WearItem(TribeChooseData& data, const Tab_ItemShow& item) {
    SetUnlessNone(data.Clothes[0], item.ModelHead);
    SetUnlessNone(data.Clothes[1], item.ModelUpClothes);
    SetUnlessNone(data.Clothes[2], item.ModelHand);
    SetUnlessNone(data.Clothes[3], item.ModelDownClothes);
    const Tab_ItemShowSpecial* special =
        item.ShowSpecial != -1 ? TableManager::GetItemShowSpecialByID(item.ShowSpecial, 0) : nullptr;
    if (!special)
        return;
    // These skills are taken over as they stand, even when below 1, for InitClothes then puts in
    // the default. Special items of other types change nothing.
    switch (static_cast<ItemShowSpecialType>(special->Type)) {
    case ItemShowSpecialType::Dodge:
        data.DodgeSkillId = special->SkillID;
        break;
    case ItemShowSpecialType::Campsite:
        data.CampsiteConfigId = special->SkillID;
        break;
    case ItemShowSpecialType::Taunt:
        data.TauntId = special->SkillID;
        break;
    }
}

// Later items of the package cover earlier ones.
void WearPackage(TribeChooseData& data, int32_t packageId) {
    // Emptied before the lookup, so that a bot without a package ends with four times -1 and no
    // skills of its own, rather than with what it had before.
    data.Clothes.assign(4, -1);
    data.CampsiteConfigId = data.DodgeSkillId = data.TauntId = -1;
    const Tab_SkinPackage* package = TableManager::GetSkinPackageByID(packageId, 0);
    if (!package)
        return LogUtil::ErrorLog("random clothes error skin package {0} is null", packageId);
    for (int32_t i = 0; i < package->GetItemShowIdCount(); ++i) {
        const int32_t itemId = package->GetItemShowIdbyIndex(i);
        if (itemId < 0)
            continue;
        if (const Tab_ItemShow* item = TableManager::GetItemShowByID(itemId, 0))
            WearItem(data, *item);
        else
            LogUtil::ErrorLog("can not find item show by id {0}", itemId);
    }
}

// Orders the places of a wave: it comes at the first ones of the table, but beside none of those whom it
// hunts. If somebody is near all of them, the farther ones go first.
int32_t NearnessToFoes(int32_t pointId) {
    // The nearest living foe decides. With foes at distances of 12 and 50 the result is the
    // largest of 0, 23 and -15, so 23; from 35 on it is 0. Sorting by it upward puts the free
    // places first, and since they all count 0, a stable sort leaves them in table order.
    constexpr int32_t FAR_ENOUGH = 35;
    const MyInt3 place = ScenePoints::PositionOf(*TableManager::GetCopyScenePointByID(pointId, 0));
    int32_t nearness = 0;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (!tribe->IsDie() && tribe->GetTeamType() != TeamType::TWO) // the waves' own
            nearness = std::max(
                nearness, FAR_ENOUGH - Utils::GetHorizontalDistance(place, tribe->Position()).floorInt());
    return nearness;
}

// Every tribe gets one more main weapon, by the cards' weights, and all its cards begin at level 0.
void AddRandomMainWeapon(OrderedMap<int32_t, int32_t>& talentInfo) {
    for (auto& [cardId, level] : talentInfo)
        level = 0;
    std::vector<const Tab_TalentCard*> cards;
    int32_t total = 0;
    for (const auto& [id, rows] : TableManager::GetTalentCard()) {
        const Tab_TalentCard& card = *rows[0];
        if (card.TalentSlot != static_cast<int32_t>(TalentSlot::TS_MAINWEAPON))
            continue;
        cards.push_back(&card);
        total += card.RandomWeight;
    }
    const int32_t draw = Singleton<SeedRandom>::GetInstance()->Range(0, total);
    int32_t chosen = -1;
    int32_t sum = 0;
    for (const Tab_TalentCard* card : cards) {
        if (card->RandomWeight < 1)
            continue;
        // With weights 30 and 70, draws from 0 to 29 lie below the first sum of 30 and take the
        // first card; 30 to 99 pass it and take the second, whose sum is 100.
        sum += card->RandomWeight;
        if (draw < sum) {
            chosen = card->Id;
            break;
        }
    }
    // If the drawn card is already there, the entry keeps it once and gains none.
    talentInfo[chosen] = 0;
}

} // namespace

template <typename Step>
void TribeChooseDataContainer::ForEachNew(const Step& step) {
    for (TribeChooseData& data : m_TribeChooseDataList)
        if (!data.IsInited)
            step(data);
}

// Runs the steps in an order that later ones rely on: the rule leads to the base information, this
// settles IsMale, and IsMale decides which clothes are drawn. Entries prepared in an earlier call
// are passed over, so a new wave leaves those already there as they are. Without a row for the
// scene nothing is done, and the entries stay new for the next call.
void TribeChooseDataContainer::TryInitTribeChooseData(int32_t waveCount, int32_t curAIScore) {
    const Tab_CopyScene* scene = TableManager::GetCopySceneByID(CombatUtil::GetCurBattleCopySceneId(), 0);
    if (!scene)
        return;
    const BattleType battle = CombatManager::Instance().CurrentChooseBattle();
    if (battle == BattleType::GUIDE || battle == BattleType::CHALLENGE)
        InitBornPosByWave(scene->Id, waveCount);
    else
        InitBornPosByRandom(scene->Id, waveCount);
    // Has to come after the points are chosen and before the last step sets IsInited, as it looks
    // at the local player's entry only while that is new.
    KeepMainPlayerBornPos();
    ForEachNew([&](TribeChooseData& data) {
        if (data.IsAI)
            data.AIRuleId = GetRandomTabAIRuleId(scene->Id, curAIScore);
    });
    ForEachNew([this](TribeChooseData& data) { InitAIBaseInfo(data); });
    ForEachNew(&InitClothes);
    ForEachNew(&InitTalents);
    // The flag belongs in the last pass, since ForEachNew would otherwise skip the entry in the
    // steps still to come.
    ForEachNew([](TribeChooseData& data) {
        if (data.IsAI)
            data.CommunicationInfo = GlobalConfig::DefaultCommunicateCardDict();
        data.IsInited = true;
    });
}

std::vector<int32_t> TribeChooseDataContainer::BornPointsOf(int32_t copySceneId, int32_t waveCount) const {
    std::vector<int32_t> pointIds;
    for (const auto& [id, rows] : TableManager::GetCopyScenePoint()) {
        const Tab_CopyScenePoint& point = *rows[0];
        if (point.CopySceneId == copySceneId && point.WaveCount == waveCount &&
            point.PointType == static_cast<int32_t>(PointType::POINT_BORN))
            pointIds.push_back(id);
    }
    return pointIds;
}

// In order, on the points that nobody has; when these run out, all others begin on the first.
void TribeChooseDataContainer::InitBornPosByWave(int32_t copySceneId, int32_t waveCount) {
    std::vector<int32_t> pointIds = BornPointsOf(copySceneId, waveCount);
    // Looks at prepared entries too, so a later wave finds the points of earlier ones taken, even
    // when their tribes have died; entries still without a point have -1 and block none.
    std::erase_if(pointIds, [this](int32_t id) {
        return std::any_of(m_TribeChooseDataList.begin(), m_TribeChooseDataList.end(),
                           [id](const TribeChooseData& data) { return data.ScenePointBornID == id; });
    });
    if (CombatManager::Instance().CurrentChooseBattle() == BattleType::CHALLENGE)
        std::ranges::stable_sort(pointIds, {}, &NearnessToFoes);
    if (pointIds.empty())
        return LogUtil::ErrorLog("InitBornPosByWave failed for nPointBornIDList.Count is 0");
    size_t next = 0;
    ForEachNew([&](TribeChooseData& data) {
        data.ScenePointBornID = pointIds[next < pointIds.size() ? next : 0];
        ++next;
    });
}

void TribeChooseDataContainer::InitBornPosByRandom(int32_t copySceneId, int32_t waveCount) {
    std::vector<int32_t> pointIds = BornPointsOf(copySceneId, waveCount);
    if (!CombatManager::Instance().IsMeleeCombat())
        return InitBornPosByTeam(pointIds);
    // In melee everyone draws a point for himself, whatever his team. Who finds the list empty
    // makes no draw and keeps the ScenePointBornID he had.
    ForEachNew([&](TribeChooseData& data) {
        if (!pointIds.empty())
            data.ScenePointBornID = TakeRandom(pointIds);
    });
}

// A team's members begin around one place, which is theirs alone.
void TribeChooseDataContainer::InitBornPosByTeam(const std::vector<int32_t>& pointIds) {
    // The points' own TeamType column only marks which belong together; which team gets a group is
    // drawn below. If points 1 and 2 have a 3 there, point 8 a 5 and point 9 a -1, two groups are
    // free, one with points 1 and 2 and one with point 8, while point 9 goes to nobody.
    OrderedMap<int32_t, std::vector<int32_t>> groups;
    std::vector<int32_t> freeGroups;
    for (int32_t id : pointIds) {
        const int32_t group = TableManager::GetCopyScenePointByID(id, 0)->TeamType;
        if (group == -1)
            continue;
        if (!groups.Contains(group))
            freeGroups.push_back(group);
        groups[group].push_back(id);
    }
    OrderedMap<TeamType, int32_t> groupOfTeam;
    for (TribeChooseData& data : m_TribeChooseDataList) {
        if (data.IsInited)
            continue;
        // The first member in roster order draws for the whole team, and the others look up his
        // choice.
        if (!groupOfTeam.Contains(data.TeamType)) {
            // Ends the whole step: entries further down get no point here, even those whose team
            // already has a group.
            if (freeGroups.empty())
                return LogUtil::ErrorLog("team born point count is not enough!");
            groupOfTeam.Add(data.TeamType, TakeRandom(freeGroups));
        }
        std::vector<int32_t>& group = groups[groupOfTeam[data.TeamType]];
        if (!group.empty())
            data.ScenePointBornID = TakeRandom(group);
    }
}

// Takes the place only from the preparation that brings the local player in. Later waves find his
// entry prepared and leave the position alone, as does a point id without a row. The height is set
// to 0.
void TribeChooseDataContainer::KeepMainPlayerBornPos() {
    const TribeChooseData* own = GetMainPlayerTribeChooseData();
    const Tab_CopyScenePoint* point =
        own && !own->IsInited ? TableManager::GetCopyScenePointByID(own->ScenePointBornID, 0) : nullptr;
    if (point)
        m_MainPlayerBornPos = MyInt3(point->PosX, 0.0f, point->PosZ);
}

int32_t TribeChooseDataContainer::GetRandomTabAIRuleId(int32_t copySceneId, int32_t score) {
    std::vector<const Tab_TribeAIRule*> rules;
    MyFactor total = MyFactor::zero;
    for (const auto& [id, rows] : TableManager::GetTribeAIRule()) {
        const Tab_TribeAIRule& rule = *rows[0];
        // Both ends belong to the range: with 100 and 200 a score of 200 fits and 201 doesn't. If
        // either end is -1, the other one doesn't count.
        const bool isOutOfScore =
            rule.MinScore != -1 && rule.MaxScore != -1 && (score < rule.MinScore || score > rule.MaxScore);
        const int32_t* count = m_AIRuleDict.Find(rule.Id);
        // A MaxCount of 2 lets two bots have the rule and keeps it from the third; -1 sets no
        // limit. The counts stay in m_AIRuleDict from one call to the next, so earlier waves use
        // up the limit for later ones.
        const bool isUsedUp = rule.MaxCount != -1 && (count ? *count : 0) >= rule.MaxCount;
        if (rule.CopySceneId != copySceneId || isOutOfScore || isUsedUp)
            continue;
        rules.push_back(&rule);
        total += MyFactor(rule.RandomRate);
    }
    if (rules.empty()) {
        LogUtil::ErrorLog(
            "Table TribeAIRule is wrong for copySceneId {0} , for not have valid tribeAIRule id",
            copySceneId);
        LogUtil::ErrorLog("Table TribeAIRule is wrong for copySceneId {0} , randomRuleId is -1", copySceneId);
        return -1;
    }
    auto chosen = rules.begin();
    // A single candidate is taken without a draw. The total holds the rates of the candidates
    // alone, so a rule that was left out has no share in it.
    if (rules.size() > 1) {
        const MyFactor draw = Singleton<SeedRandom>::GetInstance()->Range(MyFactor::zero, total);
        chosen =
            PickByWeight(rules, draw, [](const Tab_TribeAIRule* rule) { return MyFactor(rule->RandomRate); });
        if (chosen == rules.end()) {
            LogUtil::ErrorLog("code has some bug, use the first AI candidate");
            chosen = rules.begin();
        }
    }
    const int32_t ruleId = (*chosen)->Id;
    // Counted at once, because the next bot of the same pass is checked against it.
    if (ruleId >= 0)
        ++m_AIRuleDict[ruleId];
    return ruleId;
}

void TribeChooseDataContainer::InitAIBaseInfo(TribeChooseData& data) {
    if (data.IsAI) {
        // A bot without a tribe leaves here with its ForceType and TeamColor as they were.
        if (!InitBotBaseInfo(data))
            return;
    } else {
        if (data.BornMaxMerCount < 1)
            data.BornMaxMerCount = GlobalConfig::DefaultMerCount();
        // A current count of 0 or one above the maximum is brought to the maximum: 9 of 5 becomes
        // 5 of 5. The maximum has to be settled first.
        if (data.BornCurMerCount < 1 || data.BornCurMerCount > data.BornMaxMerCount)
            data.BornCurMerCount = data.BornMaxMerCount;
        if (const Tab_ObjTribeBaseAttr* tribe = TableManager::GetObjTribeBaseAttrByID(data.TribeBaseID, 0))
            data.IsMale = tribe->IsMale;
    }
    if (&data == GetMainPlayerTribeChooseData())
        return;
    // Without a local player this compares with the spare entry, whose team is INVALID unless
    // somebody sets it, so all with a real team count as enemies.
    data.ForceType =
        data.TeamType == MainPlayerTribeChooseData().TeamType ? ForceType::FRIEND : ForceType::ENEMY;
    const bool isTeam = data.TeamType >= TeamType::ONE && data.TeamType <= TeamType::SIX;
    // The cast relies on both enumerations giving the teams from ONE to SIX and their colors the
    // same numbers in the same order, so they must be changed together.
    data.TeamColor = isTeam ? static_cast<TeamColor>(data.TeamType) : TeamColor::MAX;
}

bool TribeChooseDataContainer::InitBotBaseInfo(TribeChooseData& data) {
    const Tab_TribeAIRule* rule = RuleOf(data);
    const Tab_TribeAIBaseInfo* info = BaseInfoOf(rule);
    if (info) {
        data.BornMaxMerCount = info->MaxMerCount;
        data.BornCurMerCount = info->CurMerCount;
        data.BornImpactId = info->BornImpactId;
    }
    const int32_t tribeId =
        info ? DrawExisting(*info, info->GetTribeBaseIdCount(), &Tab_TribeAIBaseInfo::GetTribeBaseIdbyIndex,
                            [](int32_t id) { return TableManager::GetObjTribeBaseAttrByID(id, 0); })
             : -1;
    if (tribeId == -1) {
        LogUtil::ErrorLog(
            "Table TribeAIRule Id {0} Tab_TribeAIBaseInfo Id {1} is wrong for not have valid TribeBaseId",
            data.AIRuleId, rule ? rule->AIBaseInfoId : -1);
        return false;
    }
    data.TribeBaseID = tribeId;
    data.IsMale = TableManager::GetObjTribeBaseAttrByID(tribeId, 0)->IsMale;
    data.IconType = static_cast<int32_t>(PlayerIconType::Local);
    data.IconId = data.IsMale ? 1 : 2;
    data.SocialIconUrl.clear();
    data.IconBgId = 0;
    data.Level = 1;
    // A name the caller gave stays, apart from the general AI. The test runs over the whole
    // roster, so the names given to earlier bots in this same pass count as taken.
    if (data.PlayerName.empty() || data.PlayerName == "AI")
        data.PlayerName = TextHelper::GetFreeName([&](const std::string& name) {
            return std::ranges::count(m_TribeChooseDataList, name, &TribeChooseData::PlayerName) > 0;
        });
    return true;
}

void TribeChooseDataContainer::InitClothes(TribeChooseData& data) {
    if (IsBotWithoutBase(data))
        return;
    if (data.IsAI) {
        const Tab_TribeAIBaseInfo* info = BaseInfoOf(RuleOf(data));
        int32_t packageId = -1;
        if (info) {
            packageId =
                data.IsMale
                    ? DrawExisting(*info, info->GetMaleSkinPackageIdCount(),
                                   &Tab_TribeAIBaseInfo::GetMaleSkinPackageIdbyIndex,
                                   [](int32_t id) { return TableManager::GetSkinPackageByID(id, 0); })
                    : DrawExisting(*info, info->GetFemaleSkinPackageIdCount(),
                                   &Tab_TribeAIBaseInfo::GetFemaleSkinPackageIdbyIndex,
                                   [](int32_t id) { return TableManager::GetSkinPackageByID(id, 0); });
            if (packageId == -1)
                LogUtil::ErrorLog("Table TribeAIRule Id {0} is wrong, for not have valid skin package id",
                                  data.AIRuleId);
        }
        WearPackage(data, packageId);
    }
    // Both players and bots come here. A value of 0 counts as none, just like -1.
    if (data.CampsiteConfigId < 1)
        data.CampsiteConfigId = GlobalConfig::DefaultCampsiteConfigId();
    if (data.DodgeSkillId < 1)
        data.DodgeSkillId = GlobalConfig::DefaultDodgeSkillId();
    if (data.TauntId < 1)
        data.TauntId = GlobalConfig::DefaultTauntSkillId();
}

void TribeChooseDataContainer::InitTalents(TribeChooseData& data) {
    if (IsBotWithoutBase(data))
        return;
    if (data.IsAI) {
        data.TalentInfo.Clear();
        const Tab_TribeAIBaseInfo* info = BaseInfoOf(RuleOf(data));
        const int32_t packageId =
            info ? DrawExisting(*info, info->GetTalentCardPackageIdCount(),
                                &Tab_TribeAIBaseInfo::GetTalentCardPackageIdbyIndex,
                                [](int32_t id) { return TableManager::GetTalentCardPackageByID(id, 0); })
                 : -1;
        if (info && packageId == -1)
            LogUtil::ErrorLog("Table TribeAIRule Id {0} is wrong, for not have valid TalentCardPackageId",
                              data.AIRuleId);
        if (const Tab_TalentCardPackage* package = TableManager::GetTalentCardPackageByID(packageId, 0))
            for (int32_t i = 0; i < package->GetTalentCardIdCount(); ++i)
                if (const int32_t cardId = package->GetTalentCardIdbyIndex(i); cardId > 0)
                    data.TalentInfo.Add(cardId, -1);
    }
    // For players too: their own cards stay, and the drawn weapon comes on top.
    AddRandomMainWeapon(data.TalentInfo);
}

} // namespace client
