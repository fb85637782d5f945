/*
 * Makes the lobby's records known to scripts under names in Game.GlobeData. Each record has a
 * table of members that is passed to Expose together with the script's name for the type. The kind
 * of entry decides what a script may do: SCRIPT_FIELD lets it read and assign the field,
 * SCRIPT_READONLY_FIELD only read it. The tables are static, so they remain after the functions
 * return.
 */
#include "bridge/bridge.h"
#include "bridge/signed_in_player.h"

// The records that the lobby's data consist of.
namespace client {

namespace {

void ExposeItems() {
    using B = BackpackItem;
    // Scripts may assign every field listed for these two records.
    static constexpr ScriptMember item[] = {SCRIPT_FIELD(B, ItemId), SCRIPT_FIELD(B, ItemCount),
                                            SCRIPT_FIELD(B, ItemBeLookOvered)};
    Expose<B>("Game.GlobeData.BackpackItem", item);
    using S = SupplyBoxCardInfo;
    static constexpr ScriptMember card[] = {SCRIPT_FIELD(S, TalentCardId), SCRIPT_FIELD(S, Type),
                                            SCRIPT_FIELD(S, CardChipCount)};
    Expose<S>("Game.GlobeData.SupplyBoxCardInfo", card);
}

void ExposeGoals() {
    using M = MissionInfo;
    // Scripts may update how far a mission has come, but not what it is: its id, type, level,
    // text, icon and awards can only be read.
    static constexpr ScriptMember mission[] = {SCRIPT_FIELD(M, Progress),
                                               SCRIPT_FIELD(M, Target),
                                               SCRIPT_FIELD(M, State),
                                               SCRIPT_READONLY_FIELD(M, Id),
                                               SCRIPT_READONLY_FIELD(M, Type),
                                               SCRIPT_READONLY_FIELD(M, NeedLevel),
                                               SCRIPT_READONLY_FIELD(M, Text),
                                               SCRIPT_READONLY_FIELD(M, IconType),
                                               SCRIPT_READONLY_FIELD(M, MissionAwards)};
    Expose<M>("Game.GlobeData.MissionInfo", mission);
    using A = AchievementInfo;
    // Divided like the missions: progress, target and state can be assigned, the description
    // can't.
    static constexpr ScriptMember achievement[] = {SCRIPT_FIELD(A, Progress),
                                                   SCRIPT_FIELD(A, Target),
                                                   SCRIPT_FIELD(A, State),
                                                   SCRIPT_READONLY_FIELD(A, Id),
                                                   SCRIPT_READONLY_FIELD(A, Type),
                                                   SCRIPT_READONLY_FIELD(A, Level),
                                                   SCRIPT_READONLY_FIELD(A, FullLevel),
                                                   SCRIPT_READONLY_FIELD(A, Text),
                                                   SCRIPT_READONLY_FIELD(A, Title),
                                                   SCRIPT_READONLY_FIELD(A, IconType),
                                                   SCRIPT_READONLY_FIELD(A, IsScoreLevel)};
    Expose<A>("Game.GlobeData.AchievementInfo", achievement);
    using W = ActivityAward;
    // Nothing here can be assigned, not even the state, unlike in the star bonus below.
    static constexpr ScriptMember award[] = {SCRIPT_READONLY_FIELD(W, Id), SCRIPT_READONLY_FIELD(W, State)};
    Expose<W>("Game.GlobeData.ActivityAward", award);
    using S = StarBonusInfo;
    static constexpr ScriptMember bonus[] = {SCRIPT_FIELD(S, State), SCRIPT_READONLY_FIELD(S, Id)};
    Expose<S>("Game.GlobeData.StarBonusInfo", bonus);
}

} // namespace

// The one function here that can be called from outside; both groups are registered through it.
void ExposeLobbyRecords() {
    ExposeItems();
    ExposeGoals();
}

} // namespace client
