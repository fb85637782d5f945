-- Opens what each scene shows. The client calls these functions as its scenes come and go.
local UIRootControl = {}

local BattleCounts = require("BattleCounts")
local Routines = require("Routines")
local TextId = require("Rows").TextId
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools
local BASE, LOADING = 2, 10 -- layers, as UITYPE numbers them
local GUIDE, SHELLS = 1, 6  -- BattleTypes

local battlePanels = {
    "Prefab/BattleBase/SceneTipRoot",
    "Prefab/BattleBase/MoveJoyStickRoot",
    "Prefab/BattleBase/SkillBarRoot",
    "Prefab/BattleBase/TeamDataRoot",
    "Prefab/BattleBase/StatusRoot",
    "Prefab/BattleBase/SkillMaskUI", -- hidden until somebody asks for it
}

local TEAMS = "Prefab/BattleBase/ShowPlayerRankRoot"

-- In the battle that comes. The server says so right after it has told who fights there.
local isExpDoubled = false

LuaRoot.AddListener("MainUIPanel_AllUserReady", function() isExpDoubled = false end)
LuaRoot.AddListener("OwnExpDoubled", function() isExpDoubled = true end)

local DOUBLE_EXP = "Prefab/BattleBase/DoubleExpRoot"
local BELOW_WORDS, BELOW_MATES = Vector3(0, -168, 0), Vector3(0, -132, 0)

-- While tribes are called, too, since the battle itself soon opens; then it lies below what is told on top.
function UIRootControl.OfferDoubleExperience(isInBattle)
    local Data = Game.Lua.LuaDataUtil
    if require("Levels").IsHighest() then return end
    if Data.GetPlayerWeeklyDoubleExp() > 0 or Data.GetPlayerDoubleExpItem() then
        UIManager.ShowUI(DOUBLE_EXP, BASE, function(isOpen)
            if not isOpen or isInBattle and Data.GetCurMeleeCombat() then return end
            UITools.FindSubPathObj(DOUBLE_EXP, "Corner/Place").LocalPosition = isInBattle and BELOW_MATES or BELOW_WORDS
        end)
    end
end

function UIRootControl.ShowBattleStartUI(isBack)
    BattleCounts.Begin()
    for _, path in ipairs(battlePanels) do
        UIManager.ShowUI(path, BASE)
    end
    if Game.Lua.LuaDataUtil.IsShowLittleMap() then
        UIManager.ShowUI("Prefab/BattleBase/LittleMapRoot", BASE)
    end
    if Game.Lua.LuaDataUtil.GetCurChooseBattle() == SHELLS then
        UIManager.ShowUI("Prefab/BattleBase/CoinScoreBarRoot", BASE)
    end
    if Game.Lua.LuaDataUtil.IsNeedOnLine() then
        Routines.StartInBattle(require("OnlineBattle").TellDeeds)
    end
    if Game.Lua.LuaDataUtil.IsNeedOnLine() and not isExpDoubled then -- it is the lobby server's to give
        UIRootControl.OfferDoubleExperience(true)
    end
    if Game.Lua.LuaDataUtil.GetCurChooseBattle() ~= GUIDE then
        require("Lesson").SetWayFound()
        require("WheelGuide").Offer()
    end
    if not isBack and Game.Lua.LuaDataUtil.IsHaveSortPlayerRank() then -- who comes back has missed it
        UIManager.ShowUI(TEAMS, BASE)
    end
end

function UIRootControl.CloseShorRankUI()
    UIManager.CloseUI(TEAMS, BASE)
end

-- Whom the battle waits for: on the loading panel, or over the battle that stands still.
function UIRootControl.ShowAwaited(name)
    local text = Game.TextHelper.GetStrDicByID(TextId.WAITING_FOR, name)
    if UIManager.IsShowLoadingPanel() then
        UITools.FindSubPathObj("LoadingPanel", "Advice/Words"):GetComponent("UILabel"):SetText(text)
    else
        require("Toast").Show(text)
    end
end

-- At once, so that it is there before anything loads behind it. It goes by itself in the lobby.
function UIRootControl.ShowLoadingUI()
    Routines.EndBattle()
    BattleCounts.End()
    require("WelcomeCombatGuide").isBattleReady = false
    UIManager.ShowUI("Prefab/Loading/LoadingPanel", LOADING, nil, nil, false)
end

function UIRootControl.ShowLobbyUI()
    require("Waiting").End()
end

LuaRoot.AddListener("SceneLoading_ProgressUpdate", function(percent)
    if UIManager.IsShowLoadingPanel() then
        UITools.FindSubPathObj("LoadingPanel", "Progress").Parent:GetComponent("LoadingPanel"):ShowProgress(percent)
    end
end)

-- The first lesson opens the curtain itself, once its own panel is there, too.
function UIRootControl.CloseLoadingUI()
    require("WelcomeCombatGuide").isBattleReady = true
    if Game.Lua.LuaDataUtil.GetCurChooseBattle() ~= GUIDE then
        UIManager.CloseLoadingPanel()
    end
end

return UIRootControl
