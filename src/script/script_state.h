#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

struct lua_State;

namespace client {

// Where script files come from. A script is named by its file's name alone, so names are unique; those in the
// folder "Battle" run inside battle turns and find only what is alike on every client.
class ScriptSource {
public:
    virtual ~ScriptSource() = default;
    virtual std::vector<std::string> Files() = 0; // paths such as "Battle/Poison.lua"
    virtual std::optional<std::string> Read(const std::string& path) = 0;
};

// One state of the interpreter with all that scripts find in it. Main thread only.
class ScriptState : public std::enable_shared_from_this<ScriptState> {
public:
    explicit ScriptState(std::shared_ptr<ScriptSource> source);
    ~ScriptState();
    ScriptState(const ScriptState&) = delete;
    ScriptState& operator=(const ScriptState&) = delete;

    static ScriptState& Of(lua_State* L);
    lua_State* Lua() const { return m_IsClosing ? nullptr : m_Lua; }

    // Nothing is called from here on. While a script runs, the state stays until that has returned.
    void Close();

    // Runs the file of that name, once, and leaves its value on the stack. False when there is no such file;
    // throws ScriptError when it fails.
    bool Require(lua_State* L, const std::string& name);
    bool IsBattleScript(const std::string& name) const;

    // Every battle starts with its scripts as their files have them, whatever was played before.
    void ForgetBattleScripts();

    // Calls the function that lies under the arguments and above what PushTraceback put there. An error is
    // logged. After CLOSED the state is gone, and perhaps this object too.
    enum class Outcome { DONE, FAILED, CLOSED };
    void PushTraceback();
    Outcome Call(int arguments, int results);

private:
    void Run(lua_State* L, const std::string& path, const std::string& text); // leaves the script's value
    bool Leave(); // a script; true when the state has been closed meanwhile

    lua_State* m_Lua;
    int m_Depth = 0;
    bool m_IsClosing = false;
    std::shared_ptr<ScriptState> m_Self; // while closing has to wait for a running script
    std::shared_ptr<ScriptSource> m_Source;
    std::unordered_map<std::string, std::string> m_Paths; // by the script's name
};

} // namespace client
