#pragma once

#include "ui/toolkit/ui_input.h"

namespace client {

// Where a player enters the lobby server as a visitor.
class LoginPanel : public Component {
    CLIENT_COMPONENT(LoginPanel, Component)
public:
    void SignIn();
};

// Who he is there: a man or a woman, with a name. One is there already.
class RegisterPanel : public Component {
    CLIENT_COMPONENT(RegisterPanel, Component)
public:
    Ref<UIInput> m_Name;
    Ref<UILabel> m_Error;
    Ref<Node> m_Man, m_Woman; // light up the chosen one

    void ChooseMan() { Choose(true); }
    void ChooseWoman() { Choose(false); }
    void RollName();
    void Register();
    static void ShowError(const std::string& text); // what the server didn't like
    static void OfferNames(Args freeNames);         // that the server knows

    void Start() override;
    void OnDestroy() override;

private:
    void Choose(bool isBoy);

    bool m_IsBoy = true;
    std::string m_OwnProposal; // which may be somebody's name
    static inline Ref<RegisterPanel> s_Instance;
    static inline std::vector<std::string> s_FreeNames;
};

} // namespace client
