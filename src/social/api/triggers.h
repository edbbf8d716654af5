// Moments in the inbox, among friends and in game rooms that the server's rules and tutorials can react to.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger EnterInbox{"ENTER_INBOX"};
inline const Trigger FtueCharms{"FTUE_CHARMS"};  // the inbox has opened, and the player has unused charms
inline const Trigger EnterFriendsPagePopupReplay{"ENTER_FRIENDS_PAGE_POPUP_REPLAY"};
inline const Trigger EnterSocialButterflyUpsellPopup{"ENTER_SOCIAL_BUTTERFLY_UPSELL_POPUP"};

// The player has opened a game room as its leader or as an admin.
inline const Trigger FtueGameRoomsLeader{"FTUE_GAMEROOMS_LEADER_ONBOARDING_POPUP"},
    FtueGameRoomsAdmin{"FTUE_GAMEROOMS_ADMIN_ONBOARDING_POPUP"};

// Places for promotions: in the inbox, and at the top of the friends page.
inline const Trigger EventPromoInboxLiveEvents{"EVENT_PROMO_INBOX_LIVE_EVENTS"};
inline const Trigger HomeLobby2FriendsScreenHeaderContainer{"HOME_LOBBY2_FRIENDS_SCREEN_HEADER_CONTAINER"};

}
