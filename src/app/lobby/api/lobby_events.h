// What the lobby's footer and background are told, and what they tell.
#pragma once
#include "engine/math.h"
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/api/navigation_views.h"

namespace Lexaro {

class DeepLinkRoute;

enum class FooterTab : int32_t {
    NOTHING = 0,
    STORE = 1,
    BOARDS = 2,
    HOME = 3,
    FASTPLAY = 4,
    SOCIAL = 5,
    EVENTS = 6,
    GAME_ROOMS = 7
};
ENUM_NAMES(FooterTab, NOTHING, STORE, BOARDS, HOME, FASTPLAY, SOCIAL, EVENTS, GAME_ROOMS)

// Raised by the feature whose tab it is.
struct LobbyFooterCounterChangeEvent : SingletonEvent<LobbyFooterCounterChangeEvent> {
    FooterTab footerTab = FooterTab::NOTHING;
    int amount = 0;
};

// A tab has been tapped.
struct OnLobbyFooterSelect {
    FooterTab Tab = FooterTab::NOTHING;
    bool IsSameTab = false;
    int PipNumber = 0;
    NavigationViews CurrentView = NavigationViews::NONE;
    Text ScreenCategory;  // of the tab before
};

struct LobbyBackgroundColorChangeEvent : SingletonEvent<LobbyBackgroundColorChangeEvent> {
    FooterTab Tab = FooterTab::HOME;
    Engine::Color Color;
};

// The banner of a promotion points to this tab of the home lobby; and the one for this place has gone.
struct BannerNotificationHighlightEvent : SingletonEvent<BannerNotificationHighlightEvent> {
    int Index = 0;
};
struct HomeLobbyButtonHighlightEvent {
    Ref<DeepLinkRoute> Route;
};

// A promotion at the lobby's edge has been tapped.
struct AlertSpotClickedEvent {
    Text Feature, GameTrigger;
};

}
