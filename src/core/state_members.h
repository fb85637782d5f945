#pragma once

#include "core/tie_members.h"

#include <string_view>

// What a battle object or manager keeps from turn to turn lies in plain structs with default values. Those
// that every client must compute alike name their members once, and whoever compares or prints a battle reads
// that list:
//
//     struct CoinState {
//         int32_t m_CurCoinNum = 0;
//         std::vector<int32_t> m_PickedList;
//         STATE_MEMBERS(m_CurCoinNum, m_PickedList)
//     };
//
// A member that is missing doesn't compile where the list is read.
#define STATE_MEMBERS(...)                                                                                   \
    TIE_MEMBERS(const, __VA_ARGS__)                                                                          \
    static constexpr std::string_view MemberNames() {                                                        \
        return #__VA_ARGS__;                                                                                 \
    }

// For one that also has members which differ from client to client, or say nothing: its comments tell which.
#define STATE_MEMBERS_BUT_SOME(...)                                                                          \
    STATE_MEMBERS(__VA_ARGS__)                                                                               \
    static constexpr bool HAS_UNNAMED_MEMBERS = true;
