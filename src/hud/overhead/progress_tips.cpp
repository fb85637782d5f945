/*
 * Floats tips over resource heaps, heap points, refuges, graves and landmarks. Each Update method
 * walks its objects, takes a copied node for each from the matching List, places it, fills its
 * parts by name and gives words to the WordsRoom it is passed, then hides the copies left over. A
 * copy belongs to no object and may stand for another one a frame later, so whatever can differ
 * has to be set again each time. Awake must have run before, as it gives the lists what they copy.
 */
#include "hud/overhead/progress_tips.h"

#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_energy_point.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "config/rows/text_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_landmark.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/utils_hex.h"
#include "hud/overhead/words_room.h"
#include "hud/shown_place.h"
#include "hud/utils_foes.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/toolkit/ui_root.h"
#include "ui/widgets/keep_clear.h"

#include <algorithm>
#include <type_traits>

namespace client {

CLIENT_COMPONENT_FIELDS(ProgressTips, m_ResourceHeapRes, m_RefugeRes, m_ThermometerItemRes, m_LandmarkRes)

namespace {

// CanViewInScene is the one filter here. Whatever else rules an object out is up to show, whose
// return ends that object's turn and not the loop.
template <typename T, typename F>
void ForEachSeen(F&& show) {
    for (const T* obj : ObjRange<T>()) {
        if (CanViewInScene(*obj))
            show(*obj);
    }
}

// A tip without this part, or without a UISprite on it, is passed over, and an empty spriteName
// keeps the sprite it already has.
void Fill(const Node& tip, std::string_view part, float amount, std::string_view spriteName = {}) {
    const Node* node = tip.Find(part);
    UISprite* sprite = node != nullptr ? node->GetComponent<UISprite>() : nullptr;
    if (sprite == nullptr)
        return;
    sprite->SetFillAmount(amount);
    if (!spriteName.empty())
        sprite->SetSpriteName(spriteName);
}

UILabel* Write(const Node& tip, std::string_view part, const std::string& text) {
    const Node* node = tip.Find(part);
    UILabel* label = node != nullptr ? node->GetComponent<UILabel>() : nullptr;
    if (label != nullptr)
        label->SetText(text);
    return label;
}

void ShowPiece(const Node& tip, std::string_view part, bool isShown) {
    if (Node* node = tip.Find(part))
        SetShown(*node, isShown);
}

// On the screen, above bands' names and beside what lies at the edges. Where they would lie over the player's
// own band, they stand at the thing's foot, or else above the band.
void MakeClear(Node& words, float foot, bool isInDetail, const WordsRoom& room) {
    const float width = isInDetail ? 130 : 60;         // half of it
    constexpr float TOP = 100, BELOW = 16, ABOVE = 42; // in the interface's units
    Vector3 place = words.LocalPosition();
    // Takes place by reference, so each call measures the words where they stand by then. The
    // steps below rely on that.
    const auto bounds = [&]() -> WidgetBounds {
        return {{place.x - width, place.y - BELOW}, {place.x + width, place.y + ABOVE}};
    };
    if (const WidgetBounds band = OwnBand(*words.Parent()); band.Overlaps(bounds())) {
        // The upper edge now lies at foot: with foot at 200, place.y is 158, and 158 + 42 is 200
        // again.
        place.y = foot - ABOVE;
        // If that still touches the band, the lower edge goes 1 above it: a band ending at 90
        // gives 107, and 107 - 16 is 91.
        if (band.Overlaps(bounds()))
            place.y = band.high.y + BELOW + 1;
    }
    place.y += room.WayOverNames(bounds());
    // Comes after the lift over the names, so the screen's limit wins over them. Heights count
    // from the middle: with an active height of 720 the cap is 360 - 100 - 42 = 218, which keeps
    // 100 free above the words.
    place.y = std::min(place.y, UIRoot::ActiveSizeOf(&words).y / 2 - TOP - ABOVE);
    const Vector2 aside = KeepClear::WayFrom(bounds());
    words.SetLocalPosition(place + Vector3{aside.x, aside.y, 0});
}

std::string_view OpenerSprite(InteractiveType opener) {
    return opener == InteractiveType::AT_ENEMY    ? "altar_percent_red"
           : opener == InteractiveType::AT_FRIEND ? "altar_percent_blue"
                                                  : "altar_percent";
}

} // namespace

Node& ProgressTips::List::Next(Node* parent) {
    // A new copy is made only when this round needs more than any before it, so usedCount stays
    // within tips.size().
    if (usedCount == tips.size())
        tips.push_back(Node::Copy(original.Get(), parent));
    Node& tip = *tips[usedCount++];
    SetShown(tip, true);
    return tip;
}

void ProgressTips::List::HideRest() {
    // The exchange yields the old count and lets the next round start at 0. With five copies and
    // three used, it hides those at 3 and 4.
    for (size_t i = std::exchange(usedCount, 0); i < tips.size(); ++i)
        SetShown(*tips[i], false);
}

void ProgressTips::Awake() {
    const std::pair<List*, Node*> lists[] = {{&m_Heaps, m_ResourceHeapRes},
                                             {&m_Refuges, m_RefugeRes},
                                             {&m_Graves, m_ThermometerItemRes},
                                             {&m_Landmarks, m_LandmarkRes}};
    for (const auto& [list, original] : lists) {
        list->original = original;
        original->SetActive(false);
    }
}

void ProgressTips::UpdateForResHeap(WordsRoom& room) {
    ForEachSeen<Obj_ResourceHeap>([&](const Obj_ResourceHeap& heap) {
        if (!heap.CanShowOpenProgress())
            return;
        Node& tip = m_Heaps.Next(GetNode());
        PlaceOver(tip, ShownPlace(heap), 0, heap.ProgressHeight());
        room.Keep(tip);
        // Heaps and heap points share one list, so this copy may have had the other layout a frame
        // ago. Both parts are therefore switched here and in the loop below.
        ShowPiece(tip, "Open", true);
        ShowPiece(tip, "Tip", false);
        Fill(tip, "Open/Percent", heap.GetProgress(), OpenerSprite(heap.OpenType()));
        ShowPiece(tip, "Open/PercentBase", heap.GetProgress() > 0);
        if (UILabel* label = Write(tip, "Open/Label", TextHelper::GetStrDicByID(heap.TipTextId())))
            room.Show(*label, ShownPlace(heap), heap.OpenType() == InteractiveType::AT_SELF);
    });
    for (const auto& point : CombatManager::Instance().UsedHeapPointList()) {
        // Compared by its squared length, which saves a root, so the setting has to be a squared
        // distance as well: a reach of 20 needs 400.
        const Vector3 way = point->Pos.vec3() - ShownScene::Current().FocusPos;
        if (!point->CanShowPercent() || Dot(way, way) > float(GlobalConfig::SqrtEffectOptimizeDistance()))
            continue;
        Node& tip = m_Heaps.Next(GetNode());
        PlaceOver(tip, point->Pos.vec3(), 0, GlobalConfig::SceneResHeapProgressUIHeight());
        ShowPiece(tip, "Open", false);
        ShowPiece(tip, "Tip", true);
        Fill(tip, "Tip/Percent", point->GetPercent());
        Write(tip, "Tip/Second", std::to_string(point->GetSecond()));
    }
    m_Heaps.HideRest();
}

void ProgressTips::UpdateForRefuge(WordsRoom& room) {
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    const Obj_Tribe* tribe = camera != nullptr ? camera->FocusPlayer() : nullptr;
    if (tribe == nullptr)
        return;
    constexpr float WORDS_HEIGHT = 38; // in the interface's units
    ForEachSeen<Obj_Refuge>([&](const Obj_Refuge& refuge) {
        Node& tip = m_Refuges.Next(GetNode());
        PlaceOver(tip, ShownPlace(refuge), refuge.ProgressHeight());
        const float part = refuge.GetProgress(tribe);
        Fill(tip, "Percent", part);
        ShowPiece(tip, "PercentBase", part > 0);
        // GetLabelTextId fills this in along with the id it returns, so it has to be called before
        // the outline is set.
        std::string_view color;
        const int32_t textId = refuge.GetLabelTextId(tribe, color);
        if (UILabel* label = Write(tip, "Label", TextHelper::GetStrDicByID(textId))) {
            label->SetEffect(UITextEffect::OUTLINE, Utils::GetColorForHex(color));
            WordsRoom::KeepAside(*label, WORDS_HEIGHT);
            room.Show(*label, ShownPlace(refuge), false);
        }
    });
    m_Refuges.HideRest();
}

void ProgressTips::UpdateForThermonmeter(WordsRoom& room) {
    ForEachSeen<Obj_Grave>([&](const Obj_Grave& grave) {
        const bool isHelping = grave.IsMemberHelping();
        const float part = grave.CurPercent();
        Node& tip = m_Graves.Next(GetNode());
        PlaceOver(tip, ShownPlace(grave), 0, grave.UIHeight());
        Fill(tip, "Percent", part, isHelping ? "Thermometer_Percent_up" : "Thermometer_Percent_down");
        Fill(tip, "Base", 1, isHelping ? "Thermometer_Percent_up_base" : "Thermometer_Percent_down_base");
        ShowPiece(tip, "Percent/EffectRoot", isHelping && part < 1);
        if (Node* mark = tip.Find("Percent/EffectRoot")) { // on the line up to which it is full
            // Counted from the sprite's middle: at 0.75 of a height of 100 the mark stands at 25,
            // at 0 it stands at -50. Percent is sure to be there, as its child was just found, but
            // it has to carry a UISprite.
            const auto height = float(tip.Find("Percent")->GetComponent<UISprite>()->Height());
            mark->SetLocalPosition({0, part * height - height / 2, 0});
        }
        ShowPiece(tip, "UpArrow", isHelping);
        ShowPiece(tip, "DownArrow", !isHelping);
        const bool isOurs =
            grave.GetForceType() == ForceType::OWN || grave.GetForceType() == ForceType::FRIEND;
        ShowPiece(tip, "Heal", isOurs);
        // With Heal hidden, its label needs neither a text nor a place among the words.
        if (!isOurs)
            return;
        if (UILabel* label = Write(tip, "Heal/Label", TextHelper::GetStrDicByID(grave.TipTextId())))
            room.Show(*label, ShownPlace(grave), isHelping);
    });
    m_Graves.HideRest();
}

// What it is good for, as things stand.
template <typename T>
static int32_t DetailOf(const T& thing, const Tab_Landmark& row) {
    // For other types this is not compiled, so they need no IsEmpty or CanPick. CanPick is asked
    // only once the pedestal is known not to be empty.
    if constexpr (std::is_same_v<T, Obj_Pedestal>)
        return thing.IsEmpty() ? TextId::TOTEM_COMES : thing.CanPick() ? TextId::TAKE_TOTEM : row.DetailId;
    return row.DetailId;
}

template <typename T>
void ProgressTips::TellOf(WordsRoom& room, bool isInDetail) {
    ForEachSeen<T>([&](const T& thing) {
        if constexpr (std::is_same_v<T, Obj_EnergyPoint>)
            if (thing.IsActivate())
                return; // its beast speaks for itself
        const Tab_Landmark* row = TableManager::GetLandmarkByID(thing.LogicModelID(), 0);
        const Vector3 place = ShownPlace(thing);
        if (row == nullptr || Distance(place, ShownScene::Current().FollowedPos) > row->TipRange)
            return;
        Node& tip = m_Landmarks.Next(GetNode());
        constexpr float FOOT = 60; // below its middle, in the interface's units
        // Placed here just to read the height of the foot, which MakeClear may fall back on. The
        // second placing has to come last, as MakeClear starts from where it leaves the tip.
        PlaceOver(tip, place, 0, -FOOT);
        const float foot = tip.LocalPosition().y;
        PlaceOver(tip, place, row->TipHeight);
        MakeClear(tip, foot, isInDetail, room);
        // Near a foe the text is emptied, not left alone, as the copy may still hold another
        // landmark's details.
        Write(tip, "Name/Detail", isInDetail ? TextHelper::GetStrDicByID(DetailOf(thing, *row)) : "");
        if (UILabel* label = Write(tip, "Name", TextHelper::GetStrDicByID(row->NameId)))
            room.Show(*label, place, false);
    });
}

void ProgressTips::UpdateForLandmarks(WordsRoom& room) {
    const bool isQuiet = !Utils::IsFoeNear();
    // All five kinds draw from m_Landmarks, so its rest is hidden once, after the last. A kind
    // told of after HideRest would take over copies that the first ones already use in this frame.
    TellOf<Obj_EnergyPoint>(room, isQuiet);
    TellOf<Obj_ResourceBuilding>(room, isQuiet);
    TellOf<Obj_SceneBlock>(room, isQuiet);
    TellOf<Obj_Pedestal>(room, isQuiet);
    TellOf<Obj_Npc>(room, isQuiet);
    m_Landmarks.HideRest();
}

} // namespace client
