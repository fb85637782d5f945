#pragma once

#include "engine/assets_fixture.h"
#include "support/script_events.h"
#include "ui/framework/ui_manager.h"

namespace client {

// The interface's root, with panels that tests write.
class PanelsTest : public PackedAssetsTest {
protected:
    PanelsTest() {
        m_Root = Node::Create("UI Root");
        m_Manager = m_Root->AddComponent<UIManager>();
        AddManifest(AssetBundleManifest().ToText());
        Run(BundleManager::AsyncLoadRootBundleMainfest(std::make_shared<AsyncProcessInfo>(), 1));
    }
    ~PanelsTest() override { Singleton<ShowActionProcesser>::GetInstance()->Release(); }

    // One with a UIPanel of depth 0 and whatever stands in `more`.
    static void AddPanel(const UIPathData& panel, const std::string& more = "") {
        m_Text = "node Top\n    [UIPanel]\n" + more;
        AddBundle({{AssetOf(panel), m_Text}});
    }
    static std::string AssetOf(const UIPathData& panel) { return "UI/" + panel.path + ".template"; }
    static std::string FileOf(const UIPathData& panel) { return BundleOf(AssetOf(panel)); }
    bool IsOpen(const UIPathData& panel) const {
        Node* node = m_Manager->GetUIObjByPath(panel.name);
        return node && node->IsActive();
    }
    // Runs the queued show actions and gives the scripts' events.
    std::string RunQueue() { return m_Scripts.Take(); }

    ScriptEvents m_Scripts;
    Node* m_Root;
    UIManager* m_Manager;

private:
    static inline std::string m_Text;
};

} // namespace client
