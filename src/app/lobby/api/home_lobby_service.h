// The home lobby, with the buttons and sections of cards that the server's settings give it.
#pragma once
#include "app/games/api/cards_config.h"
#include "app/lobby/api/home_lobby_buttons.h"
#include "framework/mvvm/base_service.h"
#include "framework/mvvm/singleton_event.h"

namespace Lexaro {

class IHomeLobbyPipCounter {
public:
    virtual ~IHomeLobbyPipCounter() = default;
    // The number in the badge of the button that leads to this feature.
    virtual int GetLobbyPipCount() const { return 0; }
};

// Raised when the lobby's cards have changed. NumberOfCards counts those that want the player's attention.
struct HomeLobbyPipCardsLoadedEvent : SingletonEvent<HomeLobbyPipCardsLoadedEvent> {
    int NumberOfCards = 0;
};

// Raised when a page opens or closes that leaves the lobby's bar visible in a wide window.
struct PageBelowBarEvent {
    NavigationViews Page{};
    bool IsThere = false;  // false when the page has closed
};

class IHomeLobbyAnalyticsModule {
public:
    virtual ~IHomeLobbyAnalyticsModule() = default;
    virtual void PublishButtonPressedEvent(
        const Text& interactionObject, const Text& flowName, const Text& screenSection) = 0;
    virtual void TrackFriendsListShown() = 0;
    virtual void TrackFriendsListClose() = 0;
    virtual void TrackFriendsListOrderBy() = 0;
    virtual void TrackFriendsListClickInviteFriends() = 0;
    virtual void TrackNewGamesPopupShown() = 0;
    virtual void TrackEottClosed() = 0;
    virtual void TrackOpenFriendsListFromNewGamePopup() = 0;
    virtual void TrackGameCardInteraction(
        const Text& flowName, const Text& cardType, const Text& sectionName, int position) = 0;
};

namespace HomeLobbyAnalyticsStrings {
namespace ScreenNames {
inline constexpr std::string_view FriendsList = "friend_list_lobby", NewGame = "new_game_lobby";
}
namespace FlowNames {
inline constexpr std::string_view Header = "header_menu_interaction", Footer = "footer_menu_interaction",
                                  NewGame = "new_game_lobby",
                                  NewGameInteraction = "new_game_lobby_interaction",
                                  Eott = "end_of_turn_tray_interaction", FriendsList = "friend_list_lobby",
                                  FriendsListInteraction = "friend_list_lobby_interaction";
}
namespace ScreenSections {
inline constexpr std::string_view Header = "header", Footer = "footer", CardsSection = "cards_section";
}
namespace ScreenCategories {
inline constexpr std::string_view Friends = "friends", Game = "game";
}
namespace ScreenSubCategories {
inline constexpr std::string_view Lobby = "lobby";
}
namespace InteractionObjects {
inline constexpr std::string_view BackButton = "back_button", SortButton = "sort_button",
                                  InviteFriendsButton = "invite_friends_button", HomeButton = "home_button",
                                  FriendsListButton = "friends_list_button";
}
}

enum class HomeLobbyRow { Footer, Header, RewardHeader, RedeemingHeader, NewGames, EOTTGames };

class IHomeLobbyService : public virtual IBaseService, public IHomeLobbyPipCounter {
public:
    virtual bool IsEnabled() const = 0;  // changes only at a restart
    virtual AssetConfig SceneLobbyAssetConfig() const = 0;
    virtual AssetConfig HeaderAssetConfig() const = 0;

    virtual bool IsPageBelowBar() const = 0;  // an open page leaves the lobby's bar visible

    virtual IHomeLobbyAnalyticsModule& AnalyticsModule() = 0;
    // Null while the home lobby is disabled.
    virtual Ref<IHomeLobbyButtonsController> ButtonsController(HomeLobbyRow row) const = 0;
    std::vector<HomeLobbyButton> GetButtons(HomeLobbyRow row) const {
        auto controller = ButtonsController(row);
        return controller ? controller->GetButtons() : std::vector<HomeLobbyButton>{};
    }
    std::vector<HomeLobbyButton> GetNewGamesFooterButtons() const {
        return GetButtons(HomeLobbyRow::NewGames);
    }

    // Empty unless the context is the lobby, the tray at the end of a turn or the new-game popup.
    virtual std::vector<Ref<HomeLobbyCardsSectionConfig>> GetGameCardsSectionConfigs(
        GameCardContext context) const = 0;

    // Each feature sets the counter for the badge of the button that leads to it.
    virtual void SetPipCounter(TopLevelRoute route, Weak<IHomeLobbyPipCounter> counter) = 0;
    virtual int GetPipCount(TopLevelRoute route) const = 0;

    // Whether the home lobby makes this tutorial unnecessary.
    virtual bool ShouldFilterFtue(const Text& sequenceName) const = 0;
};

}
