-- What a player meets after a battle that this device has counted itself.
local BattleResult = {}

local Routines = require("Routines")
local Report = Game.UI.BattleReport
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools

local PANEL, POP_HIDE = "BattleResultPanel", 4
local LOOK_AROUND = 3 -- seconds, for the end itself
local PLACE, VALLEY, BEATEN, NOBODY, MORE = 51021, 51022, 51023, 51024, 51025

-- Which deeds show: those that went best, measured by what a good battle brings.
local deeds = {
    {count = "EliminateTribeNum", good = 3, text = 51031, icon = "Skull"},
    {count = "EliminateMerNum", good = 20, text = 51032, icon = "Crossed"},
    {count = "MaxMerNum", good = 12, text = 51033, icon = "People"},
    {count = "SaveOtherCount", good = 2, text = 51034, icon = "Flame"},
    {count = "AltarCount", good = 3, text = 51035, icon = "Horn"},
    {count = "CampsiteCount", good = 5, text = 51036, icon = "Fire"},
    {count = "DodgeCount", good = 30, text = 51037, icon = "Turning"},
}

local function Find(path)
    return UITools.FindSubPathObj(PANEL, path)
end

local function SetText(path, text)
    Find(path):GetComponent("UILabel"):SetText(text)
end

local function BestDeeds()
    local best = {}
    for i, deed in ipairs(deeds) do
        local number = Report[deed.count]()
        best[i] = {deed = deed, number = number, worth = number / deed.good, place = i}
    end
    table.sort(best, function(a, b)
        if a.worth ~= b.worth then return a.worth > b.worth end
        return a.place < b.place
    end)
    return best
end

local function ShowDeeds(best)
    for i = 1, 4 do
        local tile = "Box/Deeds/Deed" .. i
        SetText(tile .. "/Number", tostring(best[i].number))
        SetText(tile .. "/Text", TextHelper.GetStrDicByID(best[i].deed.text))
        Find(tile .. "/Icon"):GetComponent("UISprite").SpriteName = best[i].deed.icon
    end
end

-- The last row tells of those for whom there is no place. The box is as high as its rows need.
local function ShowBeaten(names)
    local ROWS, ROW_HEIGHT, HEIGHT = 5, 64, 672
    local spare = math.max(ROWS - #names, 0) * ROW_HEIGHT
    Find("Box"):GetComponent("UISprite").Height = HEIGHT - spare
    Find("Box/Deeds").LocalPosition = Vector3(0, -spare / 2, 0)
    Find("Box/Back").LocalPosition = Vector3(0, (spare - HEIGHT) / 2 + 68, 0)
    SetText("Box/Deeds/Beaten", TextHelper.GetStrDicByID(#names > 0 and BEATEN or NOBODY))
    for i = 1, ROWS do
        local row = "Box/Deeds/Row" .. i
        Find(row):SetActive(i <= #names)
        if i == ROWS and #names > ROWS then
            SetText(row .. "/Name", TextHelper.GetStrDicByID(MORE, #names - ROWS + 1))
        elseif i <= #names then
            SetText(row .. "/Name", names[i])
        end
    end
end

function BattleResult.Show()
    local rank, tribes, seconds = Report.Rank(), Report.TribeCount(), Report.Seconds()
    local best, names = BestDeeds(), {}
    for _, name in Report.Beaten():Each() do
        names[#names + 1] = name
    end
    local function Fill(isOpen)
        if not isOpen then
            return Game.Procedure.GameProcedure.ChangeToLobbyScene()
        end
        UIManager.CloseBattleBaseAndTipUI()
        SetText("Place", TextHelper.GetStrDicByID(PLACE, rank))
        SetText("Valley", TextHelper.GetStrDicByID(VALLEY, tribes, TextHelper.GetFromatTimeMMSS(seconds)))
        ShowDeeds(best)
        ShowBeaten(names)
        UITools.AddListenClickEvent(Find("Box/Back"), function()
            Game.Procedure.GameProcedure.ChangeToLobbyScene()
        end)
    end
    Routines.Start(function()
        Routines.Wait(LOOK_AROUND)
        if Game.Scene.SceneManager.Instance():IsOnBattleScene() then -- else he has left
            UIManager.ShowUI("Prefab/BattlePop/" .. PANEL, POP_HIDE, Fill)
        end
    end)
end

return BattleResult
