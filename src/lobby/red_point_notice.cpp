/*
 * Keeps the unlocked records that wait to be announced and those already announced, together with
 * the talent cards that carry a red dot. AddNotice only stores a record; it waits in m_openList
 * until AuthorityControl sees a changed level and calls NoticeUI. Init must run before close
 * events can take anything off the lists.
 */
#include "lobby/red_point_notice.h"

#include "event/event_define.h"

#include <algorithm>

namespace client {

namespace {

// Takes off one entry, so a card added twice stays listed until a second close. Shared pointers
// compare by address, not by isEqual.
template <typename T>
void RemoveFirst(std::vector<T>& list, const T& value) {
    if (const auto found = std::ranges::find(list, value); found != list.end())
        list.erase(found);
}

} // namespace

bool AuthorityData::isEqual(const AuthorityData& data) const {
    return type == AuthorityType::TALENT_PAGE && data.type == type && data.tmplId == tmplId &&
           data.param == param && data.extraParam == extraParam;
}

bool AuthorityControl::IsOpenAuthority(const AuthorityData& data) const {
    return std::ranges::any_of(m_authorityCache, [&](const auto& cached) { return data.isEqual(*cached); });
}

void AuthorityControl::UpdateAuthority(int32_t level) {
    // A lower level announces too; an unchanged one does not.
    if (std::exchange(m_lv, level) != level)
        Singleton<RedPointNotice>::GetInstance()->NoticeUI();
}

void RedPointNotice::Init() {
    m_Listening.To<&RedPointNotice::OnCloseRedPoint>(CCEventDefine::UI_AuthorityUnActiveRedPoint, this);
    m_Listening.To<&RedPointNotice::OnCloseTalentRedPoint>(CCEventDefine::UI_AuthorityUnActiveTalentRedPoint,
                                                           this);
}

void RedPointNotice::NoticeUI() {
    for (const AuthorityDataPtr& data : m_openList) {
        CCEventDefine::UI_AuthorityUnActiveRedPoint.Enqueue(data);
        m_noticeList.push_back(data);
    }
    m_openList.clear();
}

bool RedPointNotice::IsShowRedPoint(int32_t talentCardId) const {
    return std::ranges::find(m_talentCardIdList, talentCardId) != m_talentCardIdList.end();
}

void RedPointNotice::OnCloseRedPoint(AuthorityDataPtr data) {
    RemoveFirst(m_noticeList, data);
}

void RedPointNotice::OnCloseTalentRedPoint(int32_t talentCardId) {
    RemoveFirst(m_talentCardIdList, talentCardId);
}

} // namespace client
