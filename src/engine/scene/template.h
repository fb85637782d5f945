#pragma once

#include "core/errors.h"
#include "engine/scene/node.h"
#include "engine/scene/text_tree.h"

#include <set>

namespace client {

// A tree of nodes kept for copying. docs/templates.md tells how it is written.
class Template : public Asset {
public:
    // Throws TemplateError. The file's name is for messages.
    static std::shared_ptr<Template> Parse(std::string_view text, std::string_view file);
    // Of nodes that code makes below the top one.
    static std::shared_ptr<Template> Make(std::string name, const std::function<void(Node& top)>& build);
    // An asset that is one, or can be copied like one; else none.
    static std::shared_ptr<Template> From(const AssetPtr& asset);
    ~Template() override;

    // Never active; copy it with Node::Copy.
    Node* Root() const { return m_Root; }
    Node* Instantiate(Node* parent = nullptr) const { return Node::Copy(m_Root, parent); }

private:
    Ref<Node> m_Root;
};

struct TemplateError : FormatError {
    using FormatError::FormatError;
};

// Makes nodes from a template's or a scene's text, a few at a time where that is wanted.
class TemplateBuilder {
public:
    // The tree must outlive the builder.
    TemplateBuilder(const TextTree& tree, std::string_view file);
    ~TemplateBuilder(); // destroys what nobody took

    bool IsDone() const { return m_Next == m_Work.size(); }
    float Progress() const;
    void Step();               // makes one node
    std::vector<Node*> Take(); // once it is done: the top nodes, with all references set

private:
    struct Work {
        const TextTree* text;
        Node* parent;
        // So many of the parent's children come from another template and may be changed.
        int32_t copiedChildren;
    };
    // A line of the text and the member that it sets, as far as it has one.
    struct Place {
        const TextTree* text = nullptr;
        Component* component = nullptr;
        const ComponentField* field = nullptr; // the component's, whose lists and records may hold the member
        const ComponentFieldKind* kind = nullptr;
        void* member = nullptr;
    };
    // A member that leads to a node or a component, which may stand further below in the text.
    struct Reference {
        Place place;
        std::string path;
    };

    void Make(const Work& work);
    void SetProperty(Node* node, const TextTree& text);
    void SetComponent(Node* node, const TextTree& text, std::vector<Component*>& copied);
    // The value stands behind the "=" or "-" of the text's line, or on the lines below it.
    void Set(const Place& place, std::string_view value);
    void SetList(const Place& place, std::string_view value);
    void SetRecord(const Place& place);
    void Resolve(const Reference& reference);
    void ResolveMethod(const Place& place, std::string_view text);
    template <typename F>
    void Explain(const Place& place, F use);

    std::string m_File;
    std::vector<Work> m_Work; // grows while nodes are made
    size_t m_Next = 0;
    size_t m_NodeCount = 0;
    std::vector<Ref<Node>> m_Tops;
    std::vector<Reference> m_References;
    // Each member is set once: setting a list anew would leave references to its old entries behind.
    std::set<std::pair<const void*, const ComponentFieldKind*>> m_Set;
};

} // namespace client
