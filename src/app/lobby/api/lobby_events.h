// Events for the lobby's footer and background, and events that they raise.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

class DeepLinkRoute;

enum class FooterTab : int32_t {
    NOTHING = 0,
    STORE = 1,
    BOARDS = 2,  // albums or, without them, tile styles
    HOME = 3,
    FASTPLAY = 4,  // arenas
    SOCIAL = 5,
    EVENTS = 6,
    GAME_ROOMS = 7
};
ENUM_NAMES(FooterTab, NOTHING, STORE, BOARDS, HOME, FASTPLAY, SOCIAL, EVENTS, GAME_ROOMS)

// Raised by the feature that a tab leads to, when the number on the tab changes.
struct LobbyFooterCounterChangeEvent : SingletonEvent<LobbyFooterCounterChangeEvent> {
    FooterTab footerTab = FooterTab::NOTHING;
    int amount = 0;
};

// The player has tapped a tab.
struct OnLobbyFooterSelect {
    FooterTab Tab = FooterTab::NOTHING;
    bool IsSameTab = false;
    int PipNumber = 0;
    NavigationViews CurrentView = NavigationViews::NONE;
    Text ScreenCategory;  // of the previous tab
};

struct LobbyBackgroundColorChangeEvent : SingletonEvent<LobbyBackgroundColorChangeEvent> {
    FooterTab Tab = FooterTab::HOME;
    Engine::Color Color;
};

// A promotion highlights this tab of the home lobby.
struct BannerNotificationHighlightEvent : SingletonEvent<BannerNotificationHighlightEvent> {
    int Index = 0;
};
// A promotion's banner has gone. The tab that leads to the same place is no longer highlighted.
struct HomeLobbyButtonHighlightEvent {
    Ref<DeepLinkRoute> Route;
};

// The player has tapped a promotion at the edge of the lobby.
struct AlertSpotClickedEvent {
    Text Feature, GameTrigger;
};

}
