/*
 * Names the events that pass between game code and scripts, in three tables by direction: code to
 * code, code to scripts, scripts to code. An entry of type Event also fixes the argument types, so
 * a sender is checked at compile time and the handler's arguments are read back by position. The
 * bare names have no such check, and there sender and receiver must agree on the arguments between
 * themselves. The entries are compile-time constants over string literals: they hold no state and
 * need no set-up before use.
 */
#pragma once

#include "core/define/obj_type.h"
#include "core/define/team_type.h"
#include "core/math/my_int3.h"
#include "event/event.h"
#include "event/event_records.h"

namespace client {

// Declaring these is enough here, because they appear only inside Ref or shared_ptr or behind a
// pointer, and the bodies of Event's member templates are compiled only where they are used. This
// keeps a widely included header from pulling in the game objects. A source that dispatches or
// handles such an event may need the full class and then includes its header itself.
class Obj_Altar;
class Obj_Npc;
class Obj_TalentCardItem;
class Obj_Tribe;
class OwnSkillData;
class ShowMainWeaponLogic;
class TalentCard;
class UIFlyEffectHandler;
class UIFlyResHandler;
struct AuthorityData;
// With its underlying type given, an enum can be passed by value before its enumerators are known.
// The type after the colon must be the same as in the full definition, or a source that sees both
// does not compile. The same holds for WheelType.
enum class SkillIndex : int32_t;
enum class WheelType : int32_t;

// The names of all events. The value is what travels and what receivers compare; it often differs from the
// field, and odd spellings are the names themselves. One value in two tables names two separate events.

// Code to code.
struct CCEventDefine {
    // Dispatch takes every argument, so code that has no time passes std::nullopt, which travels
    // as an empty value. A script may leave it out altogether. For object 7, both the values (7,
    // none) and the single value (7) give the handler 7 and nullopt, since Read tests for a
    // missing position as well as for an empty value.
    static constexpr Event<void(int32_t objId, std::optional<int32_t> time)> CombatResetRefreshEventDataCD{
        "CombatResetRefreshEventDataCD"};
    // A record travels as its members in the order that Members() gives them, and the handler's
    // side fills a default-constructed record from the same positions. Reordering the members
    // therefore changes what a script has to send. Members() must be callable on a const record as
    // well, because sending goes through a const reference.
    static constexpr Event<void(Events::Revival)> CombatReviveTribeObj{"CombatReviveTribeObj"};
    static constexpr Event<void(int32_t objId, bool isForceEliminate)> CombatTribeDie{"CombatTribeDie"};
    // A record has to be the event's one argument: only then does Unpack rebuild it from its
    // members. To add something to such an event, add a member at the end of the record and not a
    // second argument here. Handlers that take the record itself then still compile, while those
    // that take it member by member need the new parameter.
    static constexpr Event<void(Events::NpcDamage)> CombatCutHp{"CombatCutHp"};
    static constexpr Event<void(Events::NpcHealing)> CombatAddHp{"CombatAddHp"};
    // The combat counters are keyed by a 64-bit guid, while events about an object carry a 32-bit
    // objId. An objId passed here converts without an error, and -1 would arrive as
    // 18446744073709551615, so check which of the two the sender has at hand.
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddDieTimes{"CombatAddDieTimes"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddEliminateMerNum{
        "CombatAddEliminateMerNum"};
    static constexpr Event<void(Events::SkillHealing)> CombatAddSkillHealSelfCount{
        "CombatAddSkillHealSelfCount"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatBreakShield{"CombatBreakShield"};
    static constexpr Event<void(uint64_t guid, int32_t time)> CombatAddOccupyTime{"CombatAddOccupyTime"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddSupplementNum{
        "CombatAddSupplementNum"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddGetPropsNum{"CombatAddGetPropsNum"};
    // Takes TribeDamage, where CombatCutHp above takes NpcDamage. One method cannot take both
    // records as they are; it would have to be written for members that the two have in common.
    static constexpr Event<void(Events::TribeDamage)> CombatDamage{"CombatDamage"};
    // Adding and subtracting share the ItemCount record, and Unpack hands a handler the arguments
    // but not the event's name. One method listening to both could not tell them apart by the
    // event, so give each its own.
    static constexpr Event<void(Events::ItemCount)> CombatAddSceneItem{"CombatAddSceneItem"};
    static constexpr Event<void(Events::HeapPoint)> CombatReleaseResHeapPoint{"CombatReleaseResHeapPoint"};
    static constexpr Event<void(Events::ItemCount)> CombatSubSceneItem{"CombatSubSceneItem"};
    // Carries the card without a time; the time in use goes separately through
    // CombatUpdateUseWeaponTime, which adds the slot as well.
    static constexpr Event<void(uint64_t guid, int32_t talentCardId)> CombatAddUsedWeaponData{
        "CombatAddUsedWeaponData"};
    // Seven events in this table share the Counted record, among them CombatAddAltarCutResData and
    // CombatAddSocialSkillCount further down. A change to its members reaches all seven, with
    // their senders and handlers.
    static constexpr Event<void(Events::Counted)> CombatAddHitNumOfTalentCard{"CombatAddHitNumOfTalentCard"};
    static constexpr Event<void(Events::Counted)> CombatAddBlueWeaponDefendCount{
        "CombatAddBlueWeaponDefendCount"};
    static constexpr Event<void(Events::Counted)> CombatAddYellowWeaponEffectCount{
        "CombatAddYellowWeaponEffectCount"};
    static constexpr Event<void(Events::Counted)> CombatAddGameblerPointHitCount{
        "CombatAddGameblerPointHitCount"};
    static constexpr Event<void(Events::Counted)> CombatAddGotResData{"CombatAddGotResData"};
    // No amount travels, so one dispatch can only stand for one dodge: three dodges take three
    // dispatches. The events with a number argument can report several at once.
    static constexpr Event<void(uint64_t guid)> CombatAddDodgeCount{"CombatAddDodgeCount"};
    // The card is a bare pointer that gives the receiver no ownership. Dispatch suits it, since
    // the handlers have run before it returns and the sender's card is still there. If it were
    // enqueued, the card would have to live until the queue runs, and a handler that keeps the
    // card beyond its call needs its own assurance of that.
    static constexpr Event<void(uint64_t guid, TalentSlot slot, const TalentCard* card)> CombatAddTalentCard{
        "CombatAddTalentCard"};
    // The time is unsigned here and in the weapon and poison times below, but signed in
    // CombatAddOccupyTime. A negative difference does not stay negative: 5 - 8 would arrive as
    // 4294967293, so the sender must subtract the earlier time from the later one.
    static constexpr Event<void(uint64_t guid, uint32_t time)> CombatAddTotalStandTime{
        "CombatAddTotalStandTime"};
    static constexpr Event<void(uint64_t guid)> CombatAddAltarCount{"CombatAddAltarCount"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddAltarCutRedMer{
        "CombatAddAltarCutRedMer"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddAltarCutYellowMer{
        "CombatAddAltarCutYellowMer"};
    static constexpr Event<void(Events::Counted)> CombatAddAltarCutResData{"CombatAddAltarCutResData"};
    static constexpr Event<void(uint64_t guid)> CombatAddPickAirDropCount{"CombatAddPickAirDropCount"};
    static constexpr Event<void(uint64_t guid)> CombatAddPickGraveCount{"CombatAddPickGraveCount"};
    static constexpr Event<void(Events::Counted)> CombatAddSocialSkillCount{"CombatAddSocialSkillCount"};
    static constexpr Event<void(uint64_t guid)> CombatAddTauntSkillCount{"CombatAddTauntSkillCount"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddEnchantMember{
        "CombatAddEnchantMember"};
    static constexpr Event<void(uint64_t guid, int32_t number)> CombatAddPlunderGainCount{
        "CombatAddPlunderGainCount"};
    // Only the guid travels, so a handler that wants to compare against a maximum has to fetch the
    // present number itself. CombatTryChangeMaxHitDownDistance brings its candidate value along.
    static constexpr Event<void(uint64_t guid)> CombatTryChangeMaxMerNum{"CombatTryChangeMaxMerNum"};
    static constexpr Event<void(uint64_t guid, int32_t distance)> CombatTryChangeMaxHitDownDistance{
        "CombatTryChangeMaxHitDownDistance"};
    // This distance is a MyFactor, while the hit-down distance above is an int32_t. The type
    // written here is the one that the value is read back as, so the two events are not
    // interchangeable even for the same length.
    static constexpr Event<void(uint64_t guid, MyFactor distance)> CombatAddTotalMoveDistance{
        "CombatAddTotalMoveDistance"};
    static constexpr Event<void(uint64_t guid, int32_t change)> CombatAddTotalLostMerNum{
        "CombatAddTotalLostMerNum"};
    static constexpr Event<void(Events::MerOutOfTeam)> CombatKillMerOutTeam{"CombatKillMerOutTeam"};
    // The positions are guid 0, card 1, slot 2 and time 3, and scripts know the arguments by these
    // alone. A new argument in the middle would move the later ones; put it at the end, as
    // std::optional if senders may leave it out.
    static constexpr Event<void(uint64_t guid, int32_t talentCardId, TalentSlot slot, uint32_t time)>
        CombatUpdateUseWeaponTime{"CombatUpdateUseWeaponTime"};
    static constexpr Event<void(Events::NpcDeath)> CombatOnNpcDie{"CombatOnNpcDie"};
    static constexpr Event<void(Events::Help)> CombatOnRevive{"CombatOnRevive"};
    static constexpr Event<void(uint64_t guid)> CombatOnCampsite{"CombatOnCampsite"};
    static constexpr Event<void(uint64_t guid, int32_t damage)> CombatOnPoisionDamage{
        "CombatOnPoisionDamage"};
    static constexpr Event<void(uint64_t guid, uint32_t time)> CombatOnUpdatePoisionTime{
        "CombatOnUpdatePoisionTime"};
    static constexpr Event<void(int32_t objId)> ImpactImmune{"ImpactImmune"};
    // The number is a position and not an object's id as in ImpactImmune above. Both are int32_t,
    // so the compiler does not notice when one is passed for the other.
    static constexpr Event<void(int32_t position)> GU_ChangeWeaponEvent{"GU_ChangeWeaponEvent"};
    // The name goes as a text id, so the receiver has to look the text up. Events with a
    // std::string, such as UI_ShowCommmonTextTip, carry the finished text instead.
    static constexpr Event<void(int32_t nameTextId)> UI_MainPlayer_SubWeapon_Unlock{
        "UI_MainPlayer_SubWeapon_Unlock"};
    static constexpr Event<void(int32_t nameTextId)> UI_MainPlayer_SubWeapon_Pick{
        "UI_MainPlayer_SubWeapon_Pick"};
    static constexpr Event<void(int32_t nameTextId, bool isInHand)> UI_MainPlayer_SubWeapon_PickAgain{
        "UI_MainPlayer_SubWeapon_PickAgain"};
    // The handler's string is read into a tuple that lives only as long as the call. A handler
    // that takes it by reference and wants to show it later must copy it.
    static constexpr Event<void(std::string text)> UI_ShowCommmonTextTip{"UI_ShowCommmonTextTip"};
    static constexpr Event<void(SkillIndex index, Ref<OwnSkillData> skill)> UI_UpdateSkillShowData{
        "UI_UpdateSkillShowData"};
    // An event without arguments sends an empty list, and its handler takes nothing but its
    // receiver, so it has to fetch the state it shows. Giving such an event an argument later
    // makes each plain Dispatch() or Enqueue() of it fail to compile, which helps to find the
    // senders.
    static constexpr Event<void()> UI_ActiveMainWeapon{"UI_ActiveMainWeapon"};
    static constexpr Event<void(int32_t resourceType, Ref<UIFlyResHandler> handler)> UI_RegistTopResIcon{
        "UI_RegistTopResIcon"};
    // Carries no resource type, so unlike the registration above it cannot single out one icon.
    static constexpr Event<void()> UI_CleanTopResIcon{"UI_CleanTopResIcon"};
    // Both 0 when the finger is on the wheel's centre. The panel that takes the choice gets the data.
    static constexpr Event<void(float y, float x, bool isEnd, int32_t data, WheelType wheel)>
        UI_JoyStickArrowChange{"UI_JoyStickArrowChange"};
    static constexpr Event<void(Events::BattleTip)> UI_ShowBattleTip{"UI_ShowBattleTip"};
    // Send this by the same route as UI_ShowBattleTip. If the showing waits in the queue while the
    // closing is dispatched, the closing runs first and the tip appears afterwards with nothing
    // left to close it.
    static constexpr Event<void()> UI_CloseBattleTip{"UI_CloseBattleTip"};
    static constexpr Event<void(Events::MerCountChange)> UI_TribeMerCountChange{"UI_TribeMerCountChange"};
    // Only the object's id is sent, not the new maximum, so the handler reads that from the
    // object. The change of the count itself above brings a record.
    static constexpr Event<void(int32_t objId)> UI_TribeMerMaxCountChange{"UI_TribeMerMaxCountChange"};
    static constexpr Event<void()> UI_CombatPreEnter{"UI_CombatPreEnter"};
    static constexpr Event<void()> UI_CombatEnter{"UI_CombatEnter"};
    static constexpr Event<void()> UI_CombatOver{"UI_CombatOver"};
    static constexpr Event<void(Events::TeamMessage)> UI_TeamMessage{"UI_TeamMessage"};
    static constexpr Event<void(Events::Emotion)> UI_Emotion{"UI_Emotion"};
    static constexpr Event<void(Events::BodyTip)> UI_BodyTip{"UI_BodyTip"};
    static constexpr Event<void()> UI_ShowSafeAreaTip{"UI_ShowSafeAreaTip"};
    // The type goes along because the percentage alone does not tell which way it is to be shown.
    // A handler has to look at both.
    static constexpr Event<void(float percent, CampPercentShowType type)> UI_UpdateCampPercent{
        "UI_UpdateCampPercent"};
    static constexpr Event<void()> UI_CampPlayEffect{"UI_CampPlayEffect"};
    static constexpr Event<void()> UI_CloseEmotionBtn{"UI_CloseEmotionBtn"};
    // Despite the field's name a finished text arrives and not a number, so any wording and
    // formatting is done by the sender.
    static constexpr Event<void(std::string text)> UI_ShowTribeWaveNum{"UI_ShowTribeWaveNum"};
    static constexpr Event<void(float percent)> UI_UpdateGhostRevivePercent{"UI_UpdateGhostRevivePercent"};
    static constexpr Event<void()> UI_MainPlayerBecameGhost{"UI_MainPlayerBecameGhost"};
    static constexpr Event<void(bool isDouble)> UI_UpdateDoubleExp{"UI_UpdateDoubleExp"};
    static constexpr Event<void(Events::DoubleExp)> UI_UseDoubleExp{"UI_UseDoubleExp"};
    static constexpr Event<void()> UI_CloseDoubleExpUI{"UI_CloseDoubleExpUI"};
    static constexpr Event<void(TeamType ownTeam)> UI_ShowPlayerRankList{"UI_ShowPlayerRankList"};
    static constexpr Event<void()> UI_CloseShowMainWeaponUI{"UI_CloseShowMainWeaponUI"};
    // This one carries the target and the next one the asker, each as a different Ref type, so a
    // handler written for one does not fit the other.
    static constexpr Event<void(Ref<UIFlyEffectHandler> target)> UI_SetFlyEffectTarget{
        "UI_SetFlyEffectTarget"};
    static constexpr Event<void(Ref<ShowMainWeaponLogic> asker)> UI_NotifySetFlyEffectTarget{
        "UI_NotifySetFlyEffectTarget"};
    static constexpr Event<void()> GM_CreatFlyEffect{"GM_CreatFlyEffect"};
    static constexpr Event<void(int32_t talentCardId)> UI_ShowWeaponFlyEffect{"UI_ShowWeaponFlyEffect"};
    // From here on many values lack the UI_ of their field: this one travels as
    // LaunchProgressUpdate. A listener that goes by text, such as a script, has to use the value;
    // code that uses the field is not concerned.
    static constexpr Event<void(float progress, std::string text)> UI_LaunchProgressUpdate{
        "LaunchProgressUpdate"};
    static constexpr Event<void(std::string question)> UI_LaunchResUpdateAskIsDownload{
        "LaunchResUpdateAskIsDownload"};
    static constexpr Event<void(std::string question)> UI_LaunchForceUpdateAskIsDownload{
        "LaunchForceUpdateAskIsDownload"};
    static constexpr Event<void()> UI_MainPlayerBorn{"MainPlayerBorn"};
    // MainPlayerDie, MainPlayerRevive, BattleEvent_ResourceChange and
    // BattleEvent_StartBuildingCampsite also occur as values in CLEventDefine. Dispatching the
    // event here goes to the code's handlers; what scripts are to be told under the same text is
    // sent separately through the other table.
    static constexpr Event<void()> UI_MainPlayerDie{"MainPlayerDie"};
    static constexpr Event<void()> UI_MainPlayerRevive{"MainPlayerRevive"};
    static constexpr Event<void()> UI_MainPlayerDisableUseSkill{"MainPlayerDisableUseSkill"};
    static constexpr Event<void()> UI_MainPlayerMerCountChange{"MainPlayerMerCountChange"};
    static constexpr Event<void()> UI_MainPlayerMaxMerCountChange{"MainPlayerMaxMerCountChange"};
    // Hit points that no blow took, as when the battle wears on, have cost him a companion.
    static constexpr Event<void()> UI_MainPlayerWearsDown{"UI_MainPlayerWearsDown"};
    static constexpr Event<void()> UI_BattleEvent_ResourceChange{"BattleEvent_ResourceChange"};
    static constexpr Event<void()> UI_MainPlayerMeatLimitChange{"MainPlayerMeatLimitChange"};
    static constexpr Event<void()> UI_BattleEvent_WeaponRankChange{"BattleEvent_WeaponRankChange"};
    static constexpr Event<void()> UI_BattleEvent_OpenSkillMark{"BattleEvent_OpenSkillMark"};
    static constexpr Event<void()> UI_BattleEvent_CloseSkillMark{"BattleEvent_CloseSkillMark"};
    static constexpr Event<void(Vector3 direction)> UI_MainPlayerMoveStickChange{"MainPlayerMoveStickChange"};
    // The shared_ptr keeps the data alive for as long as a receiver holds its copy, and const
    // leaves receivers only reading. The talent's red point below needs no more than a card id.
    static constexpr Event<void(std::shared_ptr<const AuthorityData> authority)> UI_AuthorityUnActiveRedPoint{
        "AuthorityUnActiveRedPoint"};
    static constexpr Event<void(int32_t talentCardId)> UI_AuthorityUnActiveTalentRedPoint{
        "AuthorityUnActiveTalentRedPoint"};
    static constexpr Event<void(int32_t skillId)> UI_SkillBreak{"SkillBreak"};
    static constexpr Event<void()> UI_RefreshTechCardInfo{"RefreshTechCardInfo"};
    static constexpr Event<void()> UI_RefreshTalentChange{"RefreshTalentChange"};
    static constexpr Event<void()> UI_ResetJoyStick{"ResetJoyStick"};
    // Both arguments are floats, so a swap still compiles. Dispatch(2.0f, 0.5f) means a zoom of 2
    // and half a second, in that order.
    static constexpr Event<void(float zoom, float seconds)> UI_SetLittleMapScale{"SetLittleMapScale"};
    // Adding brings the object, while UI_RemoveNpcInfoHead brings only its id. A receiver should
    // therefore file what it creates under the object's id, or it cannot find it again when the
    // removal arrives. The altar and weapon infos below work the same way.
    static constexpr Event<void(Ref<Obj_Npc> npc)> UI_AddNpcInfoHead{"AddNpcInfoHead"};
    static constexpr Event<void(int32_t objId)> UI_RemoveNpcInfoHead{"RemoveNpcInfoHead"}; // gone by then
    static constexpr Event<void(Ref<Obj_Npc> npc)> UI_AddNpcInfoSummoned{"AddNpcInfoSummoned"};
    // The percentage is a MyFactor here and a float in the camp and ghost events above, so the
    // three are not read back as the same type.
    static constexpr Event<void(Ref<Obj_Tribe> tribe, MyFactor percent)> UI_RefreshPermanentShield{
        "RefreshPermanentShield"};
    // Gain and loss use one record, and the handler is not told the event's name. Whether the
    // player won or lost the resource is therefore said by which event was raised, and each needs
    // a method of its own.
    static constexpr Event<void(Events::ResourceChange)> UI_MainPlayerAddRes{"MainPlayerAddRes"};
    static constexpr Event<void(Events::ResourceChange)> UI_MainPlayerSubRes{"MainPlayerSubRes"};
    // The two numbers have no names here and are of one type, so nothing catches a swap. Before
    // adding a sender, compare an existing one with the handler.
    static constexpr Event<void(int32_t, int32_t)> UI_MainPlayerAddTechCard{"MainPlayerAddTechCard"};
    static constexpr Event<void(Ref<Obj_Altar> altar)> UI_AddAltarInfo{"AddAltarInfo"};
    // By the object's id, since it is gone by then; so is the weapon.
    static constexpr Event<void(int32_t objId)> UI_RemoveAltarInfo{"RemoveAltarInfo"};
    static constexpr Event<void(Ref<Obj_TalentCardItem> weapon)> UI_AddWeaponInfo{"AddWeaponInfo"};
    static constexpr Event<void(int32_t objId)> UI_RemoveWeaponInfo{"RemoveWeaponInfo"};
    static constexpr Event<void()> UI_BattleEvent_CancelCampsite{"BattleEvent_CancelCampsite"};
    static constexpr Event<void()> UI_BattleEvent_EndCampsite{"BattleEvent_EndCampsite"};
    // The flag tells that something is disabled, so a handler that sets an enabled state has to
    // negate it: true arrives when campsites are turned off. The same goes for the weapon change
    // and the skills below.
    static constexpr Event<void(bool isDisabled)> UI_Impact_CampsiteDisable{"Impact_CampsiteDisable"};
    static constexpr Event<void(bool isDisabled)> UI_Impact_ChangeTalentCardDisable{
        "Impact_ChangeTalentCardDisable"};
    static constexpr Event<void(int32_t buildingTime)> UI_BattleEvent_StartBuildingCampsite{
        "BattleEvent_StartBuildingCampsite"};
    // The slot is a plain number that belongs to the wheel given with it, whereas the next event
    // carries a TalentSlot. The icon goes as text between the two, so the number is read at
    // position 2.
    static constexpr Event<void(WheelType wheel, std::string icon, int32_t slot)>
        UI_BattleEvent_WeaponWheelSelect{"BattleEvent_WeaponWheelSelect"};
    static constexpr Event<void(TalentSlot slot, bool hadWeapon)> UI_BattleEvent_TalentSlotWeaponChange{
        "BattleEvent_TalentSlotWeaponChange"};
    static constexpr Event<void(std::string text)> UI_OpenEmptyHeap{"OpenEmptyHeap"};
    // The value says Friend where the field says Self. Search for CombatAddHealFriendCount when
    // following this event by its text, and do not confuse it with CombatAddSkillHealSelfCount,
    // which takes another record.
    static constexpr Event<void(Events::Healing)> CombatAddHealSelfCount{"CombatAddHealFriendCount"};
    // The value lacks the c of Switch. Correcting it here alone would part it from any listener
    // that still compares the old text.
    static constexpr Event<void(Events::WeaponSwitch)> CombatSwitchWeaponType{"CombatSwithWeaponType"};
    static constexpr Event<void(Events::BuffTime)> CombatUpdateBuffRemainTime{"CombatBuffRemainTime"};
    static constexpr Event<void(std::string text)> UI_LaunchFailed{"LaunchResUpdateFailed"};
    static constexpr Event<void(Events::WeaponLevelUp)> UI_MainPlayer_MainWeapon_LevelUp{
        "UI_MainWeapon_LevelUp"};
    // Travels as Impact_SkillSilence, unlike its neighbours UI_Impact_CampsiteDisable and
    // UI_Impact_ChangeTalentCardDisable, whose values follow their fields.
    static constexpr Event<void(bool isDisabled)> UI_Impact_SkillDisable{"Impact_SkillSilence"};
    // Here the field lacks the m of Campsite and the value has it, so a search for the one
    // spelling does not find the other.
    static constexpr Event<void(int32_t destroyTime)> UI_BattleEvent_DestroyCapsite{
        "BattleEvent_DestroyCampsite"};

    // The battle's news. MessageTipLogic names the panel that tells each of them. They are dispatched: it
    // drops what happens while a battle catches up.
    static constexpr Event<void(Events::BattleEvent)> ShowBattleEventTip{"ShowBattleEventTip"};
    // It names no tip, so it can only mean whichever one is up. Dispatch it as the showing is
    // dispatched, so that the two keep their order.
    static constexpr Event<void()> CloseBattleEventTip{"CloseBattleEventTip"};
    static constexpr Event<void(Events::BattleKill)> ShowBattleKillTip{"ShowBattleKillTip"};
    static constexpr Event<void(std::string text)> ShowBattleEliminateTip{"ShowBattleEliminateTip"};
    static constexpr Event<void(Events::BattleStage)> ShowBattleStageTip{"ShowBattleStageTip"};
    static constexpr Event<void()> CloseBattleStageTip{"CloseBattleStageTip"};
    static constexpr Event<void(Events::CombatOpen)> ShowCombatOpenTip{"ShowCombatOpenTip"};
    // Two flags of one type, with the win first: (false, true) is a defeat from which the player
    // can still revive, and (true, false) a win. Swapping them compiles and tells the opposite.
    static constexpr Event<void(bool isWon, bool canRevive)> ShowBattleResultTip{"ShowBattleResultTip"};
    static constexpr Event<void()> CloseBattleResultTip{"CloseBattleResultTip"};
    // By a row of the message table, and what its text names.
    static constexpr Event<void(int32_t messageId, ValueList args)> ShowBattleNoticeTip{
        "ShowBattleNoticeTip"};
    // The list counts as one argument: a message with two names to fill in travels as two values,
    // the id at position 0 and the list at position 1, and not as three. The handler takes the
    // list whole and must itself see that it has as many entries as the text needs.
    static constexpr Event<void(int32_t messageId, ValueList args)> ShowPlayerOperationTip{
        "ShowPlayerOperationTip"};
    static constexpr Event<void(int32_t messageId, ValueList args)> ShowTalentUnlockTip{
        "ShowTalentUnlockTip"};
    static constexpr Event<void(int32_t talentCardId)> ShowTalentQuickChangeTip{"ShowTalentQuickChangeTip"};
    // The player waits for his revival; he is out and watches his team.
    static constexpr Event<void(bool isShown)> ShowDeathBar{"ShowDeathBar"};
    // Showing and hiding are one event with a flag, like ShowDeathBar, and there is no closing
    // event to go with it. Whoever sends true must also see that false follows.
    static constexpr Event<void(bool isShown)> ShowEliminateLook{"ShowEliminateLook"};

    // Names without arguments of their own: the tutorial's one handler serves many (DispatchEventToCGuide),
    // and scripts may listen to the rest.
    static constexpr std::string_view CombatAddTribeEnergy = "CombatAddTribeEnergy";
    // These constants have no Dispatch of their own; the name is handed to a dispatcher, and the
    // arguments are not checked against anything here. One of them can later become an Event: that
    // converts to std::string_view by itself, so code that passes it as a name still compiles.
    static constexpr std::string_view CombatDelTribeEnergy = "CombatDelTribeEnergy";
    static constexpr std::string_view CombatAddExp = "CombatAddExp";
    static constexpr std::string_view CombatResourceChange = "CombatResourceChange";
    static constexpr std::string_view UI_ChangeWeaponSkillBar = "UI_ChangeWeaponSkillBar";
    static constexpr std::string_view UI_ClearUnlockNewTalentCardTip = "ClearUnlockNewTalentCardTip";
    static constexpr std::string_view UI_MainPlayerInteractionVisible = "MainPlayerInteractionVisible";
    static constexpr std::string_view UI_SetHpHearts = "SetHpHearts";
    // The value lacks the On of the field, so a script listens for CombatCampsiteRecover.
    static constexpr std::string_view CombatOnCampsiteRecover = "CombatCampsiteRecover";
    // The start and the finish of one guide are two names that differ only in GuideStartEvent and
    // GuideFinishEvent. The two entries after them have a start name only.
    static constexpr std::string_view GSE_GuideCombatGuide = "GuideStartEvent_OpenCombatGuide";
    static constexpr std::string_view GFE_GuideCombatGuide = "GuideFinishEvent_OpenCombatGuide";
    static constexpr std::string_view GSE_WelcomeCombatGuide = "GuideStartEvent_WelcomeCombatGuide";
    // Field and value differ in more than the prefix: what travels ends in ShowStartMatchGuide.
    static constexpr std::string_view GSE_LobbyGuideMatchGuid = "GuideStartEvent_ShowStartMatchGuide";
};

// Code to scripts: names of events, and names of functions of a script table.
struct CLEventDefine {
    // All of this table is plain text for the script side, with no argument types. When the
    // arguments of a call change, the compiler finds neither the other senders nor the scripts, so
    // both have to be searched for by the value. Renaming a field is free; changing a value must
    // go together with the scripts.
    static constexpr std::string_view OnApplicationResume = "OnApplicationResume";
    static constexpr std::string_view UI_SubmitText = "UI_SubmitText";
    static constexpr std::string_view UI_MainUIPanel_UpdateIconFrame = "UI_MainUIPanel_UpdateIconFrame";
    static constexpr std::string_view UI_PlayerInfoPanel_UpdateIconFrame =
        "UI_PlayerInfoPanel_UpdateIconFrame";
    static constexpr std::string_view UI_MainUIPanel_SetMatchCancelUI = "UI_MainUIPanel_SetMatchCancelUI";
    static constexpr std::string_view UI_SDK_Login_Over = "UI_SDK_Login_Over";
    static constexpr std::string_view UI_SDK_Logout = "UI_SDK_Logout";
    static constexpr std::string_view UI_SDK_SetLoginBtnVisible = "UI_SDK_SetLoginBtnVisible";
    static constexpr std::string_view UI_Ads_Over = "UI_Ads_Over";
    static constexpr std::string_view UI_Update_Ad_Button = "UI_Update_Ad_Button";
    static constexpr std::string_view UI_GuideEvent_ShowFullScreenMaskUI =
        "UI_GuideEvent_ShowFullScreenMaskUI";
    static constexpr std::string_view UI_GuideEvent_ShowCommonFingerGuide =
        "UI_GuideEvent_ShowCommonFingerGuide";
    static constexpr std::string_view UI_GuideEvent_ShowCommonTextGuide = "UI_GuideEvent_ShowCommonTextGuide";
    static constexpr std::string_view UI_GuideEvent_ShowStepTextGuide = "UI_GuideEvent_ShowStepTextGuide";
    static constexpr std::string_view UI_GuideEvent_ShowBubbleTextGuide = "UI_GuideEvent_ShowBubbleTextGuide";
    static constexpr std::string_view UI_GuideEvent_ShowBaseOperateGuide =
        "UI_GuideEvent_ShowBaseOperateGuide";
    static constexpr std::string_view UI_GuideEvent_ShowMoveGuide = "UI_GuideEvent_ShowMoveGuide";
    static constexpr std::string_view UI_GuideEvent_ShowSkillGuide = "UI_GuideEvent_ShowSkillGuide";
    static constexpr std::string_view UI_GuideEvent_ShowSelectOperateModeGuide =
        "UI_GuideEvent_ShowSelectOperateModeGuide";
    static constexpr std::string_view UI_GuideEvent_ShowMeatResDescGuide =
        "UI_GuideEvent_ShowMeatResDescGuide";
    static constexpr std::string_view UI_GuideEvent_ShowHeartResDescGuide =
        "UI_GuideEvent_ShowHeartResDescGuide";
    static constexpr std::string_view UI_GuideEvent_ShowAttackAnimGuide = "UI_GuideEvent_ShowAttackAnimGuide";
    static constexpr std::string_view UI_GuideEvent_ShowDodgeAnimGuide = "UI_GuideEvent_ShowDodgeAnimGuide";
    static constexpr std::string_view UI_GuideEvent_ShowWeaponDescGuide = "UI_GuideEvent_ShowWeaponDescGuide";
    static constexpr std::string_view UI_GuideEvent_ShowWeaponChangeAnimGuide =
        "UI_GuideEvent_ShowWeaponChangeAnimGuide";
    static constexpr std::string_view UI_GuideEvent_ShowWeaponChangeDragGuide =
        "UI_GuideEvent_ShowWeaponChangeDragGuide";
    static constexpr std::string_view UI_GuideEvent_ShowBlackBox = "UI_GuideEvent_ShowBlackBox";
    static constexpr std::string_view UI_GuideEvent_ShowTribeResDescGuide =
        "UI_GuideEvent_ShowTribeResDescGuide";
    static constexpr std::string_view UI_GuideEvent_ShowScissorsDescGuide =
        "UI_GuideEvent_ShowScissorsDescGuide";
    static constexpr std::string_view UI_GuideEvent_ShowDodgeDescGuide = "UI_GuideEvent_ShowDodgeDescGuide";
    static constexpr std::string_view GlobalControl_SetFriendMsgNum = "GlobalControl_SetFriendMsgNum";
    static constexpr std::string_view GlobalControl_ShowMsgTipPanel = "GlobalControl_ShowMsgTipPanel";
    // These values are single common words that do not say which panel they belong to. They make
    // sense as functions looked up in one particular script table; as names of events they would
    // not tell one panel from another.
    static constexpr std::string_view UI_Awake = "Awake";
    static constexpr std::string_view UI_Start = "Start";
    static constexpr std::string_view UI_Update = "Update";
    static constexpr std::string_view UI_OnEnable = "OnEnable";
    static constexpr std::string_view UI_OnDisable = "OnDisable";
    static constexpr std::string_view UI_OnDestroy = "OnDestroy";
    static constexpr std::string_view UI_OnClick = "OnClick";
    // From here down to UI_WorldChannelMsgItem_GetNewMsgs and its neighbour the value is the field
    // without UI_, whereas the guide and main panel names further up keep it. Copy the style of
    // neither by habit: the script's own spelling decides.
    static constexpr std::string_view UI_SceneLoading_ProgressUpdate = "SceneLoading_ProgressUpdate";
    static constexpr std::string_view UI_MainUIPanel_AllUserReady = "MainUIPanel_AllUserReady";
    static constexpr std::string_view UI_MainUIPanel_FriendRepoint = "MainUIPanel_FriendRepoint";
    static constexpr std::string_view UI_MainUIPanel_SetMissionRedPoint = "MainUIPanel_SetMissionRedPoint";
    static constexpr std::string_view UI_MainUIPanel_ShowLoginAwardPanel = "MainUIPanel_ShowLoginAwardPanel";
    static constexpr std::string_view UI_CoinScoreBarLogic_InitRank = "CoinScoreBarLogic_InitRank";
    static constexpr std::string_view UI_CoinScoreBarLogic_UpdateRank = "CoinScoreBarLogic_UpdateRank";
    static constexpr std::string_view UI_CoinScoreBarLogic_UpdateBattleInfo =
        "CoinScoreBarLogic_UpdateBattleInfo";
    static constexpr std::string_view UI_DeathBarRoot_UpdateCDTime = "DeathBarRoot_UpdateCDTime";
    static constexpr std::string_view UI_BattleEvent_ShowTips = "BattleEvent_ShowTips";
    static constexpr std::string_view UI_BattleEvent_CloseTips = "BattleEvent_CloseTips";
    // CCEventDefine has an event with this value and a building time as its argument. Nothing here
    // states that scripts get the same argument, so look at the sender.
    static constexpr std::string_view UI_BattleEvent_StartBuildingCampsite =
        "BattleEvent_StartBuildingCampsite";
    static constexpr std::string_view UI_BattleEvent_StartIdleCampsite = "BattleEvent_StartIdleCampsite";
    static constexpr std::string_view UI_BattleEvent_StartUpdateCampsite = "BattleEvent_StartUpdateCampsite";
    static constexpr std::string_view UI_BattleEvent_HandleUpdateCampsite =
        "BattleEvent_HandleUpdateCampsite";
    static constexpr std::string_view UI_BattleEvent_CancelUpdateCampsite =
        "BattleEvent_CancelUpdateCampsite";
    static constexpr std::string_view UI_BattleEvent_HandleCancelUpdateCampsite =
        "BattleEvent_HandleCancelUpdateCampsite";
    static constexpr std::string_view UI_BattleEvent_StartTribeCampsite = "BattleEvent_StartTribeCampsite";
    static constexpr std::string_view UI_BattleEvent_ResourceChange = "BattleEvent_ResourceChange";
    static constexpr std::string_view UI_BattleEvent_ChangeTalentUnlockTip =
        "BattleEvent_ChangeTalentUnlockTip";
    static constexpr std::string_view UI_BattleEvent_AddOneForTalentUnlockTip =
        "BattleEvent_AddOneForTalentUnlockTip";
    static constexpr std::string_view UI_WaitingPanel_WaitingAni = "WaitingPanel_WaitingAni";
    static constexpr std::string_view UI_WaitingPanel_MessagesPair = "WaitingPanel_MessagesPair";
    static constexpr std::string_view UI_BattleEvent_CombatAddSceneItemList =
        "BattleEvent_CombatAddSceneItemList";
    static constexpr std::string_view UI_SettingBarLogic_ResetPlayerHeadIcon =
        "SettingBarLogic_ResetPlayerHeadIcon";
    static constexpr std::string_view UI_SettingBarLogic_SetPlayerLevel = "SettingBarLogic_SetPlayerLevel";
    static constexpr std::string_view UI_SettingBarLogic_SetPlayerCount = "SettingBarLogic_SetPlayerCount";
    static constexpr std::string_view UI_PoisonBarRoot_UpdatePoisonPercent =
        "PoisonBarRoot_UpdatePoisonPercent";
    static constexpr std::string_view UI_PoisonBarRoot_IntoSafeArea = "PoisonBarRoot_IntoSafeArea";
    static constexpr std::string_view UI_RegisterPanel_SetProvidedNickNameList =
        "RegisterPanel_SetProvidedNickNameList";
    static constexpr std::string_view UI_RegisterPanel_CreatRoleResultInfo =
        "RegisterPanel_CreatRoleResultInfo";
    static constexpr std::string_view UI_TribeIdentity_OnSelectedTribe = "TribeIdentity_OnSelectedTribe";
    static constexpr std::string_view UI_BuffIconBarRoot_AddNewBuff = "BuffIconBarRoot_AddNewBuff";
    // Takes away buffs by another name than UI_BuffIconBarRoot_RemoveForeverBuff below, so a
    // change to how icons are removed has to consider both.
    static constexpr std::string_view UI_BuffIconBarRoot_CleanBuff = "BuffIconBarRoot_CleanBuff";
    static constexpr std::string_view UI_BuffIconBarRoot_RemoveForeverBuff =
        "BuffIconBarRoot_RemoveForeverBuff";
    static constexpr std::string_view UI_BuffIconBarRoot_ShowLv = "BuffIconBarRoot_ShowLv";
    static constexpr std::string_view UI_BuffIconBarRoot_CloseLv = "BuffIconBarRoot_CloseLv";
    static constexpr std::string_view UI_BuffIconBarRoot_ShowAnim = "BuffIconBarRoot_ShowAnim";
    static constexpr std::string_view UI_PlayerLike = "PlayerLike";
    static constexpr std::string_view UI_BackpackPanel_UpdateItemDataList =
        "BackpackPanel_UpdateItemDataList";
    static constexpr std::string_view UI_BackpackMessageBoxPanel_OnCancelBtnClick =
        "BackpackMessageBoxPanel_OnCancelBtnClick";
    static constexpr std::string_view UI_GloblePanel_UpdateUserData = "GloblePanel_UpdateUserData";
    static constexpr std::string_view UI_MissionPanel_UpdateMissions = "MissionPanel_UpdateMissions";
    static constexpr std::string_view UI_MissionPanel_RefreshDailyMissionResult =
        "MissionPanel_RefreshDailyMissionResult";
    static constexpr std::string_view UI_MissionPanel_UpdateAchievementInfo =
        "MissionPanel_UpdateAchievementInfo";
    static constexpr std::string_view UI_MissionPanel_UpdateAchievementStarBonus =
        "MissionPanel_UpdateAchievementStarBonus";
    // The supply box panel and the new box panel each have their own name for the same update,
    // since the value begins with the panel. Both end in Crad, and a script that spells it Card is
    // not matched.
    static constexpr std::string_view UI_SupplyBoxOpenPanel_UpdateSupplyBoxCrad =
        "SupplyBoxOpenPanel_UpdateSupplyBoxCrad";
    static constexpr std::string_view UI_NewBoxOpenPanel_UpdateSupplyBoxCrad =
        "NewBoxOpenPanel_UpdateSupplyBoxCrad";
    static constexpr std::string_view UI_SupplyBoxOpenPanel_ShowButtonUI = "SupplyBoxOpenPanel_ShowButtonUI";
    // Shares its value with UI_MainPlayerDie in CCEventDefine but is a plain name, so it cannot be
    // dispatched the way the other can. The field names are equal too, so the table's name is what
    // tells a reader which side is meant.
    static constexpr std::string_view UI_MainPlayerDie = "MainPlayerDie";
    static constexpr std::string_view UI_MainPlayerRevive = "MainPlayerRevive";
    static constexpr std::string_view UI_LoginAwardMessageBoxPanel_SetGetAwardResult =
        "LoginAwardMessageBoxPanel_SetGetAwardResult";
    static constexpr std::string_view UI_MainUIPanel_SetPlayerInfo = "MainUIPanel_SetPlayerInfo";
    static constexpr std::string_view UI_FriendChannelMsgItem_GetNewMsgs = "FriendChannelMsgItem_GetNewMsgs";
    static constexpr std::string_view UI_WorldChannelMsgItem_GetNewMsgs = "WorldChannelMsgItem_GetNewMsgs";
    static constexpr std::string_view UI_GlobalControl_SetCommonItemInfo = "GlobalControl_SetCommonItemInfo";
    // The scene names lose the whole of UI_Scene_ and not only UI_, so this one travels as
    // ShowLoadingUI.
    static constexpr std::string_view UI_Scene_ShowLoadingUI = "ShowLoadingUI";
    static constexpr std::string_view UI_Scene_CloseLoadingUI = "CloseLoadingUI";
    static constexpr std::string_view UI_Scene_ShowLobbyUI = "ShowLobbyUI";
    static constexpr std::string_view UI_Scene_ShowBattleReadyUI = "ShowBattleReadyUI";
    static constexpr std::string_view UI_Scene_ShowBattleStartUI = "ShowBattleStartUI";
    static constexpr std::string_view UI_Scene_ShowBattleReplayUI = "ShowBattleReplayUI";
    static constexpr std::string_view UI_Scene_ShowBattleMaskStartUI = "ShowBattleMaskStartUI";
    // The value really contains Shor; a script has to use that spelling to be found.
    static constexpr std::string_view UI_Scene_CloseShorRankUI = "CloseShorRankUI";
    // The skill names lose their Skill_ and keep the On. Preparing and activating each have a
    // check, a start and a break, such as OnCheckCanPrepare, OnSkillPrepare and
    // OnSkillPrepareBreak. A mix-up between the two stages compiles, since all are the same type.
    static constexpr std::string_view Skill_OnCheckCanPrepare = "OnCheckCanPrepare";
    static constexpr std::string_view Skill_OnSkillPrepare = "OnSkillPrepare";
    static constexpr std::string_view Skill_OnSkillAimTarget = "OnSkillAimTarget";
    static constexpr std::string_view Skill_OnSkillAimTargetBreak = "OnSkillAimTargetBreak";
    static constexpr std::string_view Skill_OnCheckCanActivate = "OnCheckCanActivate";
    static constexpr std::string_view Skill_OnSkillActivate = "OnSkillActivate";
    static constexpr std::string_view Skill_OnSkillTick = "OnSkillTick";
    // A second tick beside OnSkillTick. A script that defines only one of the two names answers
    // only to that one.
    static constexpr std::string_view Skill_OnSkillCustomTick = "OnSkillCustomTick";
    static constexpr std::string_view Skill_OnSkillPrepareBreak = "OnSkillPrepareBreak";
    static constexpr std::string_view Skill_OnSkillActivateBreak = "OnSkillActivateBreak";
    static constexpr std::string_view Skill_OnSkillUnactivate = "OnSkillUnactivate";
    static constexpr std::string_view Skill_OnSkillMoveTrailOver = "OnSkillMoveTrailOver";
    // The showing before the skill has its own three names, so work placed in OnSkillPrepare or
    // OnSkillActivate is not reached under these.
    static constexpr std::string_view Skill_OnSkillPreShowPrepare = "OnSkillPreShowPrepare";
    static constexpr std::string_view Skill_OnSkillPreShowActivate = "OnSkillPreShowActivate";
    static constexpr std::string_view Skill_OnSkillPreShowBreak = "OnSkillPreShowBreak";
    static constexpr std::string_view Skill_OnSkillByTriggerTerrain = "OnSkillByTriggerTerrain";
    static constexpr std::string_view Skill_OnSkillByTriggerWall = "OnSkillByTriggerWall";
    static constexpr std::string_view Skill_OnSkillByTriggerObjMer = "OnSkillByTriggerObjMer";
    static constexpr std::string_view Skill_OnSkillByTriggerObjNpc = "OnSkillByTriggerObjNpc";
    static constexpr std::string_view Skill_OnSkillByTriggerObjSum = "OnSkillByTriggerObjSum";
    // Differs from OnSkillByTriggerObjMer only by List at the end; take care which one a script
    // defines, as the two names are matched separately.
    static constexpr std::string_view Skill_OnSkillByTriggerObjMerList = "OnSkillByTriggerObjMerList";
    static constexpr std::string_view Skill_OnSkillByImpactFadeOut = "OnSkillByImpactFadeOut";
    // The impact names lose their Impact_ in the value, so in a script it is OnImpact or a similar
    // On name that counts. Several come in pairs, such as InGrass and OutGrass; a script that
    // changes something on entering needs the other name to undo it.
    static constexpr std::string_view Impact_OnImpactStart = "OnImpactStart";
    static constexpr std::string_view Impact_OnImpactActivate = "OnImpactActivate";
    static constexpr std::string_view Impact_OnImpactTick = "OnImpactTick";
    static constexpr std::string_view Impact_OnImpactFadeOut = "OnImpactFadeOut";
    static constexpr std::string_view Impact_OnImpactKillMercenary = "OnImpactKillMercenary";
    static constexpr std::string_view Impact_OnImpactInGrass = "OnImpactInGrass";
    static constexpr std::string_view Impact_OnImpactOutGrass = "OnImpactOutGrass";
    static constexpr std::string_view Impact_OnImpactInPoison = "OnImpactInPoison";
    static constexpr std::string_view Impact_OnImpactOutPoison = "OnImpactOutPoison";
    static constexpr std::string_view Impact_OnImpactInResArea = "OnImpactInResArea";
    static constexpr std::string_view Impact_OnImpactOutResArea = "OnImpactOutResArea";
    static constexpr std::string_view Impact_OnImpactMoveStart = "OnImpactMoveStart";
    static constexpr std::string_view Impact_OnImpactMoveStop = "OnImpactMoveStop";
    static constexpr std::string_view Impact_OnImpactKillTribe = "OnImpactKillTribe";
    static constexpr std::string_view Impact_OnImpactDamage = "OnImpactDamage";
    static constexpr std::string_view Impact_OnImpactAttrChange = "OnImpactAttrChange";
    static constexpr std::string_view Impact_OnImpactHitEnemy = "OnImpactHitEnemy";
    static constexpr std::string_view Impact_OnImpactHitedByEnemy = "OnImpactHitedByEnemy";
    // Four names around this one differ by a word or two: HitEnemy, HitedByEnemy, HitEachEnemy and
    // CurImpactGetDamageByEnemy. Hited is part of the value and must be written so in scripts.
    static constexpr std::string_view Impact_OnImpactHitEachEnemy = "OnImpactHitEachEnemy";
    static constexpr std::string_view Impact_OnCurImpactGetDamageByEnemy = "OnCurImpactGetDamageByEnemy";
    static constexpr std::string_view Impact_OnEventCondition = "OnEventCondition";
    static constexpr std::string_view Impact_OnEventAction = "OnEventAction";
    // A guide action has four names, and finishing and failing are separate ones. Clean-up that is
    // needed in either case has to be reached from both.
    static constexpr std::string_view Guide_OnGuideActionStart = "OnGuideActionStart";
    static constexpr std::string_view Guide_OnGuideActionTick = "OnGuideActionTick";
    static constexpr std::string_view Guide_OnGuideActionFinish = "OnGuideActionFinish";
    static constexpr std::string_view Guide_OnGuideActionFailed = "OnGuideActionFailed";
    static constexpr std::string_view Network_HandleNetMsg = "HandleNetMsg";
    // The field lacks an r that the value has: scripts see OnResourceLoaded.
    static constexpr std::string_view UI_OnResouceLoaded = "OnResourceLoaded";
    // Not simply the field without its prefix, as the other impact names are: the value has Data
    // at the end.
    static constexpr std::string_view Impact_OnInitEvent = "OnInitEventData";
    // This value and the next end in CTL, which their fields do not show. They are apart from
    // UI_WaitingPanel_MessagesPair above, whose value has no such ending.
    static constexpr std::string_view UI_WaitingPanel_InMessages = "WaitingPanel_InMessagesCTL";
    static constexpr std::string_view UI_WaitingPanel_SendMessages = "WaitingPanel_SendMessagesCTL";
};

// Scripts to code.
struct LCEventDefine {
    // In this direction the script is the sender and code the receiver, so a value changed here
    // alone leaves scripts sending a name that no longer matches. As the entries are plain names,
    // the arguments have to be checked by whoever receives them.
    static constexpr std::string_view Network_SendNetMsg = "SendNetMsg";
    // Only two of the four TalentTry names keep that prefix in their value: OverTryTribe and
    // TalentPageChange travel without it, the other two with it. Take the text from the value and
    // do not derive it from the field.
    static constexpr std::string_view TalentTry_OverTryTribe = "OverTryTribe";
    static constexpr std::string_view TalentTry_TalentChange = "TalentTry_TalentChange";
    static constexpr std::string_view TalentTry_TalentPageChange = "TalentPageChange";
    static constexpr std::string_view TalentTry_SelectTribebyTalent = "TalentTry_SelectTribebyTalent";
};

} // namespace client
