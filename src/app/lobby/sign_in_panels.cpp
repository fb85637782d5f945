/*
 * Signs a visitor in, and lets a new player choose between man and woman and pick a name before
 * GameProcedure registers him. Proposed names come from s_FreeNames, which OfferNames() fills and
 * which outlives the panel; while it is empty, TextHelper makes one up. ShowError() and
 * OfferNames() reach the open panel through s_Instance, which Start() sets.
 */
#include "app/lobby/sign_in_panels.h"

#include "app/lobby/lobby_stage.h"
#include "app/procedure/game_procedure.h"
#include "config/rows/text_id.h"
#include "config/text/text_helper.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/net_host.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(LoginPanel)
CLIENT_COMPONENT_METHODS(LoginPanel, SignIn)
CLIENT_COMPONENT_FIELDS(RegisterPanel, m_Name, m_Error, m_Man, m_Woman)
CLIENT_COMPONENT_METHODS(RegisterPanel, ChooseMan, ChooseWoman, RollName, Register)

static bool IsBeyondAscii(char byte) {
    // A char may be signed, and then 0xE6 would be -26 and never reach 0x80.
    return static_cast<unsigned char>(byte) >= 0x80;
}

void LoginPanel::SignIn() {
    const Value asVisitor[] = {Value(static_cast<int32_t>(LoginType::DIRECT)), Value(true)};
    GameProcedure::Login(Args(asVisitor));
}

void RegisterPanel::Start() {
    s_Instance = this;
    Choose(true);
    RollName();
}

// Without this the tribe would stay hidden after the panel has gone.
void RegisterPanel::OnDestroy() {
    LobbyStage::ShowNewcomers({});
}

void RegisterPanel::Choose(bool isBoy) {
    m_IsBoy = isBoy;
    m_Man->SetActive(isBoy);
    m_Woman->SetActive(!isBoy);
    LobbyStage::ShowNewcomers(isBoy);
}

// The last free name asks the server for more.
void RegisterPanel::RollName() {
    m_Error->SetText("");
    if (s_FreeNames.empty())
        return m_Name->Propose(m_OwnProposal = TextHelper::GetRandomName());
    m_Name->Propose(s_FreeNames.back());
    s_FreeNames.pop_back();
    if (s_FreeNames.empty())
        LobbyMsgSender::SendProvidedNickNames();
}

// Those in the player's own writing, if there are any: the server doesn't know his language.
void RegisterPanel::OfferNames(Args freeNames) {
    const auto isLatin = [](const std::string& name) { return std::ranges::none_of(name, IsBeyondAscii); };
    const bool isLatinHere = isLatin(TextHelper::GetRandomName());
    s_FreeNames.clear();
    for (size_t i = 0; i < freeNames.size(); ++i)
        s_FreeNames.push_back(freeNames.Get<std::string>(i));
    // Names in the other writing move to the end and are dropped, unless there are no others.
    // Where random names go beyond ASCII, Tom and Zoë leave just Zoë, but Tom alone stays.
    const auto others = std::ranges::stable_partition(
        s_FreeNames, [&](const std::string& name) { return isLatin(name) == isLatinHere; });
    if (others.size() < s_FreeNames.size())
        s_FreeNames.erase(others.begin(), others.end());
    // Replaces a made-up name that still stands in the field; one the player has typed instead is
    // kept.
    if (s_Instance && !s_Instance->m_OwnProposal.empty() &&
        s_Instance->m_Name->Value() == s_Instance->m_OwnProposal)
        s_Instance->RollName();
}

void RegisterPanel::Register() {
    if (m_Name->Value().empty())
        return m_Error->SetText(TextHelper::GetStrDicByID(TextId::YOUR_NAME));
    m_Error->SetText("");
    const Value role[] = {Value(m_Name->Value()), Value(m_IsBoy)};
    GameProcedure::Register(Args(role));
}

void RegisterPanel::ShowError(const std::string& text) {
    if (s_Instance)
        s_Instance->m_Error->SetText(text);
}

} // namespace client
