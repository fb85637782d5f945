#pragma once

#include "script/script_class.h"
#include "support/source_data.h"

#include <gtest/gtest.h>

#include <map>
#include <sstream>

namespace client {

// Looks for every name of a list, which has a class in each line, and its members; "=" marks those that
// scripts may write. Answers a script that asks for the classes and their functions. The scripts must have
// been loaded once.
inline std::string LookForScriptNames(const std::string& list) {
    std::map<std::string, bool> found; // whether it can be written
    for (const ScriptClass* type : ScriptClasses::All())
        for (const ScriptClass* base = type; base; base = base->base)
            for (std::span<const ScriptMember> members : base->members)
                for (const ScriptMember& member : members)
                    found.emplace(std::string(type->name) + "." + std::string(member.name),
                                  member.set != nullptr);
    std::istringstream lines(ReadFile(SourceData() / "../tests" / list));
    std::string script;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream names(line);
        std::string type, name;
        std::getline(names, type, ':');
        script += "assert(" + type + ")\n";
        while (names >> name) {
            const bool isWritten = name.back() == '=';
            name.resize(name.size() - isWritten);
            const auto member = found.find(type + "." + name);
            if (member == found.end())
                ADD_FAILURE() << type << "." << name;
            else
                EXPECT_EQ(member->second, isWritten) << type << "." << name;
            if (type == "Game.Lua.LuaDataUtil")
                script += "assert(type(" + type + "." + name + ") == 'function')\n";
        }
    }
    EXPECT_NE(script, "");
    return script;
}

} // namespace client
