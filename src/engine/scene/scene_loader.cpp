/*
 * Builds a scene apart from the running one and then exchanges the two. Loading calls just queue a
 * request; Update moves it on, either in one go or as far as the frame's share of time allows. A
 * failure while reading or building is logged and leaves the running scene in place.
 */
#include "engine/scene/scene_loader.h"

#include "core/log_util.h"
#include "engine/scene/node_tree.h"
#include "engine/scene/routine.h"
#include "engine/scene/template.h"

namespace client {

namespace {

constexpr float HELD_PROGRESS = 0.9f;

struct LoadState {
    std::string activeScene;
    // A second request before the next update replaces the first.
    std::shared_ptr<SceneLoad> next; // to be loaded at once
    std::vector<std::shared_ptr<SceneLoad>> inBackground;
};

LoadState& Loading() {
    static LoadState* s_Loading = new LoadState;
    return *s_Loading;
}

} // namespace

SceneLoad::SceneLoad(std::string name) : m_Name(std::move(name)) {}
// Defined here, where TextTree and TemplateBuilder are complete types.
SceneLoad::~SceneLoad() = default;

float SceneLoad::Progress() const {
    if (m_IsDone)
        return 1;
    // Half of the nodes built gives 0.45; 1 is reached only when the load is done.
    return m_Builder ? m_Builder->Progress() * HELD_PROGRESS : 0;
}

void SceneLoad::Cancel() {
    if (m_IsDone)
        return;
    // The builder destroys the nodes it has made so far.
    m_Builder = nullptr;
    m_HasFailed = m_IsDone = true;
}

void SceneLoad::Advance(bool isAtOnce) {
    if (m_IsDone)
        return;
    try {
        if (!m_Builder) {
            std::string text;
            if (!AssetSource::Get() || !AssetSource::Get()->LoadSceneText(m_Name, text))
                throw FormatError("there is no scene \"" + m_Name + "\"");
            m_Text = std::make_unique<TextTree>(TextTree::Parse(text, m_Name));
            m_Builder = std::make_unique<TemplateBuilder>(*m_Text, m_Name);
        }
        while (!m_Builder->IsDone() && (isAtOnce || FrameShare::Left() > 0))
            m_Builder->Step();
        // A finished build that is held back comes here again each frame until it is allowed.
        if (m_Builder->IsDone() && m_IsAllowed)
            Activate();
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("The scene \"{0}\" can't be loaded: {1}", m_Name, error.what());
        m_HasFailed = m_IsDone = true;
    }
}

void SceneLoad::Activate() {
    // Resolves references and may throw, so it has to come before the old scene is destroyed.
    std::vector<Node*> nodes = m_Builder->Take();
    NodeTree::DestroyScene();
    Loading().activeScene = m_Name;
    NodeTree::EnterScene(nodes);
    m_IsDone = true;
}

void SceneLoader::Load(std::string_view name) {
    Loading().next = std::make_shared<SceneLoad>(std::string(name));
}

std::shared_ptr<SceneLoad> SceneLoader::LoadInBackground(std::string_view name, bool holdsActivation) {
    auto load = std::make_shared<SceneLoad>(std::string(name));
    load->AllowActivation(!holdsActivation);
    Loading().inBackground.push_back(load);
    return load;
}

const std::string& SceneLoader::ActiveScene() {
    return Loading().activeScene;
}

void SceneLoader::Update() {
    // Taken out first, so that a Load made during the exchange stays for the next update.
    if (std::shared_ptr<SceneLoad> next = std::exchange(Loading().next, nullptr))
        next->Advance(true);
    // By index: what a scene's end or beginning runs may ask for another scene.
    for (size_t i = 0; i < Loading().inBackground.size(); ++i) {
        // An own reference, as the vector may grow and move while this one advances.
        std::shared_ptr<SceneLoad> load = Loading().inBackground[i];
        load->Advance(false);
    }
    std::erase_if(Loading().inBackground, [](const auto& load) { return load->IsDone(); });
}

void SceneLoader::Clear() {
    Loading() = {};
}

} // namespace client
