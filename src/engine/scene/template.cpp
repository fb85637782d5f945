/*
 * Turns parsed text into trees of nodes that stay apart from the world until someone enters them.
 * The builder makes one node a step from a queue: a node's step applies its properties and
 * components and queues its child nodes, so parents exist before their children. References to
 * nodes, components and methods are collected on the way and resolved in Take, once all nodes are
 * there. Callers therefore step until the builder is done and then take the result. A template
 * keeps its tree as an original to copy, and a text may name other templates, which are loaded
 * during the step that needs them.
 */
#include "engine/scene/template.h"

#include "core/text.h"
#include "engine/scene/layers.h"
#include "engine/scene/node_tree.h"

#include <algorithm>

namespace client {

namespace {

constexpr int32_t MAX_NESTING = 50; // of templates

// Cuts blanks but no tabs. Text of nothing but blanks becomes empty.
std::string_view Trim(std::string_view text) {
    size_t first = text.find_first_not_of(' ');
    return first == std::string_view::npos ? std::string_view()
                                           : text.substr(first, text.find_last_not_of(' ') + 1 - first);
}

// "name = value"; without a "=" there is no name.
struct Assignment {
    // Splits at the first "=", so "text = a=b" has the value "a=b". Both parts are views into the
    // given text, which has to outlive them.
    explicit Assignment(std::string_view text) {
        size_t sign = text.find('=');
        if (sign != std::string_view::npos) {
            name = Trim(text.substr(0, sign));
            value = Trim(text.substr(sign + 1));
        }
    }
    std::string_view name, value;
};

bool IsNode(std::string_view text) {
    return text.starts_with("node ");
}

// Takes a layer's name or else its number, which must lie between 0 and COUNT - 1.
int32_t ReadLayer(std::string_view text) {
    int32_t layer = Layers::Find(text);
    if (layer < 0)
        detail::ReadMember<int32_t>(&layer, text);
    if (layer < 0 || layer >= Layers::COUNT)
        detail::ThrowTooLarge(text);
    return layer;
}

// Counts the node lines at every depth, one for each step the builder will take. Nodes that come
// with a copied template aren't included.
size_t CountNodes(const TextTree& tree) {
    size_t count = 0;
    for (const TextTree& child : tree.children)
        count += IsNode(child.text) ? 1 + CountNodes(child) : 0;
    return count;
}

// The entries between commas that stand outside of quotes.
std::vector<std::string_view> Split(std::string_view text) {
    std::vector<std::string_view> entries;
    bool isQuoted = false;
    size_t start = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '"' && (i == 0 || text[i - 1] != '\\'))
            isQuoted = !isQuoted;
        if (text[i] == ',' && !isQuoted) {
            entries.push_back(Trim(text.substr(start, i - start)));
            start = i + 1;
        }
    }
    // Empty text has no entries, while a comma at the end adds an empty one.
    if (!text.empty())
        entries.push_back(Trim(text.substr(start)));
    return entries;
}

// "." is the node itself, ".." the one above, and a path that starts with "/" leads down from the top node.
Node* Follow(Node* node, std::string_view path) {
    if (path.starts_with('/')) {
        while (node->Parent())
            node = node->Parent();
        path.remove_prefix(1);
    }
    while (node && !path.empty()) {
        std::string_view step = path.substr(0, path.find('/'));
        // Drops the step and its slash; the last step has none, hence the limit. "../Menu/Icon"
        // goes up once, then down to Menu and to Icon.
        path.remove_prefix(std::min(step.size() + 1, path.size()));
        if (step == "..")
            node = node->Parent();
        else if (step != ".")
            node = node->Find(step);
    }
    return node;
}

} // namespace

// The work list points into the tree, so the tree must live as long as the builder steps.
TemplateBuilder::TemplateBuilder(const TextTree& tree, std::string_view file)
    : m_File(file), m_NodeCount(CountNodes(tree)) {
    for (const TextTree& child : tree.children)
        m_Work.push_back({&child, nullptr, 0});
}

// Destroys what nobody took, as after an error or a cancelled load. Take empties the list, and
// then nothing is left to do here.
TemplateBuilder::~TemplateBuilder() {
    for (const Ref<Node>& top : m_Tops) {
        if (top)
            top->DestroyNow();
    }
}

float TemplateBuilder::Progress() const {
    // A text without nodes is complete from the start, and this avoids dividing by zero.
    return m_NodeCount == 0 ? 1 : static_cast<float>(m_Next) / static_cast<float>(m_NodeCount);
}

// Runs what reads a text and adds the file, the line and the place to what it throws.
template <typename F>
void TemplateBuilder::Explain(const Place& place, F use) {
    // These calls are nested, from the node's line down to a single entry of a list. The innermost
    // one adds the place, and the outer ones let its TemplateError through unchanged.
    try {
        use();
    } catch (const TemplateError&) {
        throw;
    } catch (const std::exception& error) {
        std::string where = m_File + ":" + std::to_string(place.text->line) + ": ";
        if (place.component) {
            where += place.component->GetNode()->Path() + " [" +
                     std::string(place.component->GetType().name) + "]";
            where += place.field ? "." + std::string(place.field->name) + ": " : ": ";
        }
        throw TemplateError(where + error.what());
    }
}

void TemplateBuilder::Step() {
    // A copy, since Make adds to the list and may move its entries. The index goes on first, so a
    // step that fails isn't taken twice.
    Work work = m_Work[m_Next++];
    Explain({.text = work.text}, [&] { Make(work); });
}

void TemplateBuilder::Make(const Work& work) {
    if (!IsNode(work.text->text))
        throw FormatError("\"" + work.text->text + "\" should be a node");
    // Cuts off "node ". What is left is a name, or "name = template" for a copy of that template.
    std::string_view name = Trim(std::string_view(work.text->text).substr(5));
    std::string_view origin;
    if (Assignment copied(name); !copied.name.empty()) {
        name = copied.name;
        origin = copied.value;
    }

    Node* node = nullptr;
    // Below a copied node, a line that names a child which came with the copy changes that child.
    // Just those first children are searched, so two new nodes of the same name in the text remain
    // two.
    for (int32_t i = 0; i < work.copiedChildren && !node; ++i)
        node = work.parent->Child(i)->Name() == name ? work.parent->Child(i) : nullptr;
    if (node && !origin.empty())
        throw FormatError("there is a node \"" + std::string(name) + "\" already");
    // A child found in a copy is part of the copy too, so its own children and components can be
    // changed in the same way.
    bool isCopy = node || !origin.empty();
    if (!node) {
        if (origin.empty()) {
            node = Node::CreateApart(std::string(name));
        } else {
            AssetPtr asset = AssetSource::Get() ? AssetSource::Get()->LoadAsset(origin) : nullptr;
            auto original = Template::From(asset);
            if (!original)
                throw FormatError("there is no template \"" + std::string(origin) + "\"");
            // The template's own tree stays untouched for further copies.
            node = original->Root()->CopyApart();
            node->SetName(std::string(name));
        }
        if (work.parent)
            NodeTree::Enter(node, work.parent);
        else
            m_Tops.push_back(node);
    }

    // Both are noted before the lines below are read, so they cover what the copy brought along
    // and nothing that this text adds.
    int32_t copiedChildren = isCopy ? node->ChildCount() : 0;
    std::vector<Component*> copied = isCopy ? node->Components() : std::vector<Component*>();
    for (const TextTree& child : work.text->children) {
        Explain({.text = &child}, [&] {
            if (IsNode(child.text))
                m_Work.push_back({&child, node, copiedChildren});
            else if (child.text.starts_with('['))
                SetComponent(node, child, copied);
            else
                SetProperty(node, child);
        });
    }
}

void TemplateBuilder::SetProperty(Node* node, const TextTree& text) {
    // The value handed to the reader below mainly gives the type to read.
    Assignment property(text.text);
    auto read = [&](auto value) {
        detail::ReadMember<decltype(value)>(&value, property.value);
        return value;
    };
    if (property.name == "position")
        node->SetLocalPosition(read(Vector3()));
    else if (property.name == "euler")
        node->SetLocalEuler(read(Vector3()));
    else if (property.name == "scale")
        node->SetLocalScale(read(Vector3()));
    else if (property.name == "active")
        node->SetActive(read(false));
    else if (property.name == "layer")
        node->SetLayer(ReadLayer(property.value));
    else if (property.name == "tag")
        node->SetTag(read(std::string()));
    else
        throw FormatError("\"" + text.text + "\" sets nothing that a node has");
}

void TemplateBuilder::SetComponent(Node* node, const TextTree& text, std::vector<Component*>& copied) {
    // Takes "Icon" out of "[Icon]". For a lone "[" the length wraps round and the name is empty;
    // the check for the closing bracket then refuses it.
    std::string_view name = std::string_view(text.text).substr(1, text.text.size() - 2);
    const ComponentType* type = ComponentType::Find(name);
    if (!text.text.ends_with(']') || !type)
        throw FormatError("there is no component \"" + std::string(name) + "\"");
    auto present = std::ranges::find(copied, type, [](const Component* each) { return &each->GetType(); });
    // If a copy brought two components of this class, the first two such lines change them in turn
    // and a third adds a new one.
    Component* component = present == copied.end() ? node->AddComponent(*type) : *present;
    if (present != copied.end())
        copied.erase(present); // the next of this class changes the next one

    for (const TextTree& line : text.children) {
        Explain({.text = &line, .component = component}, [&] {
            Assignment assignment(line.text);
            // A field of the class comes first, so one that is called "enabled" would hide the
            // general switch.
            const ComponentField* field = type->FindField(assignment.name);
            if (field) {
                Set({&line, component, field, field->kind, field->In(component)}, assignment.value);
            } else if (assignment.name == "enabled") {
                bool isEnabled = true;
                detail::ReadField(assignment.value, isEnabled);
                component->SetEnabled(isEnabled);
            } else {
                throw FormatError("there is no field for \"" + line.text + "\"");
            }
        });
    }
}

// Stores one value. Lists and records come back here for each entry and member, so values can be
// nested as deeply as the fields are.
void TemplateBuilder::Set(const Place& place, std::string_view value) {
    Explain(place, [&] {
        const ComponentFieldKind& kind = *place.kind;
        // The kind is part of the key because a record and its first member can share an address.
        // The set belongs to this builder, so a value that came with a copied template can still
        // be changed once here.
        if (!m_Set.emplace(place.member, place.kind).second)
            throw FormatError("this is set already");
        if (kind.form == FieldForm::LIST) {
            SetList(place, value);
        } else if (kind.form == FieldForm::RECORD) {
            SetRecord(place);
        } else if (!place.text->children.empty()) {
            throw FormatError("nothing should stand below this line");
        } else if (kind.setTarget) {
            // The target may be on a node that a later step makes, so Take looks it up. The
            // member's address is kept until then.
            m_References.push_back({place, std::string(value)});
        } else if (kind.form == FieldForm::ASSET) {
            // An empty value sets no asset and is no error; a name that finds nothing is one.
            AssetPtr asset =
                AssetSource::Get() && !value.empty() ? AssetSource::Get()->LoadAsset(value) : nullptr;
            if (!asset && !value.empty())
                throw FormatError("there is no asset \"" + std::string(value) + "\"");
            if (!kind.setAsset(place.member, asset))
                throw FormatError("\"" + std::string(value) + "\" is an asset of another kind");
        } else {
            kind.read(place.member, value);
        }
    });
}

void TemplateBuilder::SetList(const Place& place, std::string_view value) {
    const ComponentFieldKind& kind = *place.kind;
    std::vector<std::string_view> inLine = Split(value);
    const std::vector<TextTree>& below = place.text->children;
    if (!inLine.empty() && !below.empty())
        throw FormatError("a list stands either in the line or below it");
    // One of the two counts is zero here. The full size is set before any entry's address is
    // taken, as growing later could move entries that references point to.
    kind.resize(place.member, inLine.size() + below.size());
    Place entry = place;
    entry.kind = kind.element;
    for (size_t i = 0; i < inLine.size(); ++i) {
        entry.member = kind.at(place.member, i);
        Set(entry, inLine[i]);
    }
    for (size_t i = 0; i < below.size(); ++i) {
        entry.member = kind.at(place.member, i);
        entry.text = &below[i];
        // Explained with the entry as its place, so that the message names this line and not the
        // list's.
        if (!below[i].text.starts_with('-'))
            Explain(entry, [] { throw FormatError("a list's entry starts with \"-\""); });
        // "- 5" hands on "5". For a record, the members stand below the entry's line.
        Set(entry, Trim(std::string_view(below[i].text).substr(1)));
    }
}

void TemplateBuilder::SetRecord(const Place& place) {
    for (const TextTree& line : place.text->children) {
        Place member = place;
        member.text = &line;
        Explain(member, [&] {
            Assignment assignment(line.text);
            // Looks for the member by name and returns once it is set, so the error below is
            // reached only if no name fits.
            for (const ComponentField& field : place.kind->members()) {
                if (field.name != assignment.name)
                    continue;
                member.kind = field.kind;
                member.member = field.In(place.member);
                return Set(member, assignment.value);
            }
            throw FormatError("there is no field for \"" + line.text + "\"");
        });
    }
}

void TemplateBuilder::Resolve(const Reference& reference) {
    const Place& place = reference.place;
    std::string_view path = reference.path;
    // An empty path is allowed and clears the target.
    if (path.empty()) {
        place.kind->setTarget(place.member, {});
        return;
    }
    if (place.kind->form == FieldForm::METHOD)
        return ResolveMethod(place, path);
    // "Icon:2" is the second component on it that fits.
    size_t index = 1;
    // The number is split off for components alone; in a path to a node a colon is part of the
    // name.
    if (size_t colon = path.rfind(':'); place.kind->form == FieldForm::COMPONENT && colon != path.npos) {
        index = static_cast<size_t>(Text::ToInt32(path.substr(colon + 1)));
        path = path.substr(0, colon);
    }
    Node* node = Follow(place.component->GetNode(), path);
    if (!node)
        throw FormatError("there is no node \"" + reference.path + "\"");
    if (place.kind->form == FieldForm::NODE) {
        place.kind->setTarget(place.member, {node, nullptr});
        return;
    }
    for (Component* component : node->Components()) {
        // The setter tells whether the component fits. For "Icon:2" the first that fits is stored
        // and lowers the index to 1, then the second replaces it and ends the search at 0.
        if (place.kind->setTarget(place.member, {nullptr, component}) && --index == 0)
            return;
    }
    throw FormatError("\"" + reference.path + "\" has no such component");
}

// "../Menu LobbyMenu.OnStart"; without a path it is the component's own node.
void TemplateBuilder::ResolveMethod(const Place& place, std::string_view text) {
    // Both are sought from the end, so node names in the path may contain blanks and dots. In
    // "../Menu LobbyMenu.OnStart" the blank is at 7 and the dot at 17, which gives the class
    // LobbyMenu and the method OnStart.
    size_t blank = text.rfind(' '), dot = text.rfind('.');
    // A dot before the last blank belongs to the path, as in "../Menu Open", so there the class is
    // missing.
    if (dot == text.npos || (blank != text.npos && dot < blank))
        throw FormatError("\"" + std::string(text) +
                          "\" should end with a component and its method, as in \"Menu.Open\"");
    std::string_view path = blank == text.npos ? "." : Trim(text.substr(0, blank));
    size_t start = blank == text.npos ? 0 : blank + 1;
    std::string_view className = text.substr(start, dot - start), name = text.substr(dot + 1);
    Node* node = Follow(place.component->GetNode(), path);
    if (!node)
        throw FormatError("there is no node \"" + std::string(path) + "\"");
    const ComponentType* type = ComponentType::Find(className);
    // A component of a derived class fits as well. If the class isn't known, none fits and the
    // error below names it.
    auto component = std::ranges::find_if(
        node->Components(), [&](const Component* each) { return type && each->GetType().Is(*type); });
    if (component == node->Components().end())
        throw FormatError("\"" + node->Path() + "\" has no component \"" + std::string(className) + "\"");
    // Sought from the component's actual class, which may be derived from the one in the text.
    const ComponentMethod* method = (*component)->GetType().FindMethod(name);
    if (!method)
        throw FormatError(std::string(className) + " has no method \"" + std::string(name) +
                          "\" for templates");
    place.kind->setTarget(place.member, {nullptr, *component, method});
}

std::vector<Node*> TemplateBuilder::Take() {
    // Comes before the nodes are handed over: if a reference fails, they are still in m_Tops and
    // the destructor removes them.
    for (const Reference& reference : m_References)
        Explain(reference.place, [&] { Resolve(reference); });
    std::vector<Node*> nodes(m_Tops.begin(), m_Tops.end());
    // From here on the caller has to destroy the nodes or bring them into the world.
    m_Tops.clear();
    return nodes;
}

std::shared_ptr<Template> Template::Parse(std::string_view text, std::string_view file) {
    // Those that a template names are read within this call.
    static int32_t s_Depth = 0;
    struct Level {
        // Counted by an object, so that the depth is also right again after an exception.
        Level() { ++s_Depth; }
        ~Level() { --s_Depth; }
    } level;
    // A template that names itself, directly or by way of others, would otherwise load itself
    // without end. Fifty levels pass, the next one throws.
    if (s_Depth > MAX_NESTING)
        throw TemplateError(std::string(file) + ": this template seems to contain itself");
    TextTree tree = TextTree::Parse(text, file);
    // Exactly one top line, which is why the front of what Take returns exists below.
    if (tree.children.size() != 1)
        throw TemplateError(std::string(file) + ": a template has one top node");
    TemplateBuilder builder(tree, file);
    while (!builder.IsDone())
        builder.Step();
    auto made = std::make_shared<Template>();
    made->m_Root = builder.Take().front();
    made->SetName(made->m_Root->Name());
    return made;
}

std::shared_ptr<Template> Template::Make(std::string name, const std::function<void(Node& top)>& build) {
    auto made = std::make_shared<Template>();
    made->SetName(name);
    // Set before the callback runs, so that the tree is destroyed with the template if the
    // callback throws.
    made->m_Root = Node::CreateApart(std::move(name));
    build(*made->m_Root);
    return made;
}

// Returns the asset itself if it is a template, else what it makes as one. Null stays null, and so
// does an asset that yields no template.
std::shared_ptr<Template> Template::From(const AssetPtr& asset) {
    auto itself = std::dynamic_pointer_cast<Template>(asset);
    return itself || !asset ? itself : std::dynamic_pointer_cast<Template>(asset->MakeTemplate());
}

// The template owns its original tree. There is none if building it failed.
Template::~Template() {
    if (m_Root)
        m_Root->DestroyNow();
}

} // namespace client
