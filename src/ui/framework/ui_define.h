/*
 * Lists the panels in one table, a macro that takes another macro, and declares a constant for
 * each row. Whoever expands it passes a PANEL that turns a row into what is needed: here a
 * declaration, in the source file a definition and a comparison of names. A row's first word
 * becomes both an identifier and the string that Find compares, so it must be unique, and renaming
 * it changes what show actions have to say. The layer is written without UITYPE::, which the
 * definition puts before it. A new panel needs just a new row.
 */
#pragma once

#include "engine/assets/ui_path_data.h"

// Every panel that code opens: its name in code, its template, its layer, whether closing destroys it, and
// whether show actions load it while the frames go on.
#define UI_PANELS(PANEL)                                                                                     \
    PANEL(LoginPanel, "Prefab/Login/LoginPanel", TYPE_LOGIN, true, false)                                    \
    PANEL(RegisterPanel, "Prefab/Login/RegisterPanel", TYPE_LOGIN, true, false)                              \
    PANEL(WaitingPanel, "Prefab/Login/WaitingPanel", TYPE_NEVERDESTROY, true, false)                         \
    PANEL(MainUIPanel, "Prefab/MainBase/MainUIPanel", TYPE_BASE, true, false)                                \
    PANEL(LoadingPanelRoot, "Prefab/Loading/LoadingPanel", TYPE_LOADING, true, false)                        \
    PANEL(WeaponLevelUpPanel, "Prefab/BattleBase/CampsiteUpdatePanel", TYPE_BASE, true, false)               \
    PANEL(MoveJoyStickRoot, "Prefab/BattleBase/MoveJoyStickRoot", TYPE_BASE, true, false)                    \
    PANEL(SkillBarRoot, "Prefab/BattleBase/SkillBarRoot", TYPE_BASE, true, false)                            \
    PANEL(LittleMapRoot, "Prefab/BattleBase/LittleMapRoot", TYPE_BASE, true, false)                          \
    PANEL(SceneTipRoot, "Prefab/BattleBase/SceneTipRoot", TYPE_BASE, true, false)                            \
    PANEL(WeaponChangePanel, "Prefab/BattleBase/WeaponChangePanel", TYPE_BASE, true, false)                  \
    PANEL(SkillMaskUI, "Prefab/BattleBase/SkillMaskUI", TYPE_BASE, true, false)                              \
    PANEL(TeamDataRoot, "Prefab/BattleBase/TeamDataRoot", TYPE_BASE, true, false)                            \
    PANEL(QuickActionPanel, "Prefab/BattleBase/QuickActionPanel", TYPE_BASE, true, false)                    \
    PANEL(WeaponQuickActionPanel, "Prefab/BattleBase/WeaponQuickActionPanel", TYPE_BASE, true, false)        \
    PANEL(DoubleExpRoot, "Prefab/BattleBase/DoubleExpRoot", TYPE_BASE, true, false)                          \
    PANEL(ShowMainWeaponRoot, "Prefab/BattleBase/ShowMainWeaponRoot", TYPE_BASE, true, false)                \
    PANEL(DeathBarRoot, "Prefab/BattleBase/DeathBarRoot", TYPE_BASE, true, false)                            \
    PANEL(GhostBarRoot, "Prefab/BattleBase/GhostBarRoot", TYPE_BASE, true, false)                            \
    PANEL(EliminateLookPanel, "Prefab/BattlePop/EliminateLookPanel", TYPE_POP_COVER, true, true)             \
    PANEL(BattleEventTip, "Prefab/Tips/BattleEventTipUI", TYPE_TIP, false, true)                             \
    PANEL(BattleStageTip, "Prefab/Tips/BattleStageTipUI", TYPE_TIP, false, true)                             \
    PANEL(BattleKillTip, "Prefab/Tips/BattleKillTipUI", TYPE_TIP, false, true)                               \
    PANEL(CombatOpenTip, "Prefab/Tips/CombatOpenTipUI", TYPE_TIP, true, true)                                \
    PANEL(BattleEliminateTip, "Prefab/Tips/BattleEliminateTipUI", TYPE_TIP, false, true)                     \
    PANEL(BattleNoticeTip, "Prefab/Tips/BattleNoticeTipUI", TYPE_TIP, false, true)                           \
    PANEL(PlayerOperationTip, "Prefab/Tips/PlayerOperationTipUI", TYPE_TIP, false, true)                     \
    PANEL(TalentUnLockTip, "Prefab/Tips/TalentUnLockTipUI", TYPE_TIP, false, true)                           \
    PANEL(TalentQuickChangeTip, "Prefab/Tips/TalentQuickChangeTip", TYPE_TIP, false, true)                   \
    PANEL(BattleResultTip, "prefab/Tips/BattleResultTipUI", TYPE_TIP, false, true)                           \
    PANEL(MessageBox, "Prefab/Message/CMessageBoxPanel", TYPE_MESSAGE, true, false)                          \
    PANEL(ConnectTips, "Prefab/Tips/ConnectTips", TYPE_MESSAGE, true, false)                                 \
    PANEL(NoticeMessagePanel, "Prefab/Message/LNoticePanel", TYPE_MESSAGE, true, false)                      \
    PANEL(ActivityMessagePanel, "Prefab/Message/LActivityPanel", TYPE_MESSAGE, true, false)                  \
    PANEL(GainItemMessageBoxPanel, "Prefab/Message/LGainItemMessageBoxPanel", TYPE_MESSAGE, true, false)     \
    PANEL(PlayerIconItem, "Prefab/Common/PlayerIcon", TYPE_ITEM, true, false)                                \
    PANEL(ChampionItem, "Prefab/Message/CShowPlayerRankListMark", TYPE_ITEM, true, false)

namespace client {

// The panels as constants, so that code can write UIDefine::MessageBox where UIManager wants a
// UIPathData. Find leads there from text: "MessageBox" gives the row whose template is
// "Prefab/Message/CMessageBoxPanel", though the two names differ. It may give null, which has to
// be checked before use, and what it points to isn't the caller's to delete.
struct UIDefine {
// Only the field matters here and the dots take the other columns, so MessageBox becomes "static
// const UIPathData MessageBox;". The macro is undefined right after its use, because the source
// file gives the same name two other meanings.
#define PANEL(Field, ...) static const UIPathData Field;
    UI_PANELS(PANEL)
#undef PANEL

    // By its name in code, as show actions have it, or by that of any panel opened so far. None when nobody
    // knows it.
    static const UIPathData* Find(std::string_view name);
};

} // namespace client
