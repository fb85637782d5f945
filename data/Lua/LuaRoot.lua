LuaRoot = {}
function LuaRoot.OnEventListenByEventName(eventName, ...) end
function LuaRoot.OnEventListenByTabAndFunc(tabName, funcName, ...)
    local tab = _G[tabName]
    if tab and tab[funcName] then tab[funcName](...) end
end
function LuaRoot.Start() end
function LuaRoot.Update(time) end
