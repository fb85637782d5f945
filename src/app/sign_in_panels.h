#pragma once

#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_picture.h"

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
    Ref<UISprite> m_Man, m_Woman; // the chosen one is lit

    void ChooseMan() { Choose(true); }
    void ChooseWoman() { Choose(false); }
    void RollName();
    void Register();
    static void ShowError(const std::string& text); // what the server didn't like

    void Start() override;

private:
    void Choose(bool isBoy);

    bool m_IsBoy = true;
    static inline Ref<RegisterPanel> s_Instance;
};

} // namespace client
