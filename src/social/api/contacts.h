// Finds friends whom the player knows from outside the game: from a social network or the address book. The
// friends page shows them.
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
    virtual bool IsAvailable() const = 0;  // whether this device supports it
    virtual bool IsConnected() const = 0;
    virtual FacebookInfo Info() const = 0;  // about the player's account in the network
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

// The place in the game from which the player starts to connect the address book.
enum class AddressBookIntegrationPoint : int32_t {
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
    virtual bool IsEnabled() const = 0;  // whether the device has an address book
    virtual bool IsConnected() const = 0;
    // Leads the player through the steps that are still missing, such as verifying the phone number. Then it
    // shows the contacts.
    virtual void StartAddressBookUIFlow(AddressBookIntegrationPoint) = 0;
    virtual Text ContactName(int userId) const = 0;
};

// Raised with the number of friends who are new or have come back, and with 0 once the player has seen them.
struct FetchNewAndReturnedFriendsEvent : SingletonEvent<FetchNewAndReturnedFriendsEvent> {
    int NewAndReturnedFriendsNumber = 0;
};

class IFriendsPageService : public virtual IBaseService {
public:
    static constexpr int DefaultOnlineHours = 4;
    // For how many hours players count as online after they were last seen.
    virtual int RecentlyOnlineMaxAgeHours() const = 0;

    virtual Ref<PopupConfig> PageConfig() const = 0;  // lists friends and other ways to play
    virtual bool IsFriendsPageOpen() const = 0;
};

}
