#pragma once

#include "engine/scene/async_operation.h"

#include <string>
#include <string_view>
#include <vector>

namespace client {

class TemplateBuilder;
struct TextTree;

// A scene on its way. Its progress waits at 0.9 while its activation is held back.
class SceneLoad : public AsyncOperation {
public:
    explicit SceneLoad(std::string name);
    ~SceneLoad() override;

    const std::string& Name() const { return m_Name; }
    bool IsDone() const override { return m_IsDone; }
    float Progress() const override;
    bool HasFailed() const { return m_HasFailed; } // done, and the old scene still runs
    void AllowActivation(bool isAllowed) { m_IsAllowed = isAllowed; }
    void Cancel(); // it never begins, and counts as failed

private:
    friend class SceneLoader;
    void Advance(bool isAtOnce);
    void Activate();

    std::string m_Name;
    std::unique_ptr<TextTree> m_Text;
    std::unique_ptr<TemplateBuilder> m_Builder;
    bool m_IsAllowed = true;
    bool m_IsDone = false;
    bool m_HasFailed = false;
};

// Exchanges the running scene for another. The old one's nodes are destroyed before the new one's exist, but
// for those that survive scene loads.
class SceneLoader {
public:
    // At the top of the next frame. A scene that can't be read is logged, and the old one goes on.
    static void Load(std::string_view name);
    static std::shared_ptr<SceneLoad> LoadInBackground(std::string_view name, bool holdsActivation = false);

    static const std::string& ActiveScene(); // empty before the first one

    static void Update(); // the engine calls it once a frame
    static void Clear();  // forgets what is on its way and the active scene's name
};

} // namespace client
