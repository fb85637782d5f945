/*
 * Lets icons fly from a start point to the counter of the resource gained, and shows the sum
 * there. Counters announce themselves by event for each resource type they count, and
 * FlyingResources keeps them in a map by that type. A gain becomes several icons with random
 * delays and bends; each that lands adds its share to the counter's total, which is shown once no
 * more have landed for a while. Sunshine gains and losses skip the flight, and the counter shows
 * them directly. UpdateForFlyElements drives both the flights and the sums, so it has to run once
 * a frame.
 */
#include "hud/overhead/flying_resources.h"

#include "config/settings/global_config.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "core/math/general_random.h"
#include "engine/animation/tweener.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(UIFlyResHandler, m_ResTypeList, m_ResFlyTrans, m_AddCountRoot, m_AddCountLabel,
                        m_AddCountIcon)
CLIENT_COMPONENT_FIELDS(FlyingResources, m_FlyItemRes, m_FlyTime)

// ---- a counter

void UIFlyResHandler::Awake() {
    Announce();
    Listen();
    m_AddCountRoot->SetActive(false);
}

// Goes through the event queue and can be repeated: a counter that is already known under a type
// is left as it is.
void UIFlyResHandler::Announce() {
    for (int32_t type : m_ResTypeList)
        CCEventDefine::UI_RegistTopResIcon.Enqueue(type, this);
}

// The event names no counter and empties the whole map. Counters that live on get no flights until
// they announce themselves again, and icons still in the air land without being counted.
void UIFlyResHandler::OnDestroy() {
    CCEventDefine::UI_CleanTopResIcon.Enqueue();
}

void UIFlyResHandler::Listen() {
    m_Listening.To<&UIFlyResHandler::OnMainPlayerAddRes>(CCEventDefine::UI_MainPlayerAddRes, this);
    m_Listening.To<&UIFlyResHandler::OnMainPlayerSubRes>(CCEventDefine::UI_MainPlayerSubRes, this);
    m_Listening.To<&UIFlyResHandler::ShowAnim>(CCEventDefine::UI_MainPlayerMeatLimitChange, this);
}

// Events name items while counters go by resource type, so the item's row translates. An item
// without a row counts nowhere.
bool UIFlyResHandler::Counts(int32_t itemId) const {
    const Tab_ObjSceneItemBaseAttr* row = TableManager::GetObjSceneItemBaseAttrByID(itemId, 0);
    return row != nullptr && std::ranges::find(m_ResTypeList, row->ResType) != m_ResTypeList.end();
}

void UIFlyResHandler::AddResCount(int32_t itemId, int32_t value) {
    m_AddCountRoot->SetActive(true);
    if (const Tab_ObjSceneItemBaseAttr* row = TableManager::GetObjSceneItemBaseAttrByID(itemId, 0))
        m_AddCountIcon->SetSpriteName(row->Icon);
    // A negative number brings its own sign: 3 gives "+3", -2 gives "-2".
    m_AddCountLabel->SetText((value >= 0 ? "+" : "") + std::to_string(value));
    Tweener::ReplayAll(*m_AddCountRoot, true);
}

void UIFlyResHandler::ShowAnim() {
    Tweener::ReplayAll(*m_ResFlyTrans, true);
}

// What the sun gives doesn't fly.
void UIFlyResHandler::OnMainPlayerAddRes(Events::ResourceChange gain) {
    if (gain.Changed <= 0 || gain.Source != ChangeSceneItemSource::Sunshine || !Counts(gain.ItemId))
        return;
    AddResCount(gain.ItemId, gain.Changed);
    ShowAnim();
}

void UIFlyResHandler::OnMainPlayerSubRes(Events::ResourceChange loss) {
    // Changed is the size of the loss and is positive, so it is negated for the label.
    if (loss.Changed > 0 && Counts(loss.ItemId))
        AddResCount(loss.ItemId, -loss.Changed);
}

// ---- what flies

void FlyingResources::Awake() {
    m_FlyItemRes->SetActive(false);
    Listen();
    // The battle's panels come in any order, and counters that were first have told nobody.
    for (UIFlyResHandler* counter : UIManager::Instance()->GetNode()->GetComponentsBelow<UIFlyResHandler>())
        counter->Announce();
}

void FlyingResources::Listen() {
    using Fly = FlyingResources;
    m_Listening.To<&Fly::OnMainPlayerAddRes>(CCEventDefine::UI_MainPlayerAddRes, this);
    m_Listening.To<&Fly::OnRegistTopResIcon>(CCEventDefine::UI_RegistTopResIcon, this);
    m_Listening.To<&Fly::OnCleanTopResIcon>(CCEventDefine::UI_CleanTopResIcon, this);
}

void FlyingResources::OnRegistTopResIcon(int32_t resType, Ref<UIFlyResHandler> handler) {
    const auto known = m_Counters.find(resType);
    // Returning here keeps the total and the countdown of a counter that announces itself twice. A
    // different handler replaces the whole entry below, along with any sum not shown yet.
    if (known != m_Counters.end() && known->second.handler == handler)
        return;
    if (known != m_Counters.end())
        LogUtil::WarningLog("regist fly res target icon id {0} is already exist", resType);
    m_Counters[resType] = {handler};
}

void FlyingResources::OnMainPlayerAddRes(Events::ResourceChange gain) {
    const Tab_ObjSceneItemBaseAttr* row = TableManager::GetObjSceneItemBaseAttrByID(gain.ItemId, 0);
    if (gain.Source == ChangeSceneItemSource::Sunshine || row == nullptr)
        return;
    const auto counter = m_Counters.find(row->ResType);
    if (counter == m_Counters.end() || !counter->second.handler)
        return;
    const int32_t limit = GlobalConfig::FlyResLimit();
    // Asked decides how many icons fly, Changed how much they carry together. With a limit of 5, 8
    // asked and 7 changed, five icons fly: four carry 1 and the last carries 3. With 3 asked and 1
    // changed they carry 1, 0 and 0. A limit of 0 or less means no limit.
    const int32_t count = limit > 0 ? std::min(limit, gain.Asked) : gain.Asked;
    int32_t left = gain.Changed; // the rest didn't fit in
    for (int32_t i = 0; i < count; ++i) {
        // Fetched anew in each round, because a new element can make the vector grow and move
        // those before it.
        FlyElement& element = UsableElement();
        const Vector3 begin = m_FlyItemRes->Position(), end = counter->second.handler->ResFlyTransPosition();
        const float distance = Distance(begin, end);
        const float x = GeneralRandom::Range(GlobalConfig::UIFlyItemMinX(), GlobalConfig::UIFlyItemMaxX());
        const float y = GeneralRandom::Range(GlobalConfig::UIFlyItemMinY(), GlobalConfig::UIFlyItemMaxY());
        // The random offset is scaled by the distance, so long flights bend as much in proportion
        // as short ones: 0.2 over a distance of 10 shifts the second point by 2.
        element.path = {{begin, begin + Vector3{x, y, 0} * distance, end, end}};
        element.icon->GetComponent<UISprite>()->SetSpriteName(row->Icon);
        element.isBusy = true;
        element.runTime = 0;
        // The longest delay equals the wait that Land sets for the counter. Icons of one gain
        // therefore land close enough together, as a rule, to come out as one sum.
        element.delayTime = GeneralRandom::Range(0.0f, GlobalConfig::FlyResAddCountWaitTime());
        element.resType = row->ResType;
        element.itemId = gain.ItemId;
        const int32_t carried = i + 1 < count ? std::min(left, 1) : left; // the last one has all that is left
        left -= carried;
        element.count = carried * row->ResValue;
    }
}

// Elements never leave the vector, they only become idle. It grows to the largest number of icons
// that were under way at once.
FlyingResources::FlyElement& FlyingResources::UsableElement() {
    const auto idle = std::ranges::find(m_FlyElements, false, &FlyElement::isBusy);
    if (idle != m_FlyElements.end())
        return *idle;
    FlyElement& element = m_FlyElements.emplace_back();
    element.icon = Node::Copy(m_FlyItemRes.Get(), GetNode());
    return element;
}

void FlyingResources::Land(FlyElement& element) {
    // Freed before the counter is looked up, so the element can be used again even if its counter
    // has gone and its share is dropped.
    element.isBusy = false;
    element.icon->SetActive(false);
    const auto found = m_Counters.find(element.resType);
    if (found == m_Counters.end() || !found->second.handler)
        return;
    Counter& counter = found->second;
    counter.itemId = element.itemId;
    counter.total += element.count;
    // Each landing starts the wait again, which holds the sum back until the last icon is in.
    counter.countDownTime = GlobalConfig::FlyResAddCountWaitTime();
    counter.handler->ShowAnim();
}

void FlyingResources::UpdateForFlyElements() {
    for (FlyElement& element : m_FlyElements) {
        // Taken before the frame's time is added and negative while the icon still waits. The icon
        // stays hidden until then.
        const float elapsed = element.runTime - element.delayTime;
        element.runTime += Clock::DeltaTime();
        if (!element.isBusy || elapsed < 0)
            continue;
        element.icon->SetActive(true);
        // Capped at 1 so that the icon ends on the target itself. A fly time of 0 or less lands it
        // at once.
        const float part = m_FlyTime > 0 ? std::min(elapsed / m_FlyTime, 1.0f) : 1;
        element.icon->SetPosition(element.path.At(part));
        if (part >= 1)
            Land(element);
    }
    for (auto& [type, counter] : m_Counters) {
        // The exchange empties the total as it is shown, so nothing is counted twice. The icon
        // beside the sum is that of the item that landed last.
        if (counter.countDownTime <= 0 && counter.total > 0 && counter.handler)
            counter.handler->AddResCount(counter.itemId, std::exchange(counter.total, 0));
        counter.countDownTime -= Clock::DeltaTime();
    }
}

} // namespace client
