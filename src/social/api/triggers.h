#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger EnterInbox{"ENTER_INBOX"};
inline const Trigger FtueCharms{"FTUE_CHARMS"};  // there, with charms among the gifts
inline const Trigger EnterFriendsPagePopupReplay{"ENTER_FRIENDS_PAGE_POPUP_REPLAY"};
inline const Trigger EnterSocialButterflyUpsellPopup{"ENTER_SOCIAL_BUTTERFLY_UPSELL_POPUP"};

// The first visit to a game room that one leads, or helps to.
inline const Trigger FtueGameRoomsLeader{"FTUE_GAMEROOMS_LEADER_ONBOARDING_POPUP"},
    FtueGameRoomsAdmin{"FTUE_GAMEROOMS_ADMIN_ONBOARDING_POPUP"};

// Places for promotions.
inline const Trigger EventPromoInboxLiveEvents{"EVENT_PROMO_INBOX_LIVE_EVENTS"};
inline const Trigger HomeLobby2FriendsScreenHeaderContainer{"HOME_LOBBY2_FRIENDS_SCREEN_HEADER_CONTAINER"};

}
