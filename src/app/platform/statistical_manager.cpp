/*
 * Reports game events to the platform's analytics as an event name with text attributes. The
 * public methods differ in their event and attribute names; nearly all go through Count, which
 * turns the values into text, and then Tell, which checks the build's switch and calls the
 * platform. The class keeps no state here, so the order of calls doesn't matter to it.
 */
#include "app/platform/statistical_manager.h"

#include "config/text/text_helper.h"
#include "core/build_config.h"
#include "core/log_util.h"

namespace client {

namespace {

// Lives only for the length of a Count call. The name is a bare pointer, so pass a literal or a
// string that outlasts the call.
struct Attribute {
    const char* name;
    Value value;
};

void Tell(const char* event, const SocialResult& attributes) {
    // With statistics switched off nothing reaches the platform, though the attributes have been
    // built by then.
    if (!BuildConfig::IsEnableStatistics())
        return;
    try {
        Platform::Instance().CountEvent(event, attributes);
    } catch (...) { // a report is nobody's trouble
    }
}

void Count(const char* event, std::initializer_list<Attribute> attributes = {}) {
    SocialResult texts;
    for (const Attribute& attribute : attributes)
        texts.Add(attribute.name, attribute.value.ToText());
    Tell(event, texts);
}

} // namespace

void StatisticalManager::Start() {
    Count("start");
    LogUtil::DebugLog("GA start");
}
void StatisticalManager::ErrorLog(const std::string& msg) {
    Count("error_log", {{"msg", msg}});
}
void StatisticalManager::ProfileSignIn(const std::string& uid) {
    Count("profile_sign_in", {{"uid", uid}});
}
void StatisticalManager::ProfileSignOff() {
    Count("profile_sign_off");
}
void StatisticalManager::SetUserLevel(int32_t lv) {
    // The "level" here is the player's, whereas the battle events below send a battle's id under
    // the same key.
    Count("user_level", {{"level", lv}});
}

void StatisticalManager::StartBattle(int32_t battleId) {
    Count("level_start", {{"level", battleId}});
}
void StatisticalManager::FaildBattle(int32_t battleId) {
    Count("level_fail", {{"level", battleId}});
}
void StatisticalManager::FinishedBattle(int32_t battleId) {
    Count("level_finish", {{"level", battleId}});
}
void StatisticalManager::BattleOver(int32_t rank, int32_t battleType, uint32_t battleTime) {
    // Rounds up to whole seconds: 61001 ms gives 62000 / 1000 = 62, and 0 stays 0. The sum is made
    // in 64 bits because adding 999 to a time near the 32-bit limit would wrap round.
    const auto seconds = static_cast<int32_t>((uint64_t{battleTime} + 999) / 1000);
    Count("battle_over",
          {{"rank", rank}, {"type", battleType}, {"duration", TextHelper::GetFromatTimeMMSS(seconds)}});
}
void StatisticalManager::CompleteMission(int32_t missionId) {
    Count("complete_mission", {{"mission_id", missionId}});
}

void StatisticalManager::GetNewTribe(int32_t tribeId, bool isBuy, int32_t priceType, int32_t price) {
    Count("get_new_tribe",
          {{"tribe_id", tribeId}, {"is_buy", isBuy}, {"price_type", priceType}, {"price", price}});
}
void StatisticalManager::BuyTribe(int32_t tribeId, int32_t price) {
    // A tribe shares the "buy" event with items; the prefix, as in "tribe_7", keeps its id apart
    // from an item's.
    BuyItem("tribe_" + std::to_string(tribeId), 1, price);
}
void StatisticalManager::BuyBox(int32_t itemId, int32_t count, int32_t priceType, int32_t price) {
    Count("buy_box", {{"item_id", itemId}, {"count", count}, {"price_type", priceType}, {"price", price}});
}
void StatisticalManager::BuyItem(const std::string& itemId, int32_t count, int32_t price) {
    Count("buy", {{"item", itemId}, {"count", count}, {"price", price}});
}
// Sends the ids as item_1 to item_9 in the map's order. Counts are not sent, entries after the
// ninth are left out, and an empty result sends no event. It calls Tell directly because the names
// are made at run time and their number varies.
void StatisticalManager::OpenBox(const OrderedMap<int32_t, int32_t>& result) {
    constexpr int32_t MOST_ITEMS = 9;
    if (result.IsEmpty())
        return;
    SocialResult items;
    int32_t number = 1;
    for (const auto& [itemId, count] : result)
        if (number <= MOST_ITEMS)
            items.Add("item_" + std::to_string(number++), std::to_string(itemId));
    Tell("open_box", items);
}
void StatisticalManager::NewCard(int32_t cardId) {
    Count("new_card", {{"card_id", cardId}});
}
void StatisticalManager::MakeCard(int32_t cardId, int32_t count) {
    Count("make_card", {{"card_id", cardId}, {"count", count}});
}
void StatisticalManager::LevelUpCard(int32_t cardId, int32_t cardLevel) {
    Count("level_up_card", {{"card_id", cardId}, {"card_level", cardLevel}});
}

void StatisticalManager::Bonus(int32_t count, int32_t source) {
    // Has its own event name, so diamonds don't mix with the "bonus" event of the overload for
    // items.
    Count("bonus_diamond", {{"count", count}, {"source", source}});
}
void StatisticalManager::Bonus(const std::string& itemId, int32_t count, int32_t price, int32_t source) {
    Count("bonus", {{"item", itemId}, {"count", count}, {"price", price}, {"source", source}});
}
void StatisticalManager::Use(const std::string& itemId, int32_t count, int32_t price) {
    Count("use", {{"item", itemId}, {"count", count}, {"price", price}});
}

} // namespace client
