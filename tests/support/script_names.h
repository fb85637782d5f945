#pragma once

#include "script/script_class.h"
#include "support/source_data.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace client {

// Looks for every name of a list, which has a class in each line, and its members. Answers a script that asks
// for the classes and their functions. The scripts must have been loaded once.
inline std::string LookForScriptNames(const std::string& list) {
    std::set<std::string> found;
    for (const ScriptClass* type : ScriptClasses::All())
        for (const ScriptClass* base = type; base; base = base->base)
            for (std::span<const ScriptMember> members : base->members)
                for (const ScriptMember& member : members)
                    found.insert(std::string(type->name) + "." + std::string(member.name));
    std::istringstream lines(ReadFile(SourceData() / "../tests" / list));
    std::string script;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream names(line);
        std::string type, name;
        std::getline(names, type, ':');
        script += "assert(" + type + ")\n";
        while (names >> name) {
            EXPECT_TRUE(found.contains(type + "." + name)) << type << "." << name;
            if (type == "Game.Lua.LuaDataUtil")
                script += "assert(type(" + type + "." + name + ") == 'function')\n";
        }
    }
    EXPECT_NE(script, "");
    return script;
}

} // namespace client
