#include "app/battle/battle_report.h"
#include "app/client_data.h"
#include "app/client_options.h"
#include "app/hosts/running_client.h"
#include "app/procedure/game_procedure.h"
#include "app/procedure/procedure_state_launch.h"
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
#include "engine/platform/window.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/scene_loader.h"
#include "ui/framework/ui_manager.h"

#include <cstdio>
#include <cstring>
#include <fstream>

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
constexpr float DELTA = 1.0f / 30;
constexpr int32_t COLUMNS = 3, GAP = 4, TRIBES = 24;

struct Moment {
    std::string picture, name;
    int32_t place = 1, battle = 12, band = 6, seed = 1, language = 10;
    float at = 6; // seconds
    float x = 0, z = 0;
    bool hasSpot = false;
    int32_t after = 0, step = 300, count = 6; // ms
    int32_t width = 1280, height = 720;       // pixels

    static Moment Parse(const std::vector<std::string>& words) {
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

template <typename F>
void Until(F isTrue, const char* what) {
    constexpr int64_t PATIENCE = 120'000'000'000; // nanoseconds
    const int64_t start = Clock::MonotonicNanoseconds();
    for (; !isTrue(); Engine::RunFrame())
        if (Clock::MonotonicNanoseconds() - start > PATIENCE)
            throw std::runtime_error(std::string(what) + " doesn't come");
}

void Wait(float seconds) {
    const float end = Clock::Time() + seconds - DELTA / 2;
    Until([end] { return Clock::Time() >= end; }, "the time");
}

void BeginBattle(const Moment& moment) {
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
    Until([] { return UIManager::IsShowLoadingPanel(); }, "the loading panel");
    Until([] { return CombatUtil::IsStatusEnter() && !UIManager::IsShowLoadingPanel(); }, "the battle");
}

// The last ones fall to each other, so that somebody has done it.
void Fell(Obj_Tribe& tribe, const Obj_Tribe* by) {
    if (by != nullptr) {
        tribe.SetKillerObjId(by->ObjID());
        tribe.SetKillerNameId(TableManager::GetTalentCardByID(CardId::STONE, 0)->Name);
    }
    tribe.KillSelf();
    for (int32_t life = 0; life < 3 && !tribe.IsEliminated(); ++life) // ghosts and refuges
        CombatManager::Instance().CombatLogic()->TryEliminatePlayer(&tribe);
}

void PlayToTheEnd() {
    BattleThumbs thumbs;
    const auto play = [&] {
        thumbs.Play(Clock::Time());
        return BattleReport::IsOver();
    };
    Until(play, "the end");
    Input::Release();
}

void EndBattle(const Moment& moment) {
    Until([] { return CombatUtil::IsStatusOpen(); }, "the battle's opening");
    if (moment.at == 0)
        return PlayToTheEnd();
    Obj_MainPlayer& player = *ObjManager::Instance().MainPlayer();
    const MyInt3 spot(Vector3{moment.x, 0, moment.z});
    if (moment.hasSpot)
        player.ObjMovementLogic()->ForceMoveToPos(spot);
    Wait(moment.at);
    std::vector<Obj_Tribe*> foes;
    for (Obj_Tribe* tribe : ObjRange<Obj_Tribe>())
        if (tribe != &player && tribe->GetForceType() == ForceType::ENEMY && !tribe->IsEliminated())
            foes.push_back(tribe);
    const auto left = static_cast<size_t>(moment.place - 1);
    for (size_t i = left; i < foes.size(); ++i)
        Fell(*foes[i], &player);
    if (moment.place > 1)
        Fell(player, foes[0]);
}

class Strip {
public:
    explicit Strip(const Moment& moment)
        : m_Moment(moment), m_Image(std::min(moment.count, COLUMNS) * (moment.width + GAP) - GAP,
                                    Rows() * (moment.height + GAP) - GAP) {}

    void Add(const Image& picture) {
        const int32_t x = m_Count % COLUMNS * (m_Moment.width + GAP), // the lowest row is an image's first
            y = (Rows() - 1 - m_Count / COLUMNS) * (m_Moment.height + GAP);
        for (int32_t row = 0; row < picture.height; ++row)
            std::memcpy(m_Image.Pixel(x, y + row), picture.Pixel(0, row),
                        static_cast<size_t>(picture.width) * 4);
        ++m_Count;
    }
    bool IsFull() const { return m_Count == m_Moment.count; }
    int32_t NextTime() const { return m_Moment.after + m_Count * m_Moment.step; }
    void Save() const {
        std::ofstream stream(m_Moment.picture, std::ios::binary);
        stream << m_Image.EncodePng();
        if (!stream.flush())
            throw std::runtime_error("can't write " + m_Moment.picture);
    }

private:
    int32_t Rows() const { return (m_Moment.count + COLUMNS - 1) / COLUMNS; }

    const Moment& m_Moment;
    Image m_Image;
    int32_t m_Count = 0;
};

void Draw(const Moment& moment, Window& window, HeadlessDisplay& undrawn) {
    Until([] { return ProcedureState_Launch::IsSuccess(); }, "the launch's end");
    TextHelper::SetCurLanguage(moment.language);
    BeginBattle(moment);
    if (moment.name == "end")
        EndBattle(moment);
    Strip strip(moment);
    const float start = Clock::Time();
    while (!strip.IsFull()) {
        const bool isDue = static_cast<int32_t>((Clock::Time() - start) * 1000 + 1) >= strip.NextTime();
        Engine::SetDisplay(isDue ? static_cast<Display*>(&window) : &undrawn);
        if (isDue)
            window.Capture([&](const Image& picture) { strip.Add(picture); });
        Engine::RunFrame();
    }
    strip.Save();
}

void Run(const Moment& moment) {
    ClientData::SetRoots({});
    Window window(WindowOptions{"", moment.width, moment.height, false, true});
    HeadlessDisplay undrawn;
    ClientOptions options;
    options.isHeadless = true;
    const RunningClient client(options, &window);
    Engine::SetDisplay(&undrawn);
    Clock::SetFixedDelta(DELTA);
    SceneLoader::Load("Lobby");
    Draw(moment, window, undrawn);
    Engine::SetDisplay(nullptr);
    ProcedureState_Launch::Stop();
    NodeTree::Clear();
}

} // namespace

int main(int argc, char** argv) {
    try {
        Run(Moment::Parse({argv + 1, argv + argc}));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
