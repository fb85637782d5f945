#pragma once

#include "core/singleton.h"
#include "event/listening.h"

#include <memory>
#include <vector>

namespace client {

enum class AuthorityType : int32_t { TALENT_PAGE = 0, TALENT_POSINDEX = 1 };

// A feature that the player has unlocked.
struct AuthorityData {
    int32_t tmplId = 0;
    int32_t param = 0;
    int32_t extraParam = 0;
    AuthorityType type{};

    bool isEqual(const AuthorityData& data) const; // only talent pages are ever equal
};
using AuthorityDataPtr = std::shared_ptr<const AuthorityData>;

class AuthorityControl {
public:
    void AddPaidAuthority(const AuthorityDataPtr& data) { m_authorityCache.push_back(data); }
    bool IsOpenAuthority(const AuthorityData& data) const;
    void UpdateAuthority(int32_t level); // a new level announces what waits for it

private:
    int32_t m_lv = 0;
    std::vector<AuthorityDataPtr> m_authorityCache;
};

// The red dots on what is new to the player.
class RedPointNotice {
public:
    void Init();
    void OnDestroy() { m_Listening.End(); }

    void AddNotice(const AuthorityDataPtr& data) { m_openList.push_back(data); }
    void NoticeUI();

    void AddCardNotice(int32_t talentCardId) { m_talentCardIdList.push_back(talentCardId); }
    bool IsShowRedPoint(int32_t talentCardId) const;

private:
    void OnCloseRedPoint(AuthorityDataPtr data);
    void OnCloseTalentRedPoint(int32_t talentCardId);

    std::vector<AuthorityDataPtr> m_openList;   // to be announced
    std::vector<AuthorityDataPtr> m_noticeList; // announced
    std::vector<int32_t> m_talentCardIdList;
    Listening m_Listening;
};

} // namespace client
