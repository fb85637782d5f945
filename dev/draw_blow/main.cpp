/*
 * Sets up one battle, lets one thing happen in it and saves ten pictures of that as a strip. Run
 * launches the client, adds a LateTurns server if there is a delay, and calls Draw, which chooses
 * by the weapon's name between a beast, the camp and a blow between two tribes. Each way begins
 * the battle, places the tribes, gives them time to settle and then calls Record, whose callback
 * gives the command when the aim is over. With a server DrawLate sends the commands through it;
 * otherwise they go straight to the tribe.
 */
#include "drawn_client.h"
#include "late_turns.h"

#include "app/client_data.h"
#include "app/procedure/game_procedure.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obj_range.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/text.h"
#include "engine/animation/animation_player.h"
#include "hud/controls/game_move_input.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour_manager.h"
#include "ui/framework/ui_define.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <optional>

using namespace client;

namespace {

constexpr const char* USAGE = R"(draw_blow PICTURE.png WEAPON [OPTIONS]
  Draws a weapon's blow as a strip of ten pictures, a tenth of a second apart, as a battle shows it. WEAPON is a
  name such as "stone" or "trap"; another one lists them all. A boar, thrower or giant strikes back. A "camp" is made
  by a great band.
  --foe         the other tribe strikes, and the player's is hit
  --delay MS    from the client to the battle's server, and back: the player's commands are shown before their turns;
                it also tells what is seen first, and when. "walk" is a turn on the way
  --distance N  between the two, in world units
  --aim MS      how long it is aimed before
  --walk        the one that doesn't strike walks towards the other
  --after MS    of the first picture, after the aim began
  --step MS     between two pictures
  --size WxH    of each picture
)";
constexpr int32_t PLAIN_BATTLE = 11, STONE_CARD = 1, BAND = 5, GREAT_BAND = 8;
constexpr std::string_view WALK = "walk", CAMP = "camp";
constexpr std::string_view BEASTS[] = {"boar", "thrower", "giant"}; // as their rows are numbered
constexpr Vector2 OPEN_PLACE{-62, -18};
constexpr float FAR = 30;                     // where nobody is in the way
constexpr int32_t WIDTH = 1280, HEIGHT = 720; // pixels of the screen

// MAX stands for no skill: Draw turns off to DrawCamp before it would use the value, and DrawLate
// steers a walk by the move input instead.
const std::map<std::string_view, SkillIndex> WITHOUT_CARD = {{"roll", SkillIndex::SI_DODGE},
                                                             {"taunt", SkillIndex::SI_TAUNT},
                                                             {WALK, SkillIndex::MAX},
                                                             {CAMP, SkillIndex::MAX}};

struct Blow {
    std::string picture, weapon;
    bool isFoe = false, walks = false;
    float distance = 5;                         // world units
    int32_t aim = 500, after = 300, step = 100; // ms
    int32_t delay = -1;                         // ms; none in a battle without a server
    int32_t width = 500, height = 400;          // pixels of a picture

    // The first two words are the picture and the weapon. Flags stand alone, and every other
    // option takes the next word. An unknown option ends in the last branch, which throws the
    // usage just as a bad size does.
    static Blow Parse(const std::vector<std::string>& words) {
        if (words.size() < 2)
            throw std::runtime_error(USAGE);
        Blow blow{.picture = words[0], .weapon = words[1]};
        for (size_t i = 2; i < words.size(); ++i) {
            const std::string& option = words[i];
            if (option == "--foe" || option == "--walk") {
                (option == "--foe" ? blow.isFoe : blow.walks) = true;
                continue;
            }
            if (++i == words.size())
                throw std::runtime_error(USAGE);
            if (option == "--distance")
                blow.distance = Text::ToFloat(words[i]);
            else if (option == "--delay")
                blow.delay = Text::ToInt32(words[i]);
            else if (option == "--aim")
                blow.aim = Text::ToInt32(words[i]);
            else if (option == "--after")
                blow.after = Text::ToInt32(words[i]);
            else if (option == "--step")
                blow.step = Text::ToInt32(words[i]);
            else if (option != "--size" ||
                     std::sscanf(words[i].c_str(), "%dx%d", &blow.width, &blow.height) != 2)
                throw std::runtime_error(USAGE);
        }
        // Only DrawLate can steer a walk, and it needs a server, so a walk without a delay gets
        // one of 0: -1 becomes 0, while 80 stays.
        if (blow.weapon == WALK)
            blow.delay = std::max(blow.delay, 0);
        return blow;
    }
};

// The card, or none for what needs no card.
const Tab_TalentCard* FindCard(const std::string& weapon) {
    if (WITHOUT_CARD.contains(weapon))
        return nullptr;
    std::string known = "roll, taunt, walk, camp";
    for (const auto& [id, rows] : TableManager::GetTalentCard()) {
        // The name is what follows the first underscore: "icon_stone" would give "stone". Without
        // an underscore npos + 1 is 0, and the whole text is the name.
        const std::string name = rows[0]->SkillIcon.substr(rows[0]->SkillIcon.find('_') + 1);
        if (name == weapon)
            return rows[0];
        known += ", " + name;
    }
    throw std::runtime_error("there is no weapon \"" + weapon + "\"; there are " + known);
}

// Two tribes that do nothing by themselves, both with the weapon.
void BeginBattle(DrawnClient& client, const Tab_TalentCard* card, int32_t band = BAND) {
    GlobalConfig::AddOrUpdate("DEBUG", "IsOpenAI", "False");
    GlobalConfig::InitConfig();
    // Choose comes before the loop, which changes the tribes' data, and ChangeScene comes last, so
    // that the battle begins with the changed bands and cards.
    LocalBattle::Choose({.CopySceneId = PLAIN_BATTLE, .PlayerCount = 2, .Seed = 1, .HasPlayer = true});
    for (TribeChooseData& tribe :
         CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList()) {
        tribe.BornMaxMerCount = tribe.BornCurMerCount = band;
        if (card != nullptr) {
            // Other cards would otherwise stay beside this one. A card that isn't a main weapon
            // gets the stone card as company, so that the main hand isn't empty.
            tribe.TalentInfo.Clear();
            if (card->TalentSlot != static_cast<int32_t>(TalentSlot::TS_MAINWEAPON))
                tribe.TalentInfo[STONE_CARD] = 0;
            tribe.TalentInfo[card->Id] = 0;
        }
    }
    GameProcedure::ChangeScene(TableManager::GetCopySceneByID(PLAIN_BATTLE, 0)->SceneId);
    client.Until([] { return CombatUtil::IsCanOperate() && !UIManager::IsShowLoadingPanel(); }, "the battle");
    for (const auto& panel : {UIDefine::SkillBarRoot, UIDefine::MoveJoyStickRoot})
        UIManager::CloseUI(panel);
}

void Place(Obj_Tribe& tribe, float x, float z, MyInt3 direction) {
    tribe.ObjMovementLogic()->ForceMoveToPos(MyInt3(Vector3{x, 0, z}));
    tribe.FaceToDir(direction, true);
}

template <typename F>
void Record(const Blow& blow, DrawnClient& client, F onFrame) {
    // Between the two bands; one unit is some 55 pixels wide there.
    const float aside = blow.delay >= 0 ? 0 : blow.distance * 55 / 2;
    // At a distance of 5 and a width of 500 the middle lies at 777, so the cut starts at 527. At a
    // distance of 20 it would start at 940 and is held at 780, the last place where the width
    // still fits on the screen.
    const int32_t left =
        std::clamp(static_cast<int32_t>(WIDTH / 2 + aside) - blow.width / 2, 0, WIDTH - blow.width);
    Strip strip(10, 5, blow.width, blow.height, left, (HEIGHT - blow.height) / 2);
    // The callback runs in every frame, drawn or not. By default the pictures are due at 300 ms,
    // 400 ms and so on up to 1200 ms.
    client.Record(strip, blow.after, blow.step, onFrame);
    strip.Save(blow.picture);
}

// The player throws a stone at a beast of that kind, and it strikes back.
void DrawBeast(const Blow& blow, int32_t kind, DrawnClient& client) {
    BeginBattle(client, nullptr);
    const Obj_Npc* beast = nullptr;
    // Until asks this again before each frame, so the beast may come late. If there are several of
    // the kind, the last one in the range is taken.
    const auto find = [&] {
        for (const Obj_Npc* npc : ObjRange<Obj_Npc>())
            beast = npc->BaseAttrID() == kind ? npc : beast;
        return beast != nullptr;
    };
    client.Until(find, "the beast");
    const Vector3 place = beast->ShowPos();
    const MyInt3 right(1000, 0, 0);
    Obj_Tribe& player = *ObjManager::Instance().MainPlayer();
    Place(player, place.x - blow.distance, place.z, right);
    client.Wait(3);
    // The aim begins right before Record, so that time 0 there is the aim's beginning, from which
    // both --aim and --after are counted.
    player.AimSkillTargetStart(SkillIndex::SI_MAIN_WEAPON, right);
    bool isUsed = false;
    Record(blow, client, [&](int32_t time) {
        // The flag is touched only once the time is reached, so the first frame at or after the
        // aim's end strikes and the later ones find true.
        if (time >= blow.aim && !std::exchange(isUsed, true))
            player.UseSkill(SkillIndex::SI_MAIN_WEAPON, right);
    });
}

// Tells when a command is first seen.
class FirstSight {
public:
    void Look(int32_t time) {
        const Obj_MainPlayer& player = *ObjManager::Instance().MainPlayer();
        const Node& band = *ObjBehaviourManager::Instance().GetLogicObjBehaviour(player.ObjID())->GetNode();
        const ObjBehaviour& first =
            *ObjBehaviourManager::Instance().GetLogicObjBehaviour(player.GetFirstMer()->ObjID());
        auto* clips = first.Get<ModelComponent>()->ModelTransform()->GetComponent<AnimationPlayer>();
        if (!m_Place)
            m_Place = band.Position();
        // This is measured from the first place, not from frame to frame: a band that stops
        // further on still counts as going.
        Tell("goes", Distance(*m_Place, band.Position()) > 0.01f, time);
        for (const char* clip : {"Run", "Aim", "Throw", "Attack", "Cheer", "Roll"})
            Tell(clip, clips->IsPlaying(clip), time);
    }

private:
    void Tell(const std::string& what, bool isSeen, int32_t time) {
        // Prints changes only. Everything starts as not seen, so the answers no, no, yes, yes, no
        // give one line at the third and a "no more" line at the fifth.
        if (std::exchange(m_Seen[what], isSeen) != isSeen)
            std::printf("%5d ms: %s%s\n", time, isSeen ? "" : "no more ", what.c_str());
    }

    std::optional<Vector3> m_Place;
    std::map<std::string, bool> m_Seen;
};

// As the player's thumb would have it.
void DrawLate(const Blow& blow, SkillIndex hand, DrawnClient& client, LateTurns& server) {
    const Vector3 ahead{1, 0, 0}, aside{0, 0, 1};
    const Vector3 way = hand == SkillIndex::SI_DODGE ? ahead : aside; // only blows turn a band
    const bool isWalk = blow.weapon == WALK;
    server.Begin();
    client.Wait(1);
    FirstSight sight;
    // This sets the place from which "goes" is measured, so it has to come before the first
    // command.
    sight.Look(0);
    // A walk already goes one way here and turns when the aim is over. A taunt has no aim, and
    // everything else shows its aim first.
    if (isWalk)
        GameMoveInput::Instance().SetInputValue(0, 1);
    else if (hand != SkillIndex::SI_TAUNT)
        LockstepSender::Aim(hand, way);
    bool isUsed = false;
    Record(blow, client, [&](int32_t time) {
        sight.Look(time);
        if (time < blow.aim || std::exchange(isUsed, true))
            return;
        if (isWalk)
            GameMoveInput::Instance().SetInputValue(1, 0);
        else
            hand == SkillIndex::SI_TAUNT ? LockstepSender::UseTauntSkill()
                                         : LockstepSender::UseSkill(hand, way);
    });
}

void DrawCamp(const Blow& blow, DrawnClient& client) {
    BeginBattle(client, nullptr, GREAT_BAND);
    Obj_Tribe& player = *ObjManager::Instance().MainPlayer();
    Place(player, OPEN_PLACE.x, OPEN_PLACE.y, MyInt3(1000, 0, 0));
    client.Wait(3);
    // The camp is begun just before the pictures, so their times count from there. No command
    // follows, and the callback has nothing to do.
    player.BeginCampsite(true);
    Record(blow, client, [](int32_t) {});
}

void Draw(const Blow& blow, DrawnClient& client, LateTurns* server) {
    // Beasts are sorted out first, since FindCard would throw for their names. The index plus 1 is
    // the kind that DrawBeast looks for: "giant" is at index 2 and gives 3.
    const auto kind = std::ranges::find(BEASTS, blow.weapon);
    if (kind != std::end(BEASTS))
        return DrawBeast(blow, static_cast<int32_t>(kind - std::begin(BEASTS)) + 1, client);
    if (blow.weapon == CAMP)
        return DrawCamp(blow, client);
    const Tab_TalentCard* card = FindCard(blow.weapon);
    const auto hand = card ? static_cast<SkillIndex>(card->SkillIndex) : WITHOUT_CARD.at(blow.weapon);
    BeginBattle(client, card);

    Obj_Tribe* player = ObjManager::Instance().MainPlayer();
    Obj_Tribe* other = nullptr;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        other = tribe != player ? tribe : other;
    const MyInt3 right(1000, 0, 0);
    Place(*player, OPEN_PLACE.x, OPEN_PLACE.y, right);
    Place(*other, OPEN_PLACE.x + (server != nullptr ? FAR : blow.distance), OPEN_PLACE.y, -right);
    // The player stands on the left in either case; isFoe only changes who strikes, and with it
    // the direction.
    Obj_Tribe &attacker = blow.isFoe ? *other : *player, &victim = blow.isFoe ? *player : *other;
    const MyInt3 direction = blow.isFoe ? -right : right;
    if (hand == SkillIndex::SI_SUB_WEAPON)
        attacker.ObjTalentLogic()->UnlockSubWeaponTalent(static_cast<TalentSlot>(card->TalentSlot));
    client.Wait(3);
    // Between two people most weapons would miss.
    const float aside = victim.GetFirstMer()->ShowPos().z - victim.ShowPos().z;
    // Moves the band so that its first person, not its middle, stands in the line of the blow: if
    // that person's z is 0.4 above the band's, the band goes to -18.4 and the person to -18.
    Place(victim, victim.ShowPos().x, OPEN_PLACE.y - aside, blow.isFoe ? right : -right);
    client.Wait(1.5f);

    if (server != nullptr)
        return DrawLate(blow, hand, client, *server);
    attacker.AimSkillTargetStart(hand, direction);
    bool isUsed = false;
    Record(blow, client, [&](int32_t time) {
        if (time < blow.aim || std::exchange(isUsed, true))
            return;
        // A direction of 1000 is one unit, so a distance of 5 gives 5000 and the blow goes as far
        // as the other tribe was placed.
        attacker.UseSkill(hand, direction * MyFactor(blow.distance));
        if (blow.walks)
            victim.MoveTo(attacker.Position(), {});
    });
}

void Run(const Blow& blow) {
    ClientData::SetRoots({});
    // The fixed step of a sixtieth of a second ties the pictures' times to the count of frames,
    // not to how fast the machine draws them.
    DrawnClient client(WIDTH, HEIGHT, 1.0f / 60);
    std::optional<LateTurns> server;
    if (blow.delay >= 0) {
        server.emplace(static_cast<float>(blow.delay) * 0.001f);
        // Serve runs from the first frame of the battle on but sends nothing until DrawLate calls
        // Begin. The lambda holds the server by reference, so the server has to outlive every
        // frame that Draw runs.
        client.m_BeforeFrame = [&server] { server->Serve(); };
    }
    Draw(blow, client, server ? &*server : nullptr);
}

} // namespace

int main(int argc, char** argv) {
    try {
        Run(Blow::Parse({argv + 1, argv + argc}));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
