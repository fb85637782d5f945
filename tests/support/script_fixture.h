#pragma once

#include "script/lua_manager.h"
#include "support/error_lines.h"

#include <gtest/gtest.h>

#include <map>

namespace client {

// A script host whose files are texts.
class ScriptFixture : public testing::Test {
protected:
    using FileTexts = std::map<std::string, std::string>;

    ScriptFixture() {
        m_Manager.SetSource([this] { return std::make_shared<Source>(m_Files); });
    }

    // Loads a root script that runs the text in "Run", called with the given values.
    bool Load(const std::string& body, FileTexts others = {}) {
        m_Files = std::move(others);
        m_Files["LuaRoot.lua"] = R"(
LuaRoot = {}
local function Body(...) )" + body +
                                 R"( end
function LuaRoot.OnEventListenByEventName(name, ...) Body(name, ...) end
function LuaRoot.OnEventListenByTabAndFunc(tab, func, ...) if func == "Run" then Body(...) end end
)";
        return m_Manager.LoadFile();
    }

    // Runs the text with the values as "..." and answers what went wrong, or nothing.
    template <typename... V>
    std::string Run(const std::string& body, const V&... values) {
        EXPECT_TRUE(Load(body));
        m_Manager.DispatchEventToLWithLuaTabName("Test", "Run",
                                                 std::array<Value, sizeof...(V)>{Value(values)...});
        return m_Errors.Take();
    }

    struct Source : ScriptSource {
        explicit Source(FileTexts f) : files(std::move(f)) {}
        std::vector<std::string> Files() override {
            std::vector<std::string> names;
            for (const auto& [name, text] : files)
                names.push_back(name);
            return names;
        }
        std::optional<std::string> Read(const std::string& path) override { return files.at(path); }
        FileTexts files;
    };

    ErrorLines m_Errors;
    FileTexts m_Files;
    LuaManager m_Manager;
};

} // namespace client
