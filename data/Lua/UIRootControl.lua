-- Opens what each scene shows. The client calls these functions as its scenes come and go.
local UIRootControl = {}

local UIManager = Game.UI.UIManager
local BASE = 2 -- a layer, as UITYPE numbers them

local battlePanels = {
    "Prefab/BattleBase/MoveJoyStickRoot",
    "Prefab/BattleBase/SkillBarRoot",
}

function UIRootControl.ShowBattleStartUI()
    for _, path in ipairs(battlePanels) do
        UIManager.ShowUI(path, BASE)
    end
end

function UIRootControl.CloseLoadingUI()
    UIManager.CloseLoadingPanel()
end

return UIRootControl
