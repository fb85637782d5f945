#include "app/client_data.h"
#include "app/hosts/client_host.h"
#include "battle/local_battle.h"
#include "core/text.h"
#include "count_effects/effect_counter.h"
#include "engine/assets/bundled_assets.h"

#include <cstdio>

using namespace client;

// effects_of_battle SCENE SEED: of the battle in that row of CopyScene. dev/count_effects/count_effects runs
// and judges many.
int main(int count, char** arguments) {
    if (count != 3)
        return 2;
    constexpr int32_t SCORES[] = {0, 300, 700, 1500}; // one for each step of the ladder of rivals
    try {
        const int32_t scene = Text::ToInt32(arguments[1]), seed = Text::ToInt32(arguments[2]);
        ClientData::SetRoots({});
        ClientHost host({}, nullptr);
        BundledAssets assets;
        ClientData::Load();
        EffectCounter effects;
        LocalBattle battle({.CopySceneId = scene,
                            .PlayerCount = 24,
                            .Seed = seed,
                            .HasPlayer = seed % 3 == 0,
                            .IsPlayedByBot = true,
                            .Score = SCORES[seed % 4]});
        effects.Fight(battle);
        effects.Print();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
