#pragma once

#include <memory>

struct lua_State;

namespace client {

class ScriptState;

// A function of the scripts, held by the code. Once their state is gone, calling it does nothing.
class ScriptFunction {
public:
    ScriptFunction() = default;
    // None for nil. Throws ScriptError for what is no function.
    ScriptFunction(lua_State* L, int index);

    explicit operator bool() const { return m_Entry != nullptr; }
    // The same function, wherever it was taken from.
    bool operator==(const ScriptFunction& other) const;
    void Push(lua_State* L) const;

private:
    friend class ScriptCalling;
    struct Entry;
    std::shared_ptr<const Entry> m_Entry;
};

// One call from the code into the scripts: push the arguments to Lua(), run, read the results.
class ScriptCalling {
public:
    explicit ScriptCalling(const ScriptFunction& function);
    ~ScriptCalling(); // takes everything off the stack again
    ScriptCalling(const ScriptCalling&) = delete;
    ScriptCalling& operator=(const ScriptCalling&) = delete;

    lua_State* Lua() const { return m_Lua; } // none when there is nothing to call
    // An error is logged and ends this call alone; then there are no results.
    bool Run(int arguments, int results);

private:
    ScriptState* m_State = nullptr;
    lua_State* m_Lua = nullptr;
    int m_Top = 0;
};

} // namespace client
