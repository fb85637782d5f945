#pragma once

#include "engine/input/input.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_label.h"

namespace client {

class UITexture;

// A text that the player writes while it is selected: a line, or as many as the label has room for.
class UIInput : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIInput, Component)
public:
    Ref<UILabel> m_Label;      // that shows it
    std::string m_DefaultText; // shown while it is empty
    Color m_DefaultColor{0.6f, 0.6f, 0.6f, 1};
    int32_t m_CharacterLimit = 0; // 0: none
    bool m_IsPassword = false;
    bool m_HasLines = false; // else what is too long for one is shown in part
    Callbacks m_OnSubmit;    // the return key
    Callbacks m_OnChange;
    Callbacks m_OnLeave; // he writes there no more: he touched elsewhere, closed the keyboard, left the panel

    std::string Value() const;
    void SetValue(std::string_view value);
    void Propose(std::string_view value); // the first letter that he writes takes its place
    bool IsSelected() const { return m_IsSelected; }
    void SetSelected(bool isSelected);

    void OnSelect(bool isSelected) override;
    void OnType() override;
    void OnPress(bool isPressed) override;
    void Start() override;
    void Update() override;
    void OnDisable() override;
    void OnPause(bool isPaused) override;
    void OnQuit() override { SetSelected(false); }

private:
    void Handle(const Stroke& stroke);
    void HandleKey(const Stroke& stroke);
    void Erase(int32_t begin, int32_t end);
    void Insert(std::u32string typed);
    void KeepComposition();
    void TellChange();

    void Show();
    void ShowPart();
    int32_t ShowFrom(std::u32string_view shown, int32_t first);
    int32_t ShownCaret() const;
    void ShowBars();
    Ref<UITexture> AddBar(UISide pivot) const;
    void TellPlace() const;

    std::string m_Text; // as the template gives it
    std::u32string m_Characters;
    int32_t m_Caret = 0; // before this character
    // What an input method makes of the last keys: it shows at the caret, and isn't part of the value yet.
    std::u32string m_Composition;
    int32_t m_CompositionCaret = 0;
    int32_t m_FirstShown = 0;
    bool m_IsProposal = false; // and he hasn't touched it but to begin
    bool m_IsSelected = false;
    bool m_IsChanged = false; // and nobody was told
    bool m_IsStarted = false;
    Color m_TextColor;
    float m_BlinkStart = 0;
    Ref<UITexture> m_CaretBar;
    std::vector<Ref<UITexture>> m_CompositionBars; // under each of its lines
};

} // namespace client
