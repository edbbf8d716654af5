/*
 * Lists players as invitation cards, split into friends and others. With an empty search key it
 * shows a default list of friends and recommended players. Typed text is submitted after a delay
 * and starts two requests, one for friends and one for players in general, whose answers are
 * merged once both are there. _lastSearchKey tells which list is wanted, and answers that no
 * longer fit it are dropped. Both paths clear the lists, add invitations and end in ShowResults,
 * which derives the flags for the screen.
 */
#include "app/games/start/user_search_popup.h"

#include "app/api/triggers.h"
#include "app/games/api/cards_config.h"
#include "app/games/api/game_card_service.h"
#include "app/games/api/game_create_source.h"
#include "app/popups/api/error_popups.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/player_service.h"
#include "modes/api/express_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "social/api/chat_room_service.h"
#include "social/api/contacts.h"
#include "social/api/records/settings.h"
#include "social/api/search_player_model.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

using Friends = ISocialPlayerService::Friends;
using UserSearch = UserSearchPopupContent;

static constexpr const char* GAME_SOURCE_USER_SEARCH = "UserSearch";
static constexpr const char* GAME_SOURCE_CLASSIC_MODE = "ClassicMode_FriendsPageModule";

// Every state except OTHER_PLAYER counts as a friend, including any that is added later.
static bool IsFriend(const LexaroPlayerModel& player) {
    return player.SocialState() != PlayerSocialState::OTHER_PLAYER;
}

static std::vector<Ref<LexaroPlayerModel>> PlayersOf(const Friends& answer) {
    std::vector<Ref<LexaroPlayerModel>> players;
    for (auto& user : answer.Data.Items) players.push_back(Make<LexaroPlayerModel>(*user->User));
    return players;
}

void ShowFriendsFailedPopup() {
    auto config = Make<ZizErrorPopupContent::Config>();
    config->localizedTitle = "ERROR_TITLE:-1"_text;
    config->localizedMessage = "UNABLE_TO_LOAD_FRIENDS"_text;
    Service<IPopupsService>()->OpenPopup(config);
}

void UserSearch::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _searchKey, _submitSearch, _friendPlayers, _nonFriendPlayers);
    binder.Field("_connectWithFriends", _connectWithFriends.ShownSections);
    SCREEN_FIELDS(binder, _searchStarted, _noPlayersFound, _showNonFriends, _showFriendsHeader,
        _isDefaultList, _isClassic, _showMatchMeCard, _randomOpponent, _randomStartMatchData);
    PopupContent::Fields(binder);
}

void UserSearch::OnClose() {
    PopupContent::OnClose();
    // LoadDefaults resets this flag when the friends can't be loaded, and then the popup doesn't
    // lead back to the friends page.
    if (ConfigAs<Config>().FromFriends) {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_FRIENDS_PAGE);
    }
}

void UserSearch::ProcessConfig() {
    PopupContent::ProcessConfig();
    // Has to be set before the steps below: OfferedGameMode, LoadDefaults and AddInvitation all
    // read it.
    _isClassic.Set(ConfigAs<Config>().IsClassic);
    Service<ITriggerService>()->CheckTrigger(
        Triggers::EnterStartNewGameSearch, /*callback=*/nullptr, /*allowDynamic=*/false);
    // Both LoadDefaults and ShowWaysToConnect use this as the limit of their queries, and it is 0
    // until now.
    _searchFriendsMaxResult = Settings::SearchPlayersResultsTake();
    _randomOpponent.Set(Make<LexaroPlayerModel>(-1, ""));
    _randomStartMatchData.Set(Make<StartMatchData>(StartMatchData{.MatchReason = MatchReason::ONLINE_NOW,
        .StartContext = StartContext::Random,
        .GameMode = OfferedGameMode()}));
    // Only the source on the node depends on the mode. The cards made by AddInvitation name the
    // user search in both cases.
    node->GetOrAdd<GameCreateSource>().GameSource =
        _isClassic ? GAME_SOURCE_CLASSIC_MODE : GAME_SOURCE_USER_SEARCH;
    // Stays true until ShowResults has something to show.
    _searchStarted.Set(true);
    LoadDefaults();
    ShowWaysToConnect();
    _connections += _searchKey.AddListener([this](const Text&) { OnTextChange(); });
    // The player can open a profile from this list and block its owner there.
    _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomUserBlockStateChanged>([this](auto&) {
        if (_lastSearchKey.Empty()) {
            LoadDefaults();
        } else {
            // Calls Search directly, because SubmitSearch returns early when the key hasn't
            // changed.
            Search(_lastSearchKey);
        }
    });
}

// ---- The list before a search ----

void UserSearch::LoadDefaults() {
    // The card belongs to the default list of the classic popup; Search hides it.
    _showMatchMeCard.Set(_isClassic);
    // This list may come from a cache for a short time, whereas the friends search by name goes
    // round the cache.
    FriendsQuery query(FriendSortOrder::FRIENDS, _searchFriendsMaxResult,
        AllFriends | FriendFilters::RECOMMENDED, FriendTraits::REMOVE_DUPLICATES,
        ExpirationCacheType::SHORT_EXPIRATION);
    Service<ISocialPlayerService>()->Get(query, [self = Weak(this)](const Friends& answer) {
        // A search may have been submitted in the meantime. If the key is now "ann", the default
        // list would replace its results.
        if (!self || self->IsBeingClosed() || !self->_lastSearchKey.Empty()) return;
        // A cancelled request isn't a failure, so it is sent again instead of closing the popup.
        if (WasCancelled(answer)) return self->LoadDefaults();
        if (!answer.IsSuccess()) {
            // The players who are listed already stay.
            if (self->_friendPlayers.Any() || self->_nonFriendPlayers.Any()) return;
            // Must come before Cancel, since OnClose reads the flag to decide whether to navigate.
            self->ConfigAs<Config>().FromFriends = false;  // the friends page would fail, too
            self->Cancel();
            ShowFriendsFailedPopup();
            return;
        }
        // Cleared only now, so that a reload keeps the old list on screen until the new one has
        // arrived.
        self->ClearResults();
        for (auto& player : PlayersOf(answer)) {
            bool isFriend = IsFriend(*player);
            self->AddInvitation(isFriend ? self->_friendPlayers : self->_nonFriendPlayers, player,
                isFriend ? StartContext::Friend : StartContext::Recommended);
        }
        self->ShowResults();
    });
}

void UserSearch::ShowWaysToConnect() {
    auto section = Make<HomeLobbyCardsSectionConfig>();
    section->HeaderText = "Connect with friends";
    section->Cards = {HomeLobbyCards::NATIVE_INVITE, HomeLobbyCards::FACEBOOK, HomeLobbyCards::ADDRESS_BOOK};
    // The first section of the setting replaces the default as a whole, header included. A setting
    // without sections leaves the default in place.
    if (auto config = Settings::UserSearchCards(); config && !config->Sections.empty()) {
        section = config->Sections.front();
    }
    _connectWithFriends.CreateSections({section}, StartContext::FriendsPageModule);
    const auto cards = Service<IGameCardService>()->Get(GameCardContext::LOBBY);
    for (auto& card : cards) {
        // The lobby shows the same objects, and reports taps on its own ones under another name.
        const bool isShownHere = std::ranges::count(section->Cards, card->HomeLobbyTemplate) > 0;
        if (isShownHere) card->SetFlowName(GAME_SOURCE_USER_SEARCH);
    }
    _connectWithFriends.SetCards(cards);

    // Without a connected address book _addressBookFriends stays empty, and a search adds no
    // contacts.
    if (!Service<IAddressBookService>()->IsConnected()) return;
    FriendsQuery contacts(FriendSortOrder::FRIENDS, _searchFriendsMaxResult,
        FriendFilters::ADDRESS_BOOK_FRIENDS, FriendTraits::NONE, ExpirationCacheType::SHORT_EXPIRATION);
    Service<ISocialPlayerService>()->Get(contacts, [self = Weak(this)](const Friends& answer) {
        // Nothing is shown yet: the contacts are kept for AddContactListSearchByName.
        if (self) self->_addressBookFriends = PlayersOf(answer);
    });
}

// ---- The search by name ----

void UserSearch::OnTextChange() {
    // Each change starts the delay anew. Changes at 0, 0.4 and 0.8 seconds lead to one search, at
    // 1.8 seconds.
    _searchDelay.Stop();
    _searchDelay = After(SUBMIT_SEARCH_DELAY, [this] { SubmitSearch(); });
}

void UserSearch::SubmitSearch() {
    const Text query = Trim(_searchKey.Value().View());
    // From here on, answers to the previous query no longer match the key and are dropped.
    const Text previousQuery = std::exchange(_lastSearchKey, query);
    // Covers added spaces, as "ann" and "ann " are the same after trimming, and a delay that ends
    // after the player has already submitted the text by hand.
    if (previousQuery == query) return;
    ClearResults();
    ShowResults();
    // These two flags must be set after ShowResults, which takes the emptied lists for the outcome
    // of a search: it ends the searching state and may report that nobody was found.
    _noPlayersFound.Set(false);
    _searchStarted.Set(true);
    if (query.Empty()) {
        LoadDefaults();
    } else {
        Search(query);
    }
}

void UserSearch::Search(const Text& query) {
    // Both are reset, or the first new answer would be merged with the other request's old one.
    _foundPlayers = std::nullopt;
    _foundFriends = std::nullopt;
    _showMatchMeCard.Set(false);
    FriendsQuery friends(FriendSortOrder::FAVORITES, _searchFriendsMaxResult,
        AllFriends | FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY,
        FriendTraits::REMOVE_DUPLICATES, {});
    friends.Request->Search = query;
    Service<ISocialPlayerService>()->SearchFriendsWithNoCache(
        friends.Request, [self = Weak(this), query](const Friends& answer) {
            if (!self) return;
            auto players = PlayersOf(answer);
            // Contacts go in after the server's friends, so OnPlayersFound keeps the server's
            // entry for a player who is in both.
            self->AddContactListSearchByName(players, query);
            self->OnPlayersFound(query, self->_foundFriends, players);
        });
    Service<ILexaroPlayerService>()->SearchPlayers(
        query, _searchFriendsMaxResult, [self = Weak(this), query](Players players) {
            if (self) self->OnPlayersFound(query, self->_foundPlayers, std::move(players));
        });
}

// Adds contacts by their names in the player's address book, which the server doesn't know.
void UserSearch::AddContactListSearchByName(Players& friends, const Text& query) const {
    for (auto& contact : _addressBookFriends) {
        // The player may have blocked this contact since the popup was opened.
        if (Service<IChatRoomLexaroService>()->IsUserBlocked(contact->UserId)) continue;
        // Matches any part of the name and ignores case: "ann" finds "Joanna".
        if (ToLower(Service<IAddressBookService>()->ContactName(contact->UserId)).find(ToLower(query)) !=
            std::string::npos) {
            friends.push_back(contact);
        }
    }
}

void UserSearch::OnPlayersFound(const Text& query, std::optional<Players>& result, Players players) {
    // Drops late answers: one for "bo" is of no use once the key is "bob".
    if (query != _lastSearchKey) return;
    // `result` is _foundFriends or _foundPlayers, depending on the request. The first answer is
    // only stored, and the second one, whichever it is, builds the list.
    result = std::move(players);
    if (!_foundFriends || !_foundPlayers) return;
    ClearResults();
    std::set<int> listedIds;
    // Friends come first, so they win over duplicates: friends 7 and 9 with players 9 and 12 give
    // 7, 9, 12.
    for (auto* list : {&*_foundFriends, &*_foundPlayers}) {
        for (auto& player : *list) {
            if (player->IsSelf() || !listedIds.insert(player->UserId).second) continue;
            // The player's social state picks the list, not the request that found them.
            AddInvitation(
                IsFriend(*player) ? _friendPlayers : _nonFriendPlayers, player, StartContext::Username);
        }
    }
    ShowResults();
}

// ---- The results ----

GameMode UserSearch::OfferedGameMode() const {
    return _isClassic ? GameMode::CLASSIC : Service<ILexaroExpressService>()->DefaultGameMode();
}

void UserSearch::AddInvitation(
    Invitations& list, const Ref<LexaroPlayerModel>& player, StartContext context) const {
    auto offer = Make<SearchPlayerDataModel>(player);
    // In the classic popup this replaces the caller's context, whether friend, recommended or
    // found by name.
    offer->StartContext = _isClassic ? StartContext::FriendsPageModule : context;
    offer->GameMode = OfferedGameMode();
    list.Add(Make<HomeLobbyFriendInvitePvpGameCardModel>(offer, GAME_SOURCE_USER_SEARCH));
}

void UserSearch::ClearResults() {
    _friendPlayers.Clear();
    _nonFriendPlayers.Clear();
}

// Call this after the lists are filled, because the flags are computed once and don't follow later
// changes.
void UserSearch::ShowResults() {
    _searchStarted.Set(false);
    _isDefaultList.Set(_lastSearchKey.Empty());
    _showFriendsHeader.Set(_friendPlayers.Any());
    _showNonFriends.Set(_nonFriendPlayers.Any());
    // Uses the three flags set just above, so it has to stay last. An empty default list isn't
    // reported as a search without a result.
    _noPlayersFound.Set(!_isDefaultList && !_showFriendsHeader && !_showNonFriends);
}

}
