/*
 * Builds and sends the analytics events of the home lobby and its popups. The module's methods
 * choose the flow, section and object of an event and hand them to Track, which sends it with
 * empty screen content. The commands go through PublishInteraction instead, which reads the
 * current and previous views from the navigation service and can add a JSON description of what
 * the lobby shows. The module keeps state between calls: the counter of the friends list and the
 * connections of the promotion handlers. TrackFriendsListShown restarts that counter, so it has to
 * come before the taps of a visit.
 */
#include "app/lobby/home_lobby_analytics.h"

#include "app/api/triggers.h"
#include "app/games/api/game_card_service.h"
#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/lobby/api/lobby_events.h"
#include "base/json.h"
#include "base/unicode.h"
#include "framework/shell/api/navigation_service.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/records/dynamic_content.h"
#include "modes/api/alert_spots.h"
#include "modes/api/event_card.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/triggers.h"

namespace Lexaro {

using UIInteractionType::Load, UIInteractionType::Tap;

// ---- The module ----

using namespace HomeLobbyAnalyticsStrings;

// The module's events all leave through here, so what is set in this call, the Display category
// and the empty ScreenContent, is the same for all of them.
void HomeLobbyAnalyticsModule::Track(Text type, Text object, int flowOrder, Text flowName, Text section) {
    _module.TrackUIEvent({.InteractionType = type,
        .InteractionObject = object,
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = flowName,
        .FlowOrder = flowOrder,
        .ScreenContent = "",
        .ScreenSection = section});
}

void HomeLobbyAnalyticsModule::TrackPromotions(bool follow) {
    // Dropping the old handlers first makes repeated calls harmless: a second call with true
    // replaces the handlers, so a tap isn't reported twice.
    _connections.Clear();
    if (!follow) return;
    _connections += DomainEvents::RegisterDomainEventHandler<AlertSpotClickedEvent>([this](auto& e) {
        Track(Tap, Concat("{'dyncon_id': ", e.Feature, "}"), 1, HomeLobbyAnalyticsCommands::FLOW_NAME_V2,
            e.GameTrigger);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<DynamicLinkEvent>([this](auto& e) {
        // Promotions in the header of the friends list count towards that list's flow, and links
        // from other places count towards the lobby's own interaction flow.
        bool inFriendsList = e.GameTrigger == Triggers::HomeLobby2FriendsScreenHeaderContainer;
        auto flow = inFriendsList ? FlowNames::FriendsListInteraction
                                  : HomeLobbyAnalyticsCommands::FLOW_NAME_V2_INTERACTION;
        Track(Tap, Concat("{'dyncon_id': ", e.FeatureId, "}"), 1, flow, e.GameTrigger);
    });
}

void HomeLobbyAnalyticsModule::PublishButtonPressedEvent(
    const Text& interactionObject, const Text& flowName, const Text& screenSection) {
    Track(Tap, interactionObject, 1, flowName, screenSection);
}

void HomeLobbyAnalyticsModule::TrackFriendsListShown() {
    // Starts the numbering again for each visit. The taps on back, sort and invite then share this
    // counter, so they are numbered in the order in which the player makes them.
    _friendsListFlowOrder = 1;
    Track(Load, "screen", _friendsListFlowOrder, FlowNames::FriendsList, "");
}

void HomeLobbyAnalyticsModule::TrackFriendsListClose() {
    Track(Tap, InteractionObjects::BackButton, _friendsListFlowOrder++, FlowNames::FriendsListInteraction,
        ScreenSections::Header);
}

void HomeLobbyAnalyticsModule::TrackFriendsListOrderBy() {
    Track(Tap, InteractionObjects::SortButton, _friendsListFlowOrder++, FlowNames::FriendsListInteraction,
        ScreenSections::Header);
}

void HomeLobbyAnalyticsModule::TrackFriendsListClickInviteFriends() {
    Track(Tap, InteractionObjects::InviteFriendsButton, _friendsListFlowOrder++,
        FlowNames::FriendsListInteraction, ScreenSections::Footer);
}

void HomeLobbyAnalyticsModule::TrackNewGamesPopupShown() {
    Track(Load, "screen", 1, FlowNames::NewGame, "");
}

void HomeLobbyAnalyticsModule::TrackEottClosed() {
    Track(Tap, InteractionObjects::HomeButton, 1, FlowNames::Eott, ScreenSections::Header);
}

// The order is 2 because TrackNewGamesPopupShown has already reported the popup itself as 1.
void HomeLobbyAnalyticsModule::TrackOpenFriendsListFromNewGamePopup() {
    Track(
        Tap, InteractionObjects::FriendsListButton, 2, FlowNames::NewGameInteraction, ScreenSections::Header);
}

// Positions come in counted from 0 and are reported from 1. For example, card type "PVP" at
// position 0 of section "tray" gives the object "pvp_card" and the section "tray_1".
void HomeLobbyAnalyticsModule::TrackGameCardInteraction(
    const Text& flowName, const Text& cardType, const Text& sectionName, int position) {
    Track(Tap, Concat(ToLower(cardType), "_card"), 2, flowName, Concat(sectionName, '_', position + 1));
}

// ---- The commands ----

namespace {

constexpr size_t MAX_NUMBER_OF_CARDS = 3;

// A missing model gives an empty name, so an event can be built when there is no previous view.
Text NameOf(const Ref<NavigationModel>& nav) {
    return nav ? EnumName(nav->View) : "";
}

// The four main tabs have short fixed names. Another view falls back to its own name in lower
// case, so LOBBY_TILES becomes "lobby_tiles", and a new view needs no change here.
Text CategoryOf(const Ref<NavigationModel>& nav) {
    if (!nav) return "";
    switch (nav->View) {
        case NavigationViews::LOBBY_HOME: return "home";
        case NavigationViews::LOBBY_EVENTS: return "events";
        case NavigationViews::LOBBY_STORE: return "store";
        case NavigationViews::LOBBY_ARENA: return "arena";
        default: return ToLower(NameOf(nav));
    }
}

// The content of the alert spot on the right side of the lobby.
const char* RightAlertContent(const Service<IDynamicEventPromoService>& promos) {
    using enum MultiAlertSpotFeatureType;
    // The order of these checks is the order of precedence, and the first match wins: while a
    // promotion exists for the spot, the daily puzzle isn't reported even if it could stand there.
    if (!promos->GetEventPromos(Triggers::EventAlertSpotRight).empty()) return "Dynamic Content";
    if (CanStandInAlertSpot(DailyPuzzle)) return "Daily Puzzle";
    if (CanStandInAlertSpot(DPC)) return "Daily Point Chest";
    if (CanStandInAlertSpot(SocialVIP)) return "Social VIP";
    return "";
}

// Describes as JSON what the lobby shows now.
Text ScreenContent(const Text& screen) {
    Service<IDynamicEventPromoService> promos;
    Value::List leftAlert, tray;
    for (auto& promo : promos->GetEventPromos(Triggers::EventAlertSpotLeft)) {
        leftAlert.emplace_back(promo->HeaderCopy);
    }
    // Reads the cached cards and doesn't wait for a load. Without a cache the tray is reported as
    // an empty list.
    auto cards = Service<IGameCardService>()->GetCachedCards(GameCardContext::LOBBY).value_or(GameCards());
    // Sorting comes before the cut below, so the three cards reported are the first by CompareTo.
    // Cards that compare equal keep their order from the cache.
    std::ranges::stable_sort(cards, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
    for (size_t i = 0; i < std::min(cards.size(), MAX_NUMBER_OF_CARDS); ++i) {
        tray.emplace_back(EnumName(cards[i]->Template));
    }
    std::vector<Text> carousel;
    for (auto& card : Service<IEventCardService>()->Cache()) carousel.push_back(card->Id);
    // The minimum keeps resize from growing the list. With one card, a plain resize to 3 would add
    // two empty ids to the report.
    carousel.resize(std::min(carousel.size(), MAX_NUMBER_OF_CARDS));
    auto rightAlert = RightAlertContent(promos);
    // "caroussel" is misspelt, but the collector knows the list by this name.
    return ToJson(Value(Value::Map{{"screen", screen}, {"left_alert", leftAlert}, {"right_alert", rightAlert},
        {"caroussel", carousel}, {"active_games_tray", tray}}));
}

// Common exit of the commands. It asks for the views at the moment of the call, so a command has
// to run before its tap leads to another view, or the event names the wrong screen.
void PublishInteraction(
    Text type, Text object, Text flowName, int flowOrder, Text section, bool withContent = true) {
    Service<INavigationService> navigation;
    auto current = navigation->Current();
    auto previous = navigation->Previous();
    AnalyticsModule().Publish(UIAnalyticsModel{.ScreenId = NameOf(current),
        .ScreenName = NameOf(current),
        .ScreenType = UIScreenType::Screen,
        .ScreenCategory = CategoryOf(current),
        .ScreenSubcategory = ToLower(EnumName(current->Route)),
        .InteractionType = type,
        .InteractionObject = object,
        .PreviousScreenId = NameOf(previous),
        .PreviousScreenName = NameOf(previous),
        .PreviousScreenCategory = CategoryOf(previous),
        .InteractionObjectCategory = UIInteractionObjectCategory::Display,
        .FlowName = flowName,
        .FlowOrder = flowOrder,
        .ScreenContent = withContent ? ScreenContent(NameOf(current)) : "",
        .ScreenSection = section});
}

bool IsHomeLobby() {
    return Service<IHomeLobbyService>()->IsEnabled();
}

}

void HomeLobbyAnalyticsCommands::OnLobbyLoaded() {
    PublishInteraction(
        Load, "screen", IsHomeLobby() ? FLOW_NAME_V2 : FLOW_NAME, /*flowOrder=*/1, /*section=*/nullptr);
}

void HomeLobbyAnalyticsCommands::OnButtonInteraction(
    const Text& interactionObject, const Text& screenSection, bool hasPip, int flowOrder) {
    // The suffix tells taps on a button with a pip from taps on the same button without one:
    // "store" becomes "store_pip".
    PublishInteraction(Tap, interactionObject + (hasPip ? "_pip" : ""),
        IsHomeLobby() ? FLOW_NAME_V2_INTERACTION : FLOW_NAME, flowOrder, screenSection);
}

// One tap sends two events: a click through the data event service, and the usual interaction
// event with the lobby's flow.
void HomeLobbyAnalyticsCommands::OnModeButton() {
    ScreenInteractionEvent click;
    click.InteractionType = "CLICK";
    click.InteractionCategory = "default_game_mode";
    click.ScreenName = "lobby";
    click.ButtonName = "default_game_mode_selection_popup";
    Service<IDataEventService>()->Publish(click);
    OnButtonInteraction(START_GAME_MODE_SELECTION_BUTTON, CENTRAL);
}

void HomeLobbyAnalyticsCommands::OnActiveGameTrayInteraction(const Text& interactionObject,
    const Text& section, int positionIndex, const Text& flowName, int flowOrder) {
    // The tray can also be used outside the home view. There the event goes out without screen
    // content, because ScreenContent describes the lobby.
    bool isAtHome = Service<INavigationService>()->Current()->View == NavigationViews::LOBBY_HOME;
    PublishInteraction(
        Tap, interactionObject, flowName, flowOrder, Concat(section, '_', positionIndex + 1), isAtHome);
}

}
