/*
 * Runs the people around the lobby's fire, each by a coroutine, Live(), that takes him from his
 * seat to the dance and back. The routines meet in shared state: Update() flips m_IsDancing when
 * m_TimeLeft runs out, and turns the whole round by m_Turn, depending on which seats are COMING or
 * DANCING. Start() must record the seats before PlanDance() gives them angles, and both must be
 * done before the routines begin.
 */
#include "app/lobby/lobby_stage.h"

#include "core/clock.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(LobbyStage, m_Members, m_Fire, m_View, m_Newcomers, m_Radius, m_RestTime, m_DanceTime)

constexpr float WALK_SPEED = 1.1f, TURN_SPEED = 24; // units and degrees a second
constexpr float STEP_FROM_SEAT = 0.4f;

void LobbyStage::Start() {
    m_TimeLeft = m_RestTime;
    for (size_t i = 0; i < m_Members.size(); ++i) {
        // An empty entry takes the stage's own place, so that seats and members keep the same
        // numbers.
        const Node* node = m_Members[i] ? m_Members[i]->GetNode() : GetNode();
        m_Seats.push_back({node->Position(), node->Rotation()});
    }
    PlanDance();
    for (size_t i = 0; i < m_Seats.size(); ++i)
        SitDown(int32_t(i));
}

// In the order of their seats and each near his own, so that nobody crosses another's way.
void LobbyStage::PlanDance() {
    std::vector<std::pair<float, Place*>> round;
    for (Place& seat : m_Seats) {
        const Vector3 way = seat.position - m_Fire->Position();
        round.emplace_back(std::atan2(way.x, way.z) * DEGREES, &seat);
    }
    std::ranges::sort(round);
    const float apart = 360 / float(std::max<size_t>(round.size(), 1));
    float first = 0;
    // The mean distance between the seats' angles and evenly spaced ones becomes the start, so
    // that the shifts to either side cancel out. Two seats at 10 and 150 degrees get places 180
    // apart: (10 + 150 - 180) / 2 = -10, so they dance at -10 and 170, each 20 degrees from his
    // seat.
    for (size_t i = 0; i < round.size(); ++i)
        first += (round[i].first - apart * float(i)) / float(round.size());
    for (size_t i = 0; i < round.size(); ++i)
        round[i].second->angle = first + apart * float(i);
}

void LobbyStage::SitDown(int32_t number) {
    const Ref<AnimationPlayer>& member = m_Members[size_t(number)];
    // A routine stopped in mid-dance leaves its COMING or DANCING behind, and a COMING that stays
    // would hold the round still.
    m_Seats[size_t(number)].inRound = Place::FREE;
    if (member && member->State("Sit") && member->State("StandUp"))
        StartRoutine(Live(member, number), std::to_string(number));
}

// Takes over the person, who is destroyed where there is no stage or no such seat. The old routine
// is stopped first, as it would go on moving whoever leaves. The new one gets the recorded seat,
// not the spot where the other may be dancing, and stays hidden if he was.
void LobbyStage::Seat(int32_t number, Node* person) {
    if (!s_Instance || number < 0 || size_t(number) >= s_Instance->m_Seats.size())
        return ResourceManager::DestroyResource(person);
    const auto place = size_t(number);
    Ref<AnimationPlayer>& member = s_Instance->m_Members[place];
    s_Instance->StopRoutines(std::to_string(number));
    person->SetParent(s_Instance->GetNode(), false);
    person->SetPosition(s_Instance->m_Seats[place].position);
    person->SetRotation(s_Instance->m_Seats[place].rotation);
    person->SetActive(!member || member->GetNode()->IsActiveSelf());
    if (member)
        ResourceManager::DestroyResource(member->GetNode());
    member = person->GetComponent<AnimationPlayer>();
    s_Instance->SitDown(number);
}

void LobbyStage::SetDancing(bool isDancing) {
    m_IsDancing = isDancing;
    m_TimeLeft = isDancing ? m_DanceTime : m_RestTime;
}

// There are three cases: true, false and no choice. Here !isMan asks whether a choice is missing,
// not whether it is the woman; without one neither comparison below holds, so both rings go out.
void LobbyStage::ShowNewcomers(std::optional<bool> isMan) {
    if (!s_Instance || !s_Instance->m_Newcomers)
        return;
    Node* newcomers = s_Instance->m_Newcomers;
    newcomers->SetActive(isMan.has_value());
    for (const Ref<AnimationPlayer>& member : s_Instance->m_Members)
        if (member)
            member->GetNode()->SetActive(!isMan);
    for (const auto& [name, isChosen] : {std::pair("Man", isMan == true), {"Woman", isMan == false}}) {
        Node* person = newcomers->Find(name);
        person->Find("Ring")->SetActive(isChosen);
        if (isMan)
            person->GetComponent<AnimationPlayer>()->CrossFade(isChosen ? "Wave" : "Stand");
    }
}

void LobbyStage::Update() {
    const auto count = [this](auto state) { return std::ranges::count(m_Seats, state, &Place::inRound); };
    // The round stands still while anybody is on his way, so that the place he walks to doesn't
    // move, and goes back to 0 when all have left. At 24 degrees a second a full turn takes 15
    // seconds.
    if (count(Place::COMING) + count(Place::DANCING) == 0)
        m_Turn = 0;
    else if (count(Place::COMING) == 0)
        m_Turn += TURN_SPEED * Clock::DeltaTime();
    m_TimeLeft -= Clock::DeltaTime();
    if (m_TimeLeft <= 0)
        SetDancing(!m_IsDancing);
    HoldCamera();
}

// A battle's camera would look for its player.
void LobbyStage::HoldCamera() const {
    const Node* view = m_Newcomers && m_Newcomers->IsActive() ? m_Newcomers->Find("View") : m_View.Get();
    const Camera* camera = Camera::Main();
    if (!view || !camera)
        return;
    camera->GetNode()->SetPosition(view->Position());
    camera->GetNode()->SetRotation(view->Rotation());
}

// The remainder is the distance to the nearest full turn: 358 gives -2 and counts, 350 gives -10
// and doesn't. The round crosses this window in a third of a second.
bool LobbyStage::IsBeforeSeat() const {
    return std::abs(std::remainder(m_Turn, 360.0f)) < 4;
}

// Angles run from the Z axis towards X, as atan2(x, z) measures them in PlanDance(), so a turn of
// 0 gives the planned place.
Vector3 LobbyStage::PlaceInDance(int32_t number) const {
    const float angle = m_Seats[size_t(number)].angle + m_Turn;
    return m_Fire->Position() + Quaternion::FromEuler({0, angle, 0}) * AXIS_Z * m_Radius;
}

static void Face(Node* node, Vector3 point) {
    point.y = node->Position().y;
    node->SetRotation(
        Slerp(node->Rotation(), Quaternion::Looking(point - node->Position()), Clock::DeltaTime() * 8));
}

Routine LobbyStage::Walk(Ref<AnimationPlayer> member, Vector3 to) {
    member->CrossFade("Walk");
    while (member && Distance(member->GetNode()->Position(), to) > 0.02f) {
        Node* node = member->GetNode();
        Face(node, to);
        node->SetPosition(MoveTowards(node->Position(), to, WALK_SPEED * Clock::DeltaTime()));
        co_await NextFrame();
    }
}

Routine LobbyStage::Dance(Ref<AnimationPlayer> member, int32_t number) {
    member->CrossFade("Dance");
    while (member && (m_IsDancing || !IsBeforeSeat())) {
        Node* node = member->GetNode();
        Vector3 place = PlaceInDance(number);
        // Half ahead, half towards the fire.
        Vector3 ahead = Quaternion::FromEuler({0, 50, 0}) * (m_Fire->Position() - place);
        Face(node, node->Position() + ahead);
        // At a radius of 1.7 the round moves about 0.71 units a second and this allows 1.65, so a
        // dancer who is behind catches up.
        node->SetPosition(MoveTowards(node->Position(), place, 1.5f * WALK_SPEED * Clock::DeltaTime()));
        co_await NextFrame();
    }
}

// From the seat to a step before it, or back.
Routine LobbyStage::Rise(Ref<AnimationPlayer> member, Vector3 seat, Vector3 front, bool isUp) {
    AnimationState* stand = member->State("StandUp");
    // Run backwards from 1 to 0, the same animation sits him down; its time also sets the position
    // below, which keeps the two together.
    stand->m_Speed = isUp ? 1 : -1;
    stand->m_Time = isUp ? 0 : 1;
    member->CrossFade("StandUp", isUp ? 0.2f : 0.3f);
    for (float part = stand->m_Time; isUp ? part < 1 : part > 0; part = stand->m_Time) {
        const float way = std::clamp(part, 0.0f, 1.0f);
        member->GetNode()->SetPosition(Lerp(seat, front, way * way * (3 - 2 * way)));
        co_await NextFrame();
        // The state belongs to the member, and the loop's own step reads it, so this check must
        // come first.
        if (!member)
            co_return;
    }
}

// Until he goes, which may be at any moment.
Routine LobbyStage::Live(Ref<AnimationPlayer> member, int32_t number) {
    Node* node = member->GetNode();
    const Vector3 seat = node->Position(), front = seat + node->Forward() * STEP_FROM_SEAT;
    const Quaternion seated = node->Rotation();
    member->Play("Sit");
    member->State("Sit")->m_Time = float(number) * 1.3f; // not all alike
    while (member) {
        while (member && !m_IsDancing)
            co_await NextFrame();
        m_Seats[size_t(number)].inRound = Place::COMING;
        co_await Seconds(0.35f * float(number));
        if (member)
            co_await Rise(member, seat, front, true);
        if (member)
            co_await Walk(member, PlaceInDance(number));
        // Set even if the member has gone, or his COMING would keep the others from turning.
        m_Seats[size_t(number)].inRound = Place::DANCING;
        if (member)
            co_await Dance(member, number);
        m_Seats[size_t(number)].inRound = Place::FREE;
        if (member)
            co_await Walk(member, front);
        for (float time = 0; member && time < 0.5f; time += Clock::DeltaTime()) {
            member->GetNode()->SetRotation(
                Slerp(member->GetNode()->Rotation(), seated, Clock::DeltaTime() * 10));
            co_await NextFrame();
        }
        if (member)
            co_await Rise(member, seat, front, false);
        if (member)
            member->CrossFade("Sit", 0.4f);
    }
}

} // namespace client
