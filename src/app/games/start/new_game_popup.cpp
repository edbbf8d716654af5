/*
 * Fills the popup with sections of game cards, footer buttons and the state of the express mode,
 * and keeps the cards and the mode current through events. Cards and recommended opponents arrive
 * at different times, so each is kept in a field, and ShowCards hands the latest of both to the
 * sections. ShowGameMode reads the express state on opening and again after profile and express
 * events. Settle then marks a new express event as seen.
 */
#include "app/games/start/new_game_popup.h"

#include "app/games/api/game_card_service.h"
#include "app/games/api/start_match.h"
#include "app/games/start/user_search_popup.h"
#include "app/lobby/api/home_lobby_service.h"
#include "app/lobby/api/records/settings.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/express_service.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using NewGame = HomeLobbyNewGamePopupContent;
using namespace HomeLobbyAnalyticsStrings;

// Sorts favourites first, then friends, then all others. Blocked players are left out.
static std::vector<Ref<FriendsModuleUser>> SortedByCloseness(std::vector<Ref<FriendsModuleUser>> users) {
    using enum FriendSource;
    // The test for a missing User comes first, because IsBlocked is read through it.
    std::erase_if(users, [](auto& user) { return !user->User || user->User->IsBlocked; });
    // A stable sort keeps the server's order within a rank: recommended A, friend B, favourite C,
    // friend D become C, B, D, A.
    std::ranges::stable_sort(users, {}, [](auto& user) {
        if (user->Source == FAVORITE) return 0;
        const bool isFriend = user->Source == FB_FRIEND || user->Source == ADDRESS_BOOK_FRIEND;
        return isFriend ? 1 : 2;
    });
    return users;
}

NewGame::Config::Config() : PopupConfig("HomeLobbyNewGamePopup", "popups/newgame/prefabs.ab") {
    UpdateAnalyticsData(Make<::Harbix::PopupContentAnalyticsModel>(ScreenNames::NewGame, ScreenNames::NewGame,
        UIScreenType::Screen, ScreenCategories::Game, ScreenSubCategories::Lobby, FlowNames::NewGame));
}

void NewGame::Fields(ObservableBinder& binder) {
    // Bound by hand, because the screen gets the list inside _sections and not the member itself.
    binder.Field("_sections", _sections.ShownSections);
    SCREEN_FIELDS(binder, _footerButtons, _numberOfButtons, _locale, _defaultGameMode, _expressFeatureActive,
        _hasNewMode, _onSelectMode, _search, _onPlayWithFriendsClick);
    binder.Field("_onBackButtonClick", _onCancelPopup);
    PopupContent::Fields(binder);
}

void NewGame::ProcessConfig() {
    PopupContent::ProcessConfig();
    GameCreateFunnel() = "NewGames";
    // The player knows now how to start a game, so the lobby's first tutorial isn't needed any more.
    Service<ITriggerService>()->FtueCompleteSequence(FtueSequences::LOBBY_FIRST);
    // Comes before ShowCards, which puts the cards into these sections.
    _sections.CreateSections(GameCardContext::CREATE_GAME, StartContext::NewGamePopup);
    // Shows the cards at once, with _opponents still empty. The answer to RequestOpponents shows
    // them again with the opponents.
    ShowCards(Service<IGameCardService>()->Get(GameCardContext::CREATE_GAME));
    RequestOpponents();

    Service<IHomeLobbyService> homeLobby;
    _footerButtons.AddRange(homeLobby->GetNewGamesFooterButtons());
    // A separate value that doesn't follow the list: code that changes _footerButtons later has to
    // set it again.
    _numberOfButtons.Set(_footerButtons.Count());
    _locale.Set(Service<ILexaroProfileService>()->PrimaryLanguage());
    ShowGameMode();
    homeLobby->AnalyticsModule().TrackNewGamesPopupShown();

    // The handlers hold a plain `this`, so their connections are kept in a member of the popup.
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroLanguageEvent>(
        [this](auto& changed) { _locale.Set(changed.Self->PrimaryLanguage); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>([this](auto&) {
        ShowGameMode();
        // The parameter is taken by value, so ShowCards works on a copy while it assigns
        // _gameCards anew.
        ShowCards(_gameCards);
    });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LexaroExpressSeenEvent>([this](auto&) { ShowGameMode(); });
    // The event is raised for other contexts too, whose cards don't belong in this popup.
    _connections += DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>([this](auto& update) {
        if (update.Context == GameCardContext::CREATE_GAME) ShowCards(update.Cards);
    });
    // Read once on opening, so a change of the setting doesn't affect a popup that is already
    // open.
    if (Settings::HomeLobbyEnableAutomaticRecommendedMatchesRefresh()) {
        _connections += DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>(
            [this](auto&) { RequestOpponents(); });
    }
}

void NewGame::RequestOpponents() {
    Service<ISocialPlayerService>()->Get(RecommendedOpponentsQuery(), [self = Weak(this)](auto answer) {
        // A failed answer leaves the opponents and cards as they are.
        if (!self || !answer.IsSuccess()) return;
        self->_opponents = SortedByCloseness(answer.Data.Items);
        self->ShowCards(self->_gameCards);
    });
}

void NewGame::ShowCards(GameCards cards) {
    _gameCards = std::move(cards);
    // Done on every call, since an update event can bring cards that don't carry this name yet.
    for (auto& card : _gameCards) card->SetFlowName(FlowNames::NewGameInteraction);
    _sections.SetCards(_gameCards, _opponents);
}

void NewGame::ShowGameMode() {
    Service<ILexaroExpressService> express;
    _expressFeatureActive.Set(express->FeatureEnabled());
    _defaultGameMode.Set(express->DefaultGameMode());
    _hasNewMode.Set(express->GetShouldShowBurst());
}

void NewGame::OpenSearch() {
    Service<IPopupsService>()->OpenPopup(Make<UserSearchPopupContent::Config>());
}

void NewGame::OpenFriends() {
    Service<IHomeLobbyService>()->AnalyticsModule().TrackOpenFriendsListFromNewGamePopup();
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_FRIENDS_PAGE);
}

void NewGame::Cancel() {
    // Any call of Cancel is reported as a tap on the back button in the header.
    Service<IHomeLobbyService>()->AnalyticsModule().PublishButtonPressedEvent(
        InteractionObjects::BackButton, FlowNames::NewGameInteraction, ScreenSections::Header);
    PopupContent::Cancel();
}

// This popup has announced the new express event, so the lobby needn't do so again.
void NewGame::Settle() {
    Service<ILexaroExpressService> express;
    if (!_hasNewMode) return;
    // The callback holds the service and not the popup, so it can still store the event after the
    // popup has gone.
    express->GetCurrentEvent([express](const Ref<LexaroExpressEventDto>& event) {
        if (event) express->SetLastEventSeen(event->Id);
    });
}

}
