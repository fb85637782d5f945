/*
 * Plays a local battle up to its start or end and saves a strip of pictures of that moment. Parse
 * turns the words into a Moment, BeginBattle chooses the battle, changes the scene and waits until
 * loading is over. For "end", EndBattle then brings the end about, either by letting tribes fall
 * at a given second or by letting thumbs play. Only after that does Run record, so the times of
 * the pictures count from there.
 */
#include "draw_blow/drawn_client.h"

#include "app/battle/battle_report.h"
#include "app/client_data.h"
#include "app/procedure/game_procedure.h"
#include "app/touches/battle_thumbs.h"
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_base.h"
#include "battle/local_battle.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obj_range.h"
#include "config/rows/card_id.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/table_manager.h"
#include "config/text/text_helper.h"
#include "core/clock.h"
#include "core/text.h"
#include "engine/input/input.h"
#include "ui/framework/ui_manager.h"

#include <cstdio>

using namespace client;

namespace {

constexpr const char* USAGE = R"(draw_moment PICTURE.png MOMENT [OPTIONS]
  Draws how a battle begins ("start") or ends ("end") for the player, as a strip of pictures of the whole screen.
  --place N     at its end, 1 unless told otherwise; the tribes before him stay, all others fall
  --battle N    row of the table CopyScene, 12 unless told otherwise
  --band N      people, 6 unless told otherwise
  --at S        second of the battle in which it ends; 0 lets two thumbs play for him until it does by itself
  --spot X,Z    where the player's tribe stands then
  --seed N
  --after MS    of the first picture, after the moment began
  --step MS     between two pictures
  --count N     of pictures, three in a row
  --size WxH    of each
  --language N  10 for English, which it is unless told otherwise, or 40 for Chinese
)";
constexpr int32_t TRIBES = 24;

struct Moment {
    std::string picture, name;
    int32_t place = 1, battle = 12, band = 6, seed = 1, language = 10;
    float at = 6; // seconds
    float x = 0, z = 0;
    bool hasSpot = false;
    int32_t after = 0, step = 300, count = 6; // ms
    int32_t width = 1280, height = 720;       // pixels

    static Moment Parse(const std::vector<std::string>& words) {
        // Picture and moment come first and each option brings one value, so the number of words
        // has to be even.
        if (words.size() < 2 || words.size() % 2 != 0 || (words[1] != "start" && words[1] != "end"))
            throw std::runtime_error(USAGE);
        Moment moment{.picture = words[0], .name = words[1]};
        const std::pair<const char*, int32_t*> numbers[] = {
            {"--place", &moment.place}, {"--battle", &moment.battle},    {"--band", &moment.band},
            {"--seed", &moment.seed},   {"--after", &moment.after},      {"--step", &moment.step},
            {"--count", &moment.count}, {"--language", &moment.language}};
        for (size_t i = 2; i < words.size(); i += 2) {
            const std::string &option = words[i], &value = words[i + 1];
            const auto* number = std::ranges::find(
                numbers, option, [](const auto& known) { return std::string(known.first); });
            // The table points into moment, so a known name writes straight to its field. An
            // unknown name, or a value such as "640x" that sscanf reads only in part, falls
            // through to the last branch and throws the usage.
            if (number != std::end(numbers))
                *number->second = Text::ToInt32(value);
            else if (option == "--at")
                moment.at = Text::ToFloat(value);
            else if (option == "--spot" && std::sscanf(value.c_str(), "%f,%f", &moment.x, &moment.z) == 2)
                moment.hasSpot = true;
            else if (option != "--size" ||
                     std::sscanf(value.c_str(), "%dx%d", &moment.width, &moment.height) != 2)
                throw std::runtime_error(USAGE);
        }
        return moment;
    }
};

void BeginBattle(const Moment& moment, DrawnClient& client) {
    constexpr int32_t A_NEWCOMERS = 60;
    LocalBattle::Choose({.CopySceneId = moment.battle,
                         .PlayerCount = TRIBES,
                         .Seed = moment.seed,
                         .HasPlayer = true,
                         .Score = A_NEWCOMERS});
    TribeChooseData& own =
        CombatManager::Instance().GetTribeChooseDataContainer().MainPlayerTribeChooseData();
    own.PlayerName = "Quick Heron";
    own.BornMaxMerCount = own.BornCurMerCount = moment.band;
    GameProcedure::ChangeScene(TableManager::GetCopySceneByID(moment.battle, 0)->SceneId);
    // Waits for the panel to come before waiting for it to go: just after the change of scene it
    // may not be up yet, and its absence would be taken for the end of loading.
    client.Until([] { return UIManager::IsShowLoadingPanel(); }, "the loading panel");
    client.Until([] { return CombatUtil::IsStatusEnter() && !UIManager::IsShowLoadingPanel(); },
                 "the battle");
}

// The last ones fall to each other, so that somebody has done it.
void Fell(Obj_Tribe& tribe, const Obj_Tribe* by) {
    // Without a killer the tribe falls all the same, only nobody is noted for it. The name noted
    // with the killer is that of a talent card.
    if (by != nullptr) {
        tribe.SetKillerObjId(by->ObjID());
        tribe.SetKillerNameId(TableManager::GetTalentCardByID(CardId::STONE, 0)->Name);
    }
    tribe.KillSelf();
    // One try may leave the tribe in the battle, so it is repeated, but at most three times, lest
    // the tool hang on a tribe that can't be eliminated.
    for (int32_t life = 0; life < 3 && !tribe.IsEliminated(); ++life) // ghosts and refuges
        CombatManager::Instance().CombatLogic()->TryEliminatePlayer(&tribe);
}

void PlayToTheEnd(DrawnClient& client) {
    BattleThumbs thumbs;
    // The condition does the playing itself: whenever Until asks, the thumbs act for the present
    // time, and then the battle is asked whether it is over.
    const auto play = [&] {
        thumbs.Play(Clock::Time());
        return BattleReport::IsOver();
    };
    client.Until(play, "the end");
    // Lets go of what the thumbs may still hold, so that it doesn't act on in the frames that are
    // recorded next.
    Input::Release();
}

void EndBattle(const Moment& moment, DrawnClient& client) {
    client.Until([] { return CombatUtil::IsStatusOpen(); }, "the battle's opening");
    // Returns before place and spot are looked at, so neither has an effect when the battle is
    // played out.
    if (moment.at == 0)
        return PlayToTheEnd(client);
    Obj_MainPlayer& player = *ObjManager::Instance().MainPlayer();
    const MyInt3 spot(Vector3{moment.x, 0, moment.z});
    // He is moved before the wait, so the seconds until the end pass with him already there.
    if (moment.hasSpot)
        player.ObjMovementLogic()->ForceMoveToPos(spot);
    client.Wait(moment.at);
    // Gathered before anyone falls, since a fall may change the objects that ObjRange is walking
    // over.
    std::vector<Obj_Tribe*> foes;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe != &player && tribe->GetForceType() == ForceType::ENEMY && !tribe->IsEliminated())
            foes.push_back(tribe);
    // For place 3 the first two foes stay and those from index 2 on fall; for place 1 all of them
    // fall and the player stays.
    const auto left = static_cast<size_t>(moment.place - 1);
    for (size_t i = left; i < foes.size(); ++i)
        Fell(*foes[i], &player);
    // He falls after the others, so that only those who are to come out before him still stand.
    // His killer is the first foe, who is one of them.
    if (moment.place > 1)
        Fell(player, foes[0]);
}

void Run(const Moment& moment) {
    ClientData::SetRoots({});
    DrawnClient client(moment.width, moment.height, 1.0f / 30);
    TextHelper::SetCurLanguage(moment.language);
    BeginBattle(moment, client);
    if (moment.name == "end")
        EndBattle(moment, client);
    // By default the six pictures are 300 ms apart, so the last shows the moment 1500 ms after the
    // first.
    Strip strip(moment.count, 3, moment.width, moment.height);
    client.Record(strip, moment.after, moment.step, [](int32_t) {});
    strip.Save(moment.picture);
}

} // namespace

int main(int argc, char** argv) {
    try {
        // The two pointers are a range that leaves out the program's name. Wrong usage is thrown
        // as well, so it is printed below and ends with 1.
        Run(Moment::Parse({argv + 1, argv + argc}));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
