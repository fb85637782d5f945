/*
 * Builds the interface from its prefab, steps it by frames of a fixed length and measures its
 * widgets for faults of layout. The constructor sets state that the whole process shares, such as
 * the display, the clock's step and the settings, and the destructor takes much of it back, so two
 * of these can't live side by side. Frames run on the headless display; Keep alone switches to the
 * window, for one frame. Faults brings each widget into the root's own units before it compares
 * areas, so its limits don't depend on the root's scale.
 */
#include "support/panel_screen.h"

#include "battle/battle_files.h"
#include "config/running_scene.h"
#include "engine/render/camera.h"
#include "engine/scene/collider.h"
#include "hud/tips/message_tip_logic.h"
#include "ui/toolkit/ui_button.h"
#include "ui/toolkit/ui_event_listener.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_root.h"

namespace client {

CLIENT_COMPONENT_FIELDS(RoutineHost)

namespace {

constexpr float SMALLEST_LETTERS = 20; // units
constexpr float LOWEST_BUTTON = 56;    // that a finger hits

struct Area {
    Vector2 low, high;
    // Slack forgives here: with 1, an area may jut out by one unit on each side.
    bool IsWithin(const Area& other, float slack) const {
        return low.x >= other.low.x - slack && low.y >= other.low.y - slack &&
               high.x <= other.high.x + slack && high.y <= other.high.y + slack;
    }
    // Slack forgives here too, by ignoring small overlaps: with 2, a text that ends at 100 and one
    // that begins at 98 don't meet.
    bool Meets(const Area& other, float slack) const {
        return low.x < other.high.x - slack && other.low.x < high.x - slack && low.y < other.high.y - slack &&
               other.low.y < high.y - slack;
    }
};

// In the interface's units, as all that follows.
float ScaleOf(const Node& node) {
    // Dividing by the root's scale leaves what the nodes below it add: 0.005 under a root of
    // 0.0025 is 2.
    return node.Scale().x / node.GetComponentAbove<UIRoot>()->GetNode()->Scale().x;
}

Area AreaOf(const UIWidget& widget) {
    const std::array<Vector3, 4> corners = widget.WorldCorners();
    const Matrix4 toRoot = widget.GetNode()->GetComponentAbove<UIRoot>()->GetNode()->WorldToLocal();
    // Two opposite corners are enough as long as the widget isn't turned against the root.
    const Vector3 low = toRoot.Point(corners[0]), high = toRoot.Point(corners[2]);
    return {{low.x, low.y}, {high.x, high.y}};
}

// Where the letters are, which fill only a part of their widget.
Area AreaOfText(UILabel& label) {
    // The letters are taken to be in the middle of the height, and across by alignment. For a
    // widget from 0 to 200 and letters 80 wide that is 60 to 140, with LEFT 0 to 80, with RIGHT
    // 120 to 200.
    const Area whole = AreaOf(label);
    const Vector2 size = label.PrintedSize() * ScaleOf(*label.GetNode());
    const Vector2 middle = (whole.low + whole.high) / 2;
    Area area{middle - size / 2, middle + size / 2};
    if (label.Align() == TextAlign::LEFT)
        area = {{whole.low.x, area.low.y}, {whole.low.x + size.x, area.high.y}};
    else if (label.Align() == TextAlign::RIGHT)
        area = {{whole.high.x - size.x, area.low.y}, {whole.high.x, area.high.y}};
    return area;
}

// As they show, when a text that doesn't fit makes them smaller.
float LetterSize(UILabel& label) {
    // The line height as shown, divided by the one without shrinking, tells how much the letters
    // shrank: size 24 with 15 of 30 shows as 12. Width and height are read first and set again
    // last, because a label that resizes freely may change them.
    const float shown = label.LineHeight();
    const int32_t width = label.Width(), height = label.Height();
    label.SetOverflow(UIOverflow::RESIZE_FREELY);
    const float full = label.LineHeight();
    label.SetOverflow(UIOverflow::SHRINK_CONTENT);
    label.SetWidth(width);
    label.SetHeight(height);
    return float(label.FontSize()) * shown / full * ScaleOf(*label.GetNode());
}

// A battle's tips come together; other panels may cover what lies below them.
bool IsTip(const UILabel& label) {
    const std::string path = label.GetNode()->Path();
    return path.find("/TipUIRoot/") != path.npos || path.find("/ConnectTips/") != path.npos;
}

// Begins at the parent, so that the label isn't taken for its own frame. Null when no widget is
// above it.
const UIWidget* FrameOf(const UILabel& label) {
    const Node* above = label.GetNode()->Parent();
    return above ? above->GetComponentAbove<UIWidget>() : nullptr;
}

} // namespace

PanelScreen::PanelScreen(int32_t width, int32_t height) : m_Width(width), m_Height(height) {
    if (std::getenv("RENDER_PICTURES"))
        m_Window.emplace(WindowOptions{"panels", width, height, false, true});
    else
        Screen::SetSize(width, height);
    // Even when there is a window, frames aren't drawn to it until Keep asks.
    Engine::SetDisplay(&m_Headless);
    Clock::SetFixedDelta(1.0f / 30);
    GlobalSettings settings;
    // A failed load marks the test as failed, but the constructor goes on.
    EXPECT_TRUE(BattleFiles::Load(settings));
    GlobalConfig::Use(std::move(settings));
    UserAccountData::IsLaunch = true;
    RunningScene::Current().SceneId = RunningScene::LOADING;
    Singleton<AsyncShowCenter>::GetInstance()->Init();
    MessageTipLogic::Instance().Start();

    Node* application = Node::Create("Application");
    // The host has to be there before the first coroutine is started below.
    CoroutineHelper::SetHost(application->AddComponent<RoutineHost>());
    auto eye = application->AddComponent<Camera>();
    eye->m_Background = {0.3f, 0.42f, 0.28f, 1}; // as light as the battle's ground
    eye->m_CullingMask = 1;
    m_Root = ResourceManager::InstantiateResource("Prefab/Logic/UI Root", false);
    const Routine manifest =
        BundleManager::AsyncLoadRootBundleMainfest(std::make_shared<AsyncProcessInfo>(), 1);
    CoroutineHelper::StartCoroutine(manifest);
    // The routine moves on only as frames run, so they run here until it is done.
    while (!manifest.IsDone())
        Run(1);
}

PanelScreen::~PanelScreen() {
    UserAccountData::IsLaunch = false;
    RunningScene::Current() = {};
    MessageTipLogic::Instance().Release();
    NodeTree::Clear();
    ResourceManager::Reset();
    Singleton<AsyncShowCenter>::GetInstance()->Release();
    // The engine must let go of the display here, since m_Headless and m_Window are destroyed
    // right after this body.
    Engine::SetDisplay(nullptr);
    Clock::SetFixedDelta(0);
}

void PanelScreen::Run(int32_t frames) {
    for (int32_t i = 0; i < frames; ++i) {
        ProfilerHelper::StartWatch();
        Singleton<AsyncShowCenter>::GetInstance()->Update();
        Engine::RunFrame();
    }
}

void PanelScreen::Keep(const std::string& name) {
    if (!m_Window)
        return;
    // The request comes first, then the one frame that is drawn for it. That frame also moves the
    // interface on by a thirtieth of a second. The name "shop" at a width of 1280 gives
    // shop_1280.png.
    m_Window->Capture([&](const Image& picture) {
        const std::string file =
            Text::Format("{0}/{1}_{2}.png", std::getenv("RENDER_PICTURES"), name, m_Width);
        std::ofstream(file, std::ios::binary) << picture.EncodePng();
    });
    Engine::SetDisplay(&*m_Window);
    Run(1);
    Engine::SetDisplay(&m_Headless);
}

std::string PanelScreen::Faults() const {
    // The root's origin is the middle of the screen: 1280 by 720 reaches from -640 to 640 and from
    // -360 to 360.
    const Vector2 half = UIRoot::ActiveSizeOf(m_Root) / 2;
    const Area screen{half * -1, half};
    std::string faults;
    const auto add = [&](const char* fault, const UIWidget& widget, const std::string& text) {
        faults += std::string(fault) + ": " + widget.GetNode()->Path() + " " + text + "\n";
    };
    for (const BoxCollider* box : m_Root->GetComponentsBelow<BoxCollider>()) {
        const Node* node = box->GetNode();
        // A collider with neither of these isn't held to the height of a button.
        const bool isButton = node->GetComponent<UIButton>() || node->GetComponent<UIEventListener>();
        if (const float height = box->m_Size.y * ScaleOf(*node); isButton && height < LOWEST_BUTTON - 0.5f)
            faults += "hard to hit: " + node->Path() + " is " + std::to_string(int32_t(height)) + " high\n";
    }
    // Holds the texts already looked at, so each pair is compared once and reported with the later
    // one.
    std::vector<std::pair<UILabel*, Area>> texts;
    for (UIWidget* widget : m_Root->GetComponentsBelow<UIWidget>()) {
        if (!widget->IsActiveAndEnabled() || widget->FinalAlpha() < 0.05f)
            continue;
        if (widget->Panel() && widget->Panel()->GetNode()->Layer() != m_Root->Layer())
            add("on a panel that no camera sees", *widget, "");
        if (widget->Panel() && widget->Panel()->Clipping() != UIClipping::NONE)
            continue; // a list: one sees all of it by and by
        const Area area = AreaOf(*widget);
        auto label = dynamic_cast<UILabel*>(widget);
        // What is at least as wide as the screen may jut out of it. Labels are exempt as well,
        // since their letters are measured below instead of their widget.
        const bool isBackground = area.high.x - area.low.x >= 2 * half.x;
        if (!label && !isBackground && !area.IsWithin(screen, 1))
            add("outside", *widget, "");
        if (!label || label->GetText().empty())
            continue;
        const Area text = AreaOfText(*label);
        if (!text.IsWithin(screen, 1))
            add("outside", *label, label->GetText());
        // A text that lies wholly beside its frame, such as a caption under a picture, is fine;
        // one that crosses the frame's edge is not.
        const UIWidget* frame = FrameOf(*label);
        if (!text.IsWithin(area, 2) ||
            (frame && text.Meets(AreaOf(*frame), 0) && !text.IsWithin(AreaOf(*frame), 2)))
            add("cut off", *label, label->GetText());
        if (LetterSize(*label) < SMALLEST_LETTERS)
            add("too small", *label, label->GetText());
        for (const auto& [other, place] : texts) {
            // Texts on different panels may cover each other, unless both are tips.
            const bool isBeside = other->Panel() == label->Panel() || (IsTip(*other) && IsTip(*label));
            if (isBeside && text.Meets(place, 2))
                add("on another text", *label, label->GetText() + " / " + other->GetText());
        }
        texts.emplace_back(label, text);
    }
    return faults;
}

} // namespace client
