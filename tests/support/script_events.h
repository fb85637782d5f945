#pragma once

#include "core/profiler_helper.h"
#include "event/async_show_center.h"
#include "event/game_event_dispatch.h"
#include "support/whole_frames.h"

#include <string>
#include <utility>

namespace client {

// Stands in for the scripts and keeps what they are told, as "Name" or "Name(1,true)", each with a blank.
class ScriptEvents : ScriptEventReceiver {
public:
    ScriptEvents() {
        GameEventDispatch::SetScripts(this);
        Singleton<AsyncShowCenter>::GetInstance()->Init();
        Singleton<AsyncShowCenter>::GetInstance()->CleanUp(); // of earlier tests
    }
    ~ScriptEvents() override { GameEventDispatch::RemoveScripts(this); }

    // What came since the last call, queued events included.
    std::string Take() {
        const WholeFrames wholeFrames;
        ProfilerHelper::StartWatch();
        Singleton<AsyncShowCenter>::GetInstance()->Update();
        return std::exchange(m_Events, {});
    }

private:
    void DispatchEventToL(std::string_view eventName, Args params) override { Add(eventName, params); }
    void DispatchEventToLWithLuaTabName(std::string_view tab, std::string_view function,
                                        Args params) override {
        Add(std::string(tab) + "." + std::string(function), params);
    }
    void Add(std::string_view name, Args params) {
        std::string values;
        for (const Value& value : params)
            values += (values.empty() ? "" : ",") + value.ToText();
        m_Events += std::string(name) + (values.empty() ? "" : "(" + values + ")") + " ";
    }

    std::string m_Events;
};

} // namespace client
