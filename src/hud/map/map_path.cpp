/*
 * Turns the table's chain of waypoints for a wandering beast into dots on the small map, and takes
 * them away again as the beast goes by. A beast enters through CheckNpcPath, from Start's look
 * through the scene or from the event that Awake listens to. PathOf gathers the rest of its way,
 * Spread places the dots on it and BuildMapPath takes their nodes from the pool. Update then moves
 * each dot with the map and gives its node back once it is done.
 */
#include "hud/map/map_path.h"

#include "battle/ai/ai_logic_npc_base.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_obj_ai_path.h"
#include "config/tables/table_manager.h"
#include "engine/animation/tweener.h"
#include "event/event_define.h"

#include <algorithm>
#include <set>

namespace client {

CLIENT_COMPONENT_FIELDS(MapPath, m_Map, m_PathPoint, m_PathDelta)

namespace {

constexpr float FIRST_DELAY = 1, NEXT_DELAY = 0.2f; // seconds
constexpr float SAME_PLACE = 1e-3f;

// What is left of it, from where the beast is now. A chain that breaks off or turns back to itself ends
// there.
std::vector<Vector3> PathOf(const Obj_Npc& npc) {
    const AILogic_Npc_Base* brain = npc.GetNpcAI();
    const int32_t next = brain ? brain->CurAIPointId() : -1;
    std::vector<Vector3> path;
    std::set<int32_t> seen;
    // Without a current point the way starts at the first one. An id that was seen before ends the
    // loop, so 5, 6, 5 gives two points and not an endless way.
    for (int32_t id = next == -1 ? npc.AIFirstPointId() : next; id != -1 && seen.insert(id).second;) {
        const Tab_ObjAIPath* row = TableManager::GetObjAIPathByID(id, 0);
        if (row == nullptr)
            break;
        const Vector3 point{row->PosX, 0, row->PosZ};
        if (path.empty() && Distance(npc.Position().vec3(), point) > SAME_PLACE)
            path.push_back(npc.Position().vec3());
        path.push_back(point);
        id = row->NextId;
    }
    return path;
}

} // namespace

void MapPath::Awake() {
    m_Pool = CopyPool(m_PathPoint, m_PathPoint->Parent());
    Listen();
}

// Who comes back into a battle finds some on their way.
void MapPath::Start() {
    for (Obj_Npc* npc : ObjRange<Obj_Npc>(true))
        CheckNpcPath(npc);
}

void MapPath::Listen() {
    m_Listening.To<&MapPath::CheckNpcPath>(CCEventDefine::UI_AddNpcInfoHead, this);
}

void MapPath::CheckNpcPath(Ref<Obj_Npc> npc) {
    // A beast that still has dots is passed over, so being reported twice doesn't double its way.
    if (npc && npc->AIFirstPointId() != -1 &&
        std::ranges::find(m_Dots, npc->ObjID(), &ShownDot::npcId) == m_Dots.end())
        BuildMapPath(*npc, PathOf(*npc));
}

std::vector<Vector3> MapPath::Spread(const std::vector<Vector3>& path, float spacing) {
    std::vector<Vector3> places;
    if (path.empty() || spacing <= 0)
        return places;
    float way = 0; // from the leg's beginning to the next place
    for (size_t i = 1; i < path.size(); ++i) {
        const float leg = Distance(path[i - 1], path[i]);
        // What is left of the spacing carries over a bend: with legs of 50 and a spacing of 20,
        // dots lie at 0, 20 and 40, and the next leg starts at 10. A leg without length never
        // enters this loop, so nothing is divided by zero.
        for (; way < leg - SAME_PLACE; way += spacing)
            places.push_back(path[i - 1] + (path[i] - path[i - 1]) * (way / leg));
        way -= leg;
    }
    // The end gets a dot only when the spacing falls right on it. A path of a single point gets
    // its one dot here.
    if (way < SAME_PLACE)
        places.push_back(path.back());
    return places;
}

void MapPath::BuildMapPath(const Obj_Npc& npc, const std::vector<Vector3>& path) {
    const Vector3 npcPlace = npc.Position().vec3();
    const std::vector<Vector3> places = Spread(path, m_PathDelta);
    float angle = 0, delay = FIRST_DELAY;
    for (size_t i = 0; i < places.size(); ++i) {
        if (i + 1 < places.size())
            angle = GetAngle(m_Map->GetMapPos(places[i]), m_Map->GetMapPos(places[i + 1]));
        ShownDot& dot = m_Dots.emplace_back();
        // At the beast's own height, so that distances to it aren't lengthened by the waypoints'
        // height of 0.
        dot.place = {places[i].x, npcPlace.y, places[i].z};
        dot.lastNpcPlace = npcPlace;
        dot.isNear = Distance(dot.place, npcPlace) < m_PathDelta / 2;
        dot.npcId = npc.ObjID();
        dot.item = m_Pool.Take();
        dot.item->SetLocalEuler({0, 0, angle});
        if (auto* fade = dot.item->GetComponent<TweenAlpha>()) {
            fade->m_Delay = delay;
            fade->Replay();
        }
        delay += NEXT_DELAY;
    }
}

bool MapPath::Dot::IsPassed(const Vector3& npcPlace, float spacing) {
    const float distance = Distance(place, lastNpcPlace);
    // Passed when the beast stands on the dot, or when its last step was at least as long as the
    // way it still had to it, so a fast one can't leap over a dot.
    bool isPassed = Distance(npcPlace, place) < SAME_PLACE || Distance(npcPlace, lastNpcPlace) >= distance;
    if (lastDistance > 0) {
        // Once within two thirds of the spacing, 13.3 of 20, it stays near for good. Only then
        // does a growing distance count as passing; a beast that is still far may wind away from
        // the dot.
        isNear |= lastDistance * 3 < spacing * 2;
        isPassed |= isNear && distance > lastDistance; // it went by beside the dot
    }
    lastDistance = distance;
    lastNpcPlace = npcPlace;
    return isPassed;
}

void MapPath::Update() {
    std::erase_if(m_Dots, [&](ShownDot& dot) {
        const Obj_Npc* npc = ObjManager::Instance().FindNpcObjInScene(dot.npcId);
        if (npc == nullptr || npc->IsDie() || dot.IsPassed(npc->Position().vec3(), m_PathDelta)) {
            m_Pool.GiveBack(dot.item);
            return true;
        }
        const Vector2 place = m_Map->GetMapPos(dot.place); // the map's zoom may have changed
        dot.item->SetLocalPosition({place.x, place.y, 0});
        return false;
    });
}

} // namespace client
