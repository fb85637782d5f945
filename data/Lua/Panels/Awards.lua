-- Items that the player gets, as the lobby's screens show them.
local Awards = {}

local Tables = Game.Table.TableManager

-- In a copy of UI/Prefab/Lobby/Award. Without an item it hides.
function Awards.Show(view, path, itemId, count)
    local item = itemId and Tables.GetItemByID(itemId, 0)
    view:Show(path, item and count > 0 or false)
    if item then
        local part = path == "" and "" or path .. "/"
        view:Picture(part .. "Icon", item.Icon)
        view:Text(part .. "Count", "x" .. count)
        view:TellItem(path, itemId)
    end
end

return Awards
