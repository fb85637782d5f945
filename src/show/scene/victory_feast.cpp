/*
 * Waits for a won battle, then lights a fire, brings the winner and the people near him to it and
 * lets them dance, in the picture alone. The event sets m_IsDue, which Update turns into a call of
 * Begin once no loading panel shows. From then on m_Time, negative before, is the clock by which
 * the parts appear. Begin finds a place, moves its own node there and hangs what is shown of the
 * people on hooks below it. After that Update moves the hooks, directs the camera and hides what
 * is in the way.
 */
#include "show/scene/victory_feast.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "config/rows/animation_id.h"
#include "config/tables/tab_copy_scene_camera.h"
#include "core/clock.h"
#include "engine/scene/utils_nodes.h"
#include "event/event_define.h"
#include "show/camera/camera_controller.h"
#include "show/objects/anim_component.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/objects/trans_component.h"
#include "show/scene/scene_show_manager.h"
#include "sound/sound_manager.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>
#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(VictoryFeast, m_Dusk, m_Fire, m_Feathers, m_Drum)

namespace {

constexpr float WOOD_IS_LAID = 0.1f, FEATHERS_FALL = 0.9f, ALL_DANCE = 1.7f; // seconds after the victory
// Seconds for the walk to the seats. It must stay below ALL_DANCE, so that everyone has arrived
// when the dance begins.
constexpr float GATHERED = 1.5f;
constexpr float ROOM = 1.15f;                   // for each dancer in his ring
constexpr float BESIDE = PI / 3;                // how far apart a few stand
constexpr float DANCE_SPEED = 0.45f;            // units a second, round the fire
constexpr float TURN_RATE = 10, CHIEF_RATE = 4; // shares of the way a second

struct Seat {
    float angle, radius;
};

// In turn around the fire. A few stand behind it, where one sees their faces; a team needs several rings.
std::vector<Seat> SeatsFor(int32_t count) {
    constexpr int32_t ONE_RING = 24;
    constexpr float FIRST = 3.4f, APART = 1.3f;
    std::vector<Seat> seats;
    // Up to 24 share one ring, wide enough to give each his ROOM but no narrower than least: three
    // get a radius of 2.3, twenty get 20 * 1.15 / 2π = 3.66. Larger crowds start at FIRST and fill
    // outwards.
    const float least = std::min(2 + 0.1f * float(count), 2.6f);
    float radius = count > ONE_RING ? FIRST : std::max(least, float(count) * ROOM / (2 * PI));
    for (int32_t left = count; left > 0; radius += APART) {
        // At a radius of 3.4 there is room for 18, at 4.7 for 25, so 30 people make rings of 18
        // and 12.
        const int32_t most = count > ONE_RING ? int32_t(2 * PI * radius / ROOM) : count;
        const int32_t here = std::min(left, most);
        // Seats lie evenly on both sides of angle 0. Three are 60 degrees apart, at -60, 0 and 60;
        // from six on the ring closes, since a full circle divided by their number is then 60
        // degrees or less.
        const float step = std::min(BESIDE, 2 * PI / float(here));
        for (int32_t i = 0; i < here; ++i)
            seats.push_back({(float(i) - float(here - 1) / 2) * step, radius});
        left -= here;
    }
    // Mixes the rings into one order by angle, which Gather needs to match people with seats.
    std::ranges::stable_sort(seats, {}, &Seat::angle);
    return seats;
}

void Play(const ObjBehaviour& shown, int32_t animationId) {
    if (auto* anim = shown.Get<AnimComponent>()) {
        anim->SetAnimAICtrl(true);
        anim->PlayInTurn(animationId);
    }
}

// The nearest place where nothing stands in the ring's way.
Vector3 FindRoom(Vector3 from, float radius) {
    // Tries the starting place first, then circles 2 to 10 units out, with 12 places on each. A
    // place scores by how many of 12 lines from it to the ring's edge are free, and the search
    // ends at the first that has all 12.
    constexpr float STEP = 2, FARTHEST = 10;
    constexpr int32_t WAYS = 12;
    const NavMesh& ground = ObstacleManager::Instance().Mesh();
    const auto isFree = [&](Vector3 begin, Vector3 end) {
        NavHit hit;
        return !ground.Linecast(MyInt3(begin), MyInt3(end), -1, hit);
    };
    const auto around = [](Vector3 middle, int32_t way, float distance) {
        const float angle = float(way) * 2 * PI / WAYS;
        return middle + Vector3{std::sin(angle), 0, std::cos(angle)} * distance;
    };
    Vector3 best = from;
    int32_t mostFree = -1;
    for (float distance = 0; distance <= FARTHEST && mostFree < WAYS; distance += STEP) {
        for (int32_t way = 0; way < (distance > 0 ? WAYS : 1) && mostFree < WAYS; ++way) {
            const Vector3 place = around(from, way, distance);
            // A place that can't be reached in a straight line is left out, so the feast doesn't
            // end up behind a wall.
            if (distance > 0 && !isFree(from, place))
                continue;
            int32_t free = 0;
            for (int32_t side = 0; side < WAYS; ++side)
                free += isFree(place, around(place, side, radius));
            // Strictly more, so that of equal places the one found first, and so the nearer,
            // stays. Starting at -1 lets the first place count even when none of its lines is
            // free.
            if (free > mostFree) {
                mostFree = free;
                best = place;
            }
        }
    }
    return best;
}

void Hide(int32_t objId) {
    ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(objId);
    // ClearGround comes here in every frame, so what is hidden already is passed over. The object
    // itself stays in the battle.
    if (shown && shown->IsEnableShow())
        shown->DisableShow();
}

template <typename T>
void HideAll(Vector3 middle, float radius) {
    for (const T* object : ObjRange<T>())
        if (Distance(object->ShowPos(), middle) < radius)
            Hide(object->ObjID());
}

} // namespace

void VictoryFeast::Awake() {
    m_Listening.To<&VictoryFeast::OnResult>(CCEventDefine::ShowBattleResultTip, this);
}

void VictoryFeast::OnDestroy() {
    // Begin pauses the music whenever it sets m_Time, so a feast that never began has nothing to
    // resume.
    if (m_Time >= 0)
        SoundManager::Instance().BGMGoesOn();
}

void VictoryFeast::OnResult(bool isWon, bool) {
    // Once won, it stays due; a later result doesn't take that back.
    m_IsDue = m_IsDue || isWon;
}

// The player's own tribe, or whom of his team he watches, or else the nearest mate who stands.
Obj_Tribe* VictoryFeast::Winner() {
    Obj_Tribe* own = ObjManager::Instance().MainPlayer();
    // While he stands he is the winner himself. Without a main player this returns null, and no
    // feast begins.
    if (!own || !own->IsDie())
        return own;
    const CameraController* camera = SceneShowManager::Instance().GetCameraController();
    const Obj_Tribe* watched = camera ? camera->FocusPlayer() : nullptr;
    Obj_Tribe* nearest = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        // Where all fight all there are no mates, so a fallen player gets no winner from this
        // loop.
        if (tribe->IsDie() || CombatManager::Instance().IsMeleeCombat() ||
            tribe->GetTeamType() != own->GetTeamType())
            continue;
        // The one he watches wins at once, however far away; the others compete by their distance
        // to the player's own tribe.
        if (tribe == watched)
            return tribe;
        if (!nearest ||
            Distance(tribe->ShowPos(), own->ShowPos()) < Distance(nearest->ShowPos(), own->ShowPos()))
            nearest = tribe;
    }
    return nearest;
}

void VictoryFeast::Update() {
    // A victory during loading stays due until the panel is gone. Once m_Time has started, no
    // second feast can begin.
    if (m_IsDue && m_Time < 0 && !UIManager::IsShowLoadingPanel()) {
        m_IsDue = false;
        if (Obj_Tribe* tribe = Winner())
            Begin(*tribe);
    }
    if (m_Time < 0)
        return;
    m_Time += Clock::DeltaTime();
    if (m_Time >= WOOD_IS_LAID) // the battle has moved the camera itself before
        LookAt();
    const std::pair<float, Node*> parts[] = {
        {WOOD_IS_LAID, m_Fire}, {FEATHERS_FALL, m_Feathers}, {ALL_DANCE, m_Drum}};
    for (const auto& [time, part] : parts) {
        if (m_Time >= time)
            Utils::SetShown(part, true);
    }
    // Covers a share of what is left of the way, about a fifteenth per frame at 60 frames a
    // second, so he slows down as he arrives. The limit of 1 keeps a frame longer than a quarter
    // of a second from carrying him past the fire.
    m_Chief->SetPosition(
        Lerp(m_Chief->Position(), GetNode()->Position(), std::min(Clock::DeltaTime() * CHIEF_RATE, 1.0f)));
    Dance();
    ClearGround();
}

// The people of his band, and of his team's that are near.
std::vector<int32_t> VictoryFeast::Guests(const Obj_Tribe& host) {
    constexpr float NEAR = 14; // units
    // A copy, so adding the mates' people leaves the host's own list as it was.
    std::vector<int32_t> people = host.MercenaryIDList();
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(tribe->ObjID());
        // The host is left out because his people are in the list already and would otherwise get
        // two seats each.
        if (tribe == &host || tribe->IsDie() || shown == nullptr ||
            CombatManager::Instance().IsMeleeCombat() || tribe->GetTeamType() != host.GetTeamType() ||
            Distance(tribe->ShowPos(), host.ShowPos()) > NEAR)
            continue;
        shown->ShowAtFeet(false);
        people.insert(people.end(), tribe->MercenaryIDList().begin(), tribe->MercenaryIDList().end());
    }
    return people;
}

void VictoryFeast::Begin(Obj_Tribe& tribe) {
    const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(tribe.ObjID());
    // Leaves before m_Time is set, so nothing of the feast starts for a tribe that isn't shown.
    if (shown == nullptr)
        return;
    m_Time = 0;
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (camera != nullptr && camera->FocusPlayer() != &tribe) { // he lies on the ground himself
        camera->SetFocusPlayer(&tribe);
        camera->CloseGrayEffect();
    }
    const Vector3 from = shown->GetNode()->Position();
    const std::vector<int32_t> people = Guests(tribe);
    // Counts everybody in the list, even those whom Gather will pass over. Fewer people never need
    // a wider ring, so the dancers stay within m_Radius.
    for (const Seat& seat : SeatsFor(int32_t(people.size())))
        m_Radius = std::max(m_Radius, seat.radius);
    // The node must be in its place before Hang is called, as the hooks are its children and would
    // be moved along with it.
    GetNode()->SetPosition(FindRoom(from, m_Radius + 0.7f));
    // The fire has its own size at a radius of 2.6. It stops shrinking at about 2.2 and stops
    // growing at 3.25.
    m_Fire->SetLocalScale(ONES * std::clamp(m_Radius / 2.6f, 0.85f, 1.25f));
    m_Chief = Hang(*shown, "Chief");
    Gather(people, from);
    m_Dusk->FallAround(GetNode());
    SoundManager::Instance().BGMPause(); // the drum has its own time
}

Node* VictoryFeast::Hang(const ObjBehaviour& shown, const char* name) {
    Node* hook = Utils::CreateObjToParent(GetNode(), name);
    // The hook first takes over place and rotation, and then the shown object is bound to it
    // without an offset, so nothing jumps. From here on, moving the hook moves the picture.
    hook->SetPosition(shown.GetNode()->Position());
    hook->SetRotation(shown.GetNode()->Rotation());
    shown.ShowAtFeet(false);
    if (auto* place = shown.Get<TransComponent>())
        place->BindSelfToTargetObj(hook, {}, {}, ONES);
    return hook;
}

// Each takes a seat on his own side.
void VictoryFeast::Gather(const std::vector<int32_t>& people, Vector3 from) {
    // Takes the scene camera's angle out again, so that side is measured as the camera sees it.
    // PlaceOf turns the other way when it makes a place from an angle.
    const Quaternion toScene = Quaternion::FromAxis(AXIS_Y, -SceneCameraAngle());
    for (int32_t id : people) {
        const auto* companion = ObjManager::Instance().Find<Obj_Mercenary>(id);
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(id);
        if (companion == nullptr || companion->IsDie() || shown == nullptr)
            continue;
        const Vector3 side = toScene * (shown->GetNode()->Position() - from);
        // For now the angle says where he stands as seen from the host: 0 is straight behind, π/2
        // is to the +x side. His seat's angle replaces it below.
        m_Dancers.push_back({id, Hang(*shown, "Seat"), std::atan2(side.x, side.z), 0, 0});
    }
    // People and seats are both in order of angle, so the first takes the first and paths hardly
    // cross. Three who stand at -2, 0.3 and 1 get the seats at -π/3, 0 and π/3.
    std::ranges::stable_sort(m_Dancers, {}, &Dancer::angle);
    const std::vector<Seat> seats = SeatsFor(int32_t(m_Dancers.size()));
    for (size_t i = 0; i < seats.size(); ++i) {
        Dancer& dancer = m_Dancers[i];
        dancer.angle = seats[i].angle;
        dancer.radius = seats[i].radius;
        // Needs the angle and radius set just before, as PlaceOf reads them. Whoever has 6 units
        // to go walks 4 a second, so all arrive together.
        dancer.speed = Distance(dancer.seat->Position(), PlaceOf(dancer)) / GATHERED;
    }
}

Vector3 VictoryFeast::PlaceOf(const Dancer& dancer) const {
    // One m_Turn serves every ring, so the seats keep their order as the dance goes round.
    const float angle = dancer.angle + m_Turn;
    return GetNode()->Position() +
           SceneCameraTurn() * Vector3{std::sin(angle), 0, std::cos(angle)} * dancer.radius;
}

// So that all of them stand below the words, and beside the result once that is there.
void VictoryFeast::LookAt() {
    const Tab_CopySceneCamera* row = CameraController::CopySceneCamera();
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (row == nullptr || camera == nullptr)
        return;
    const bool isBeside = camera->Aside() != 0;
    // m_IsBeside is empty at first, so the first call gets through; later ones do so when the
    // result comes or goes. The camera and its row are checked before, as otherwise a call without
    // them would use up the change.
    if (std::exchange(m_IsBeside, isBeside) == isBeside)
        return;
    constexpr float VIEW = 0.268f;                // half its height, at a distance of 1
    const float room = isBeside ? 0.58f : 0.66f;  // for half of them, in halves of the screen's height
    const float below = isBeside ? 0.31f : 0.23f; // its middle, in such halves
    constexpr float HEART = 0.8f, TALL = 0.75f, FLAT = 0.63f; // a ring is seen from the side
    const Vector3 exit{static_cast<float>(row->CameraExitPosX), static_cast<float>(row->CameraExitPosY),
                       static_cast<float>(row->CameraExitPosZ)};
    // The row gives just the direction, since its length is divided out. The distance is what fits
    // the ring into its share of the view: a radius of 2.6 needs (3.5 * 0.63 + 0.75) / (0.268 *
    // 0.66), about 16.7 units, or 19.0 beside the result.
    const Vector3 place = exit * (((m_Radius + 0.9f) * FLAT + TALL) / (VIEW * room) / Length(exit));
    // The angle down to a point HEART above the middle, less a few degrees, so that this point
    // appears below the centre of the screen: about 3.5 degrees, or 4.8 beside the result.
    const float down = std::atan2(place.y - HEART, -place.z) - std::atan(below * VIEW);
    // Where the line of sight comes down to CENTER_OFFSET_Y, measured along z from the middle.
    // This needs a camera that looks downwards.
    const float ahead = (place.y - CameraMode_Base::CENTER_OFFSET_Y) / std::tan(down) + place.z;
    camera->DoCameraZoom(place, isBeside ? 0.5f : static_cast<float>(row->CameraExitTime) * 0.001f,
                         CameraZoomCtrlType::TYPE_SCENE, true, ahead);
}

void VictoryFeast::Dance() {
    const bool isDancing = m_Time >= ALL_DANCE;
    // DANCE_SPEED holds at m_Radius, and inner rings go slower. At a radius of 2.6 one round takes
    // about 36 seconds.
    if (isDancing)
        m_Turn += DANCE_SPEED / m_Radius * Clock::DeltaTime();
    for (const Dancer& dancer : m_Dancers) {
        const ObjBehaviour* shown = ObjBehaviourManager::Instance().GetLogicObjBehaviour(dancer.objId);
        const auto* companion = ObjManager::Instance().Find<Obj_Mercenary>(dancer.objId);
        // Whoever has died or is no longer shown is passed over, but his entry stays, so the
        // others keep their seats.
        if (shown == nullptr || companion == nullptr || companion->IsDie())
            continue;
        Node& seat = *dancer.seat;
        const Vector3 place = PlaceOf(dancer), way = place - seat.Position();
        // Within a tenth of a unit counts as there, the value being squared. From the start of the
        // dance on, everyone counts as there.
        const bool isThere = isDancing || Dot(way, way) < 0.01f;
        // The walk has a steady speed towards a fixed place. In the dance the place itself moves
        // on, so the seat follows it by shares.
        seat.SetPosition(isDancing ? Lerp(seat.Position(), place, std::min(Clock::DeltaTime() * 8, 1.0f))
                                   : MoveTowards(seat.Position(), place, dancer.speed * Clock::DeltaTime()));
        // On his way he looks where he goes, and once there at the fire. The height is left out
        // below, so that he stays upright on a slope.
        const Vector3 ahead = isThere ? GetNode()->Position() - seat.Position() : way;
        seat.SetRotation(Slerp(seat.Rotation(), Quaternion::Looking({ahead.x, 0, ahead.z}),
                               std::min(Clock::DeltaTime() * TURN_RATE, 1.0f)));
        Play(*shown, isDancing ? AnimationId::DANCE : isThere ? AnimationId::STAND : AnimationId::RUN);
    }
}

// Remains, traps and beasts would stand in the fire.
void VictoryFeast::ClearGround() const {
    const Vector3 middle = GetNode()->Position();
    // Reaches a little beyond the outer ring, so that nothing touches the dancers from outside.
    const float radius = m_Radius + 1.2f;
    HideAll<Obj_Summoned>(middle, radius);
    HideAll<Obj_SceneItem>(middle, radius);
    HideAll<Obj_ResourceHeap>(middle, radius);
    HideAll<Obj_Grave>(middle, radius);
    HideAll<Obj_TalentCardItem>(middle, radius);
    HideAll<Obj_Npc>(middle, radius);
    // Companions who have no seat, such as those of other sides, are hidden as well; dancers are
    // told apart by their id.
    for (const Obj_Mercenary* other : ObjRange<Obj_Mercenary>())
        if (Distance(other->ShowPos(), middle) < radius &&
            std::ranges::find(m_Dancers, other->ObjID(), &Dancer::objId) == m_Dancers.end())
            Hide(other->ObjID());
}

} // namespace client
