-- The lobby's full screens. Each is a template in UI/Prefab/Lobby, made of UI/Prefab/Parts/Screen, and a script:
--
--     local Screen = require("Screen")
--     local Bag = {}
--     function Bag.Ask()
--         LuaNetwork.Send("LuaMsg_Client2Lobby_GetItems")
--     end
--     function Bag.Open()
--         Screen.Open("BagScreen", Bag.Ask, function(screen)
--             screen:Fill("List/Rows", Items(), function(row, item)
--                 row:Text("Count", item.ItemCount)
--                 row:OnClick("Use", function() Use(item) end)
--             end)
--         end, "LuaMsg_Lobby2Client_GetItems_Response")
--     end
--     return Bag
local Screen = {}

local Asking = require("Asking")
local Rows = require("Rows")
local Routines = require("Routines")
local Data = Game.Lua.LuaDataUtil
local TextHelper = Game.TextHelper
local UIManager = Game.UI.UIManager
local UITools = Game.UI.UITools

local POP_UP = 3 -- the layer

-- A part of a panel, with what is shown in it. Paths lead from its node, as in "Details/Name".
local View = {}
View.__index = View

function Screen.View(node)
    local view = {node = node, clicks = {}, unable = {}, reasons = {}, prices = {}, rows = {}, parts = {}, edits = {}}
    return setmetatable(view, View)
end

local panels = {} -- views by name

-- That of a whole panel, which may be asked for again while it is open: it stays the same then, with its clicks.
function Screen.Panel(name, node)
    local view = panels[name]
    if not view or IsNil(view.node) or view.node ~= node then
        view = Screen.View(node)
        view.isNew = true
        panels[name] = view
    else
        view.isNew = false
    end
    return view
end

function View:Find(path)
    return path == "" and self.node or self.node:Find(path) or error(self.node.Path .. " has no " .. path, 2)
end

-- What lies below a path, as a view of its own.
function View:Part(path)
    self.parts[path] = self.parts[path] or Screen.View(self:Find(path))
    return self.parts[path]
end

function View:Widget(path, class)
    return self:Find(path):GetComponent(class) or error(path .. " has no " .. class, 2)
end

function View:Show(path, isShown)
    self:Find(path):SetActive(isShown)
end

function View:Text(path, text)
    self:Widget(path, "UILabel"):SetText(tostring(text))
end

-- A text of the dictionary, with what it says between braces.
function View:Say(path, id, ...)
    self:Text(path, TextHelper.GetStrDicByID(id, ...))
end

function View:Picture(path, sprite)
    self:Widget(path, "UISprite").SpriteName = sprite
end

-- As "ffd070".
function View:Colour(path, hex)
    self:Widget(path, "UIWidget"):SetColor(Game.Utils.GetColorForHex(hex))
end

function View:Bar(path, part)
    self:Widget(path, "UIProgressBar").Value = part
end

-- A button that isn't enabled is seen, and only tells why it does nothing: what the purse lacks for its price, unless
-- another reason is given.
function View:Enable(path, isEnabled, reason)
    self.unable[path] = not isEnabled
    self.reasons[path] = reason or nil
    Asking.Show(self, path)
end

local purses = { -- by the picture of what one pays with
    Shell = {Count = Data.GetPlayerGold, missing = Rows.TextId.SHELLS_MISSING},
    Crystal = {Count = Data.GetPlayerDiamond, missing = Rows.TextId.CRYSTALS_MISSING},
    Card = {Count = Data.GetPlayerCardFragment, missing = Rows.TextId.SHARDS_MISSING},
}

function View:TellReason(path)
    local price = self.prices[path]
    local purse = price and purses[price.coin]
    local missing = purse and price.count - tonumber(purse.Count()) or 0
    local reason = self.reasons[path] or missing > 0 and TextHelper.GetStrDicByID(purse.missing, missing)
    if reason then require("Toast").Show(reason) end
end

-- What a button asks for, beside its words; without a price they stand in the middle.
function View:Price(path, coin, price)
    self:Show(path .. "/Coin", price ~= nil)
    self:Show(path .. "/Price", price ~= nil)
    self:Find(path .. "/Text").LocalPosition = Vector3(price and -self:Widget(path, "UIWidget").Width / 5 or 0, 2, 0)
    self.prices[path] = price and {coin = coin, count = price}
    if price then
        self:Picture(path .. "/Coin", coin)
        self:Text(path .. "/Price", price)
    end
end

-- func(text) is called when the player has written a line.
function View:OnSubmit(path, func)
    local input = self:Widget(path, "UIInput")
    input.m_OnSubmit:Set(function() func(input.Value) end)
end

-- func(text) is called whenever the player has been writing there and does so no more, whatever took him away.
function View:OnLeave(path, func)
    local input = self:Widget(path, "UIInput")
    input.m_OnLeave:Set(function() func(input.Value) end)
end

-- A text that he can change where it stands. tell(view, text) is called once he has left the field with another one,
-- and returns what the server makes of that. While he writes, the field keeps what it has.
function View:Edit(path, text, tell)
    local input, edit = self:Widget(path, "UIInput"), self.edits[path]
    local function Leave(written)
        if written ~= edit.begun then edit.text = edit.tell(self, written) end
        edit.begun = edit.text -- the return key leaves it twice
        input.Value = edit.text
    end
    if not edit then
        edit = {}
        self.edits[path] = edit
        self:OnLeave(path, Leave)
        self:OnSubmit(path, Leave)
    end
    edit.tell, edit.text = tell, text
    if input.IsSelected then return end
    edit.begun = text
    input.Value = text
end

-- What the player has written into a field, and what it says while he has written nothing.
function View:Written(path)
    return self:Widget(path, "UIInput").Value
end

function View:Write(path, text)
    self:Widget(path, "UIInput").Value = text
end

function View:Hint(path, id)
    local input = self:Widget(path, "UIInput")
    input.m_DefaultText = TextHelper.GetStrDicByID(id)
    input.Value = input.Value -- shows it
end

-- The last function given is called.
function View:OnClick(path, func)
    if not self.clicks[path] then
        local button = self:Find(path):GetComponent("UIButton")
        UITools.AddListenClickEvent(self:Find(path), function()
            if not button or button.IsClickable then
                self.clicks[path]()
            elseif self.unable[path] then
                self:TellReason(path)
            end
        end)
    end
    self.clicks[path] = func
end

local function OnQuestion(view, path, ask, answer, send, question, ...)
    local words = {...}
    view:OnClick(path, function()
        if Asking.IsResting(view, path) then return end
        local function Send() ask(view, path, answer, send) end
        if question then
            Screen.Ask(Send, question, unpack(words))
        else
            Send()
        end
    end)
end

-- For what the player spends or takes: send() is called once, and nothing else of that kind is asked until the answer of
-- that name has come. With a text of the dictionary he has to agree first.
function View:OnAsk(path, answer, ...)
    Asking.Add(self, path)
    OnQuestion(self, path, Asking.Send, answer, ...)
end

-- The same for what he chooses, and can choose again: send() tells it (LuaNetwork.Tell) as he touches it, and the screen
-- shows it once that answer has come.
function View:OnChoose(path, answer, ...)
    OnQuestion(self, path, Asking.Choose, answer, ...)
end

-- Held down, that part tells more of an item, or of a weapon's card.
function View:TellItem(path, itemId)
    self:Widget(path, "HeldTip").m_ItemId = itemId or -1
end
function View:TellCard(path, cardId)
    self:Widget(path, "HeldTip").m_CardId = cardId
end

-- Shows one row for each entry: copies of the first child, which itself stays hidden. fill(row, entry, number)
function View:Fill(path, entries, fill)
    local list = self:Find(path)
    local rows = self.rows[path] or {}
    self.rows[path] = rows
    for i, entry in ipairs(entries) do
        rows[i] = rows[i] or Screen.View(Node.Copy(list:Child(0), list))
        rows[i].node:SetActive(true)
        fill(rows[i], entry, i)
    end
    for i = #entries + 1, #rows do
        rows[i].node:SetActive(false)
    end
    local grid = list:GetComponent("UIGrid") -- else the script places them
    if grid then grid:Reposition() end
    local scroll = list.Parent:GetComponent("UIScrollView")
    if scroll and self.isTurning then
        scroll:ResetPosition()
    elseif scroll and #entries < (rows.count or 0) then
        scroll:RestrictWithinBounds(true, true, true) -- or one would look at where the last ones were
    end
    rows.count = #entries
end

-- One of several buttons, "Tabs/NAME", is lit. show(name) fills what lies below them. Called again, it fills the same.
-- Lists begin at their top whenever another page comes.
function View:Tabs(names, show)
    local function Choose(name)
        self.isTurning = name ~= self.tab
        self.tab = name
        for _, other in ipairs(names) do
            self:Show("Tabs/" .. other .. "/Chosen", other == name)
        end
        show(name)
        self.isTurning = false
    end
    local first = names[1]
    for _, name in ipairs(names) do
        self:OnClick("Tabs/" .. name, function() Choose(name) end)
        first = name == self.tab and name or first
    end
    Choose(first)
end

-- Hears an event, or a message of the lobby server by its name, for as long as the panel is there.
function View:Listen(event, func)
    local function Hear(...)
        if not IsNil(self.node) then func(...) end -- it may have gone in this frame
    end
    if not self.heard then
        self.heard = {}
        Routines.Start(function()
            while not IsNil(self.node) do Routines.Wait() end
            for _, each in ipairs(self.heard) do LuaRoot.RemoveListener(each.event, each.Hear) end
        end)
    end
    table.insert(self.heard, {event = event, Hear = Hear})
    LuaRoot.AddListener(event, Hear)
end

function View:ShowPurse()
    local function Show()
        if not Screen.IsOnline then self:Show("Purse", false) end
        self:Text("Purse/Shells/Text", Data.GetPlayerGold())
        self:Text("Purse/Crystals/Text", Data.GetPlayerDiamond())
    end
    Show()
    self:Listen("GloblePanel_UpdateUserData", Show)
    self:Listen("SignedIn", Show)
end

-- Hears several events, which may come by the thousand: func is called in the next frame, once for all of them.
function View:Follow(events, func)
    local isDue = false
    local function Hear()
        if isDue then return end
        isDue = true
        Routines.Start(function()
            Routines.Wait()
            isDue = false
            if not IsNil(self.node) then func() end
        end)
    end
    for _, event in ipairs(events) do
        self:Listen(event, Hear)
    end
end

Screen.REFUSED, Screen.GAIN = Rows.SoundId.REFUSED, Rows.SoundId.GAIN
Screen.Sound = UIManager.PlayEffectSound

-- Texts as a list.
function Screen.Join(texts)
    return table.concat(texts, TextHelper.GetStrDicByID(Rows.TextId.COMMA))
end

-- Whether a lobby server answers. The lobby says so.
Screen.IsOnline = false

local function PathOf(name)
    return "Prefab/Lobby/" .. name
end

-- Be it there, or on its way.
function Screen.Close(name)
    UIManager.CloseUI(PathOf(name), POP_UP)
end

function Screen.IsThere(name)
    return UIManager.IsOpening(name) or not IsNil(UIManager.Instance():GetUIObjByPath(name))
end

local function Prepare(screen, name, events)
    function screen:Close()
        Screen.Close(name)
    end
    screen:OnClick("Back", function() screen:Close() end)
    if screen.node:Find("Purse") then
        screen:ShowPurse()
    end
    if #events > 0 then
        events[#events + 1] = "SignedIn" -- what the client knows itself has come anew
        screen:Follow(events, function() screen.show(screen) end)
    end
end

local coming = {} -- the screen that is being loaded: its name, and what it asks
local alone       -- the name of one which leaves no place for others

-- Whether that one is there, or on its way.
function Screen.IsAlone()
    return alone ~= nil and Screen.IsThere(alone)
end

-- Opens the template and calls show(screen): at once, and whenever one of the events or messages comes. ask() asks the
-- server for what it needs, now and after each sign-in: what the last connection was asked will never be answered, and
-- things may have changed since. Of several screens that are asked for quickly only the last one comes.
function Screen.Open(name, ask, show, ...)
    if name ~= alone and Screen.IsAlone() then return end
    local events = {...}
    if coming.name and coming.name ~= name then Screen.Close(coming.name) end
    coming = {name = name, ask = ask}
    if ask then ask() end
    UIManager.ShowUI(PathOf(name), POP_UP, function(isOpen)
        coming = {}
        if not isOpen then return end
        local screen = Screen.Panel(name, UITools.FindSubPathObj(name, "Back").Parent)
        screen.ask, screen.show = ask, show
        if screen.isNew then
            Prepare(screen, name, events)
        end
        show(screen)
    end)
end

local function AskAgain()
    if coming.ask and UIManager.IsOpening(coming.name) then coming.ask() end
    for _, view in pairs(panels) do
        if view.ask and not IsNil(view.node) and view.node.IsActiveSelf then view.ask() end
    end
end
LuaRoot.AddListener("SignedIn", function()
    Routines.Start(function()
        Routines.Wait() -- until all scripts know
        AskAgain()
    end)
end)

-- For what takes the player elsewhere, whatever he is looking at: all others close, and none opens until it has gone.
function Screen.OpenAlone(name, show)
    for _, view in pairs(panels) do
        if view.Close and not IsNil(view.node) and view.node.IsActiveSelf then view:Close() end
    end
    alone = name
    Screen.Open(name, nil, show)
end

-- Calls func once the screen has gone, whoever closed it.
function View:WhenGone(func)
    Routines.Start(function()
        while not IsNil(self.node) and self.node.IsActiveSelf do Routines.Wait() end
        func()
    end)
end

Screen.GOLD, Screen.QUIET = Color(1, 0.816, 0.439, 1), Color(0.788, 0.694, 0.549, 1) -- mine; a label
Screen.PLAIN = Color(0.953, 0.918, 0.824, 1)

-- Has the player agree before func is called. The text is one of the dictionary.
function Screen.Ask(func, id, ...)
    Game.UI.CMessageBoxLogic.OpenOKCancelBox(TextHelper.GetStrDicByID(id, ...), "", func, function() end)
end

-- What the server says: a text, or the number of one in the dictionary, which follows the player's language.
function Screen.Told(text, ...)
    local id = text and tonumber(text:match("^%d+$"))
    return id and TextHelper.GetStrDicByID(id, ...) or text or ""
end

-- The entries of a client's list as a table of the script's own.
function Screen.List(list)
    local entries = {}
    for _, entry in list:Each() do
        entries[#entries + 1] = entry
    end
    return entries
end

return Screen
