// Whom the player knows from elsewhere.
#pragma once
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Harbix {
class PopupConfig;
}

namespace Lexaro {

struct FacebookInfo {
    Text Id, DisplayName;
};

class IFacebookService : public virtual IBaseService {
public:
    virtual bool IsAvailable() const = 0;  // on this device
    virtual bool IsConnected() const = 0;
    virtual FacebookInfo Info() const = 0;  // of the player's account there
    virtual void LoadFriends() = 0;
    virtual void Invite() = 0;
    virtual void InviteSingle(const Text& inviteToken, Answer<bool>) = 0;
    virtual Text AccessToken() const = 0;
    virtual void Login(Answer<bool>) = 0;
    virtual void Logout() = 0;
};

enum class ConnectedStatus : int32_t {
    None = 0,
    PhoneNumberVerified = 1,
    PhoneContactsPermissionGranted = 2,
    Connected = 3
};

struct AddressBookConnectedStatusChangedEvent {
    ConnectedStatus Status{};
};

enum class AddressBookIntegrationPoint : int32_t {  // from where the player comes
    SEARCH_FOR_FRIENDS,
    SOCIAL_VIP_SCREEN,
    PLAYER_PROFILE_SETTINGS,
    LOBBY_CAROUSEL_CARD,
    LOBBY_ACTIVE_GAME_CARD,
    INVITE_FRIENDS,
    END_OF_TURN_TRAY,
    PLAY_WITH_FRIENDS,
    DEEP_LINK,
    DEEP_LINK_TO_VALIDATE_PHONE,
};
ENUM_NAMES(AddressBookIntegrationPoint, SEARCH_FOR_FRIENDS, SOCIAL_VIP_SCREEN, PLAYER_PROFILE_SETTINGS,
    LOBBY_CAROUSEL_CARD, LOBBY_ACTIVE_GAME_CARD, INVITE_FRIENDS, END_OF_TURN_TRAY, PLAY_WITH_FRIENDS,
    DEEP_LINK, DEEP_LINK_TO_VALIDATE_PHONE)

class IAddressBookService : public virtual IBaseService {
public:
    virtual bool IsEnabled() const = 0;  // the device has one
    virtual bool IsConnected() const = 0;
    // whatever is still missing, then the contacts
    virtual void StartAddressBookUIFlow(AddressBookIntegrationPoint) = 0;
    virtual Text ContactName(int userId) const = 0;
};

// So many friends are new, or back; 0 once the player has seen them.
struct FetchNewAndReturnedFriendsEvent : SingletonEvent<FetchNewAndReturnedFriendsEvent> {
    int NewAndReturnedFriendsNumber = 0;
};

class IFriendsPageService : public virtual IBaseService {
public:
    static constexpr int DefaultOnlineHours = 4;
    // so long after he was seen, a player counts as online
    virtual int RecentlyOnlineMaxAgeHours() const = 0;

    virtual Ref<PopupConfig> PageConfig() const = 0;  // friends and the other ways to play, on one page
    virtual bool IsFriendsPageOpen() const = 0;
};

}
