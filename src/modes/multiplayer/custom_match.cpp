/*
 * Fills up to three opponent slots and turns them into a request for the versus screen. The model
 * holds the slots and the lists of players; the controller changes them and raises the change that
 * tells the views to update. A proposal is taken from the suggested online players at hand or, if
 * they are too few, from a refreshed set with bots behind it. When the player changes the
 * selection, the proposal ends, so a late answer can't overwrite that choice. The services answer
 * through callbacks, which hold the controller weakly because it may be gone by then.
 */
#include "modes/multiplayer/custom_match.h"

#include "app/games/start/match_start_popup.h"
#include "framework/mvvm/parallel_action_task.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/player_service.h"
#include "modes/api/records/settings.h"
#include "rules/play/api/records/game.h"
#include "social/api/records/settings.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

namespace {

using Selection = MultiplayerCustomMatchModel;
using Controller = MultiplayerCustomMatchController;
using Friends = ISocialPlayerService::Friends;

// User ids that stand for opponents whom the server chooses.
constexpr int StrangerIds[Selection::MAX_SELECTED_OPPONENTS] = {-1, -5, -6};

// An opponent whom the server chooses. Each stranger in a game needs an id of its own.
Selection::Player MakeStranger(size_t previousStrangers) {
    // The argument is an index into StrangerIds, so it has to be below 3: 0 gives the id -1, 1
    // gives -5 and 2 gives -6.
    return Make<LexaroPlayerModel>(StrangerIds[previousStrangers], "");
}

Selection::Players PlayersOf(const std::vector<Ref<FriendsModuleUser>>& users) {
    Selection::Players players;
    // Every call makes new player models. Two results for the same person share the user id but
    // not the pointer, which is why players are compared by id throughout.
    for (auto& user : users) players.push_back(Make<LexaroPlayerModel>(*user->User));
    return players;
}

bool ContainsPlayer(const Selection::Rows& rows, const LexaroPlayerModel& player) {
    return std::ranges::any_of(rows, [&](auto& row) { return row->Player->UserId == player.UserId; });
}

// The opponents are passed by value, so the renumbering below changes this copy and leaves the
// slots of the model as they are.
void OpenVersusScreen(Selection::Players opponents, const Text& funnel) {
    size_t strangers = 0;
    for (auto& opponent : opponents) {
        if (opponent->IsRealPlayer()) continue;
        // Strangers are numbered afresh in list order, whatever ids they had before. The list -5,
        // a friend, -1 becomes -1, the friend, -5.
        opponent = MakeStranger(strangers);
        ++strangers;
    }
    auto config = Make<LexaroMatchStartPopupContent::Config>("-1",
        StartMatchData{.MatchReason = MatchReason::ONLINE_NOW,
            .StartContext = strangers ? StartContext::Random : StartContext::MainLobby,
            .GameMode = GameMode::MODERN,
            .GameCreationFunnel = funnel});
    config->Opponents = std::move(opponents);
    config->PreviousScreenAndCategory = {"lobby_multiplayer", "multiplayer"};
    Service<IPopupsService>()->OpenPopup(config);
}

}

void OpenVersusStrangers(size_t count) {
    // The vector repeats one stranger, and OpenVersusScreen then gives each entry its own id. The
    // count may be 3 at most, since there are no more ids.
    OpenVersusScreen(Selection::Players(count, MakeStranger(0)), nullptr);
}

// ---- The slots ----

Selection::Players Selection::SelectedPlayers() const {
    Players players(SelectedOpponents.begin(), SelectedOpponents.end());
    // Gaps are closed, so a position in the result isn't a slot number: the slots A, null, C give
    // A, C.
    std::erase(players, nullptr);
    return players;
}

bool Selection::CanAddPlayer(const LexaroPlayerModel& player) const {
    return std::ranges::none_of(
        SelectedPlayers(), [&](auto& selected) { return selected->UserId == player.UserId; });
}

bool Selection::PlayerHasMultiplayerVersion(const LexaroPlayerModel& player) const {
    // This value passes without being parsed. Any other text has to parse as a version, and if it
    // doesn't, the player counts as having an old one.
    if (player.HighestClientVersion == "last") return true;
    auto version = ClientVersion::TryCreate(player.HighestClientVersion.View());
    return version && *version >= _minimumClientVersion;
}

SearchPlayerAvailability Selection::AvailabilityOf(const LexaroPlayerModel& player) const {
    using enum SearchPlayerAvailability;
    // The game mode is checked before the version, so a player with both a classic mode and an old
    // client is reported as CLASSIC_MODE.
    if (GameModeExtensions::IsStreamline(player.DefaultGameMode)) return CLASSIC_MODE;
    return PlayerHasMultiplayerVersion(player) ? AVAILABLE : OLD_VERSION;
}

void Selection::SetSelectedPlayers(const Players& players) {
    for (size_t i = 0; i < MAX_SELECTED_OPPONENTS; ++i) {
        // Every slot is written. A shorter list empties the remaining slots, and players after the
        // third are dropped.
        SelectedOpponents[i] = i < players.size() ? players[i] : nullptr;
    }
}

// Does nothing when all slots are taken, and doesn't look for duplicates. Callers check
// CanAddPlayer first.
void Selection::AddPlayerToSelected(const Player& player) {
    if (auto freeSlot = std::ranges::find_if(SelectedOpponents, [](auto& slot) { return !slot; });
        freeSlot != SelectedOpponents.end()) {
        *freeSlot = player;
    }
}

void Selection::RemovePlayerSelected(const LexaroPlayerModel& player) {
    for (auto& slot : SelectedOpponents) {
        // The other players keep their slots. Removing B from A, B, C leaves A, null, C, and the
        // next player added goes into the middle.
        if (slot && slot->UserId == player.UserId) slot = nullptr;
    }
}

// ---- The proposal ----

Controller::MultiplayerCustomMatchController(ClientVersion minimumClientVersion)
    : Model(Make<Selection>(std::move(minimumClientVersion))) {}

void Controller::PreselectPlayers(int amountToPreselect, Answer<Players> onProposed) {
    // The amount is capped at the number of slots. With more than three wanted, ProposeFrom could
    // never report that it has enough.
    _opponentsToPreselect = std::min(size_t(amountToPreselect), Selection::MAX_SELECTED_OPPONENTS);
    // Callers that wait for an answer renew the proposal themselves.
    if (!onProposed) {
        _cacheClearedConnection = DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>(
            [this](auto&) { LoadPreselectedPlayers({}); });
    }
    // If the suggestions at hand are enough, the answer is given at once. Otherwise it is handed
    // on and given after the refresh.
    if (!ProposeFrom(SuggestedOnlinePlayers())) return LoadPreselectedPlayers(std::move(onProposed));
    PreSelectedPlayersLoading = false;
    Model->RaiseChange();
    onProposed(Model->SelectedPlayers());
}

void Controller::EndPreselection() {
    // Dropping the connection stops later renewals, and clearing the flag makes a refresh that is
    // still running propose nobody.
    _cacheClearedConnection = {};
    PreSelectedPlayersLoading = false;
}

void Controller::LoadPreselectedPlayers(Answer<Players> onProposed) {
    PreSelectedPlayersLoading = true;
    Service<ISocialPlayerService>()->UpdateSuggestedOnlinePlayers(
        [self = Weak(this), onProposed = std::move(onProposed)]() mutable {
            // Reading and clearing the flag in one step tells whether EndPreselection was called
            // during the wait. The answer is given in both cases, with whatever is selected by
            // then.
            if (!self) return;
            // If the player has changed the selection or left meanwhile, nobody is proposed.
            const bool isStillWanted = std::exchange(self->PreSelectedPlayersLoading, false);
            if (isStillWanted) self->ProposePlayersAndBots();
            onProposed(self->Model->SelectedPlayers());
        });
}

// Computer players take the slots for which there are too few people.
void Controller::ProposePlayersAndBots() {
    auto candidates = SuggestedOnlinePlayers();
    if (!ProposeFrom(candidates)) {
        const auto bots = Settings::MultiplayerPreselectionBotsIds();
        // Bots go behind the people, and ProposeFrom starts again from empty slots. With three
        // wanted and one person available, that person stays first and two bots follow. Bots are
        // added after the availability filter, so it doesn't apply to them.
        for (int userId : bots) candidates.push_back(Service<ILexaroPlayerService>()->GetPlayer(userId));
        ProposeFrom(candidates);
    }
    Model->RaiseChange();
}

Controller::Players Controller::SuggestedOnlinePlayers() const {
    auto players = PlayersOf(Service<ISocialPlayerService>()->GetSuggestedOnlinePlayers());
    std::erase_if(players, [this](auto& player) {
        return Model->AvailabilityOf(*player) != SearchPlayerAvailability::AVAILABLE;
    });
    return players;
}

bool Controller::ProposeFrom(const Players& candidates) {
    auto hasEnough = [this] { return Model->SelectedPlayers().size() >= _opponentsToPreselect; };
    // The old selection is cleared first, so a proposal replaces it rather than adding to it. If
    // there are too few candidates, those found stay selected although the result is false.
    Model->SetSelectedPlayers({});
    for (auto& player : candidates) {
        if (!hasEnough() && Model->CanAddPlayer(*player)) Model->AddPlayerToSelected(player);
    }
    return hasEnough();
}

// ---- The lists ----

void Controller::AddRow(Rows& list, const Player& player) {
    // Leaves out the player, visible bots and anybody already in this list. Callers can therefore
    // pass the same person twice.
    if (player->IsSelf() || player->IsVisibleBot || ContainsPlayer(list, *player)) return;
    auto& row = list.emplace_back(Make<SearchPlayerDataModel>(player, [self = Weak(this), player] {
        if (self) self->TrySelectPlayer(player);
    }));
    row->PlayerAvailability = Model->AvailabilityOf(*player);
}

void Controller::LoadPlayerSuggestions() {
    using enum FriendTraits;
    constexpr auto expiration = ExpirationCacheType::SHORT_EXPIRATION;
    // The two lists load independently and may arrive in either order. LoadList copes with that.
    LoadList({FriendSortOrder::ALPHABETICALLY, FRIENDS_PLAYERS_LIMIT, AllFriends,
                 ACTIVE_ONLY | REMOVE_DUPLICATES, expiration},
        &Selection::FriendsAndFavourites);
    LoadList({FriendSortOrder::ACTIVE_FIRST, OTHER_SUGGESTED_PLAYERS_LIMIT, FriendFilters::RECOMMENDED,
                 ONLINE | REMOVE_DUPLICATES, expiration},
        &Selection::OtherSuggestedPlayers);
}

void Controller::LoadList(const FriendsQuery& query, Rows Selection::* list) {
    Service<ISocialPlayerService>()->Get(query, [self = Weak(this), query, list](const Friends& answer) {
        if (!self) return;
        // A cancelled request says nothing about the players, so the same query is sent again and
        // the old rows stay until a real answer comes.
        if (WasCancelled(answer)) return self->LoadList(query, list);
        auto& model = *self->Model;
        (model.*list).clear();
        for (auto& player : PlayersOf(answer.Data.Items)) self->AddRow(model.*list, player);
        // Friends take precedence over other suggestions. This runs after either list has loaded,
        // so the result is the same whichever answer comes first.
        std::erase_if(model.OtherSuggestedPlayers,
            [&](auto& row) { return ContainsPlayer(model.FriendsAndFavourites, *row->Player); });
        model.RaiseChange();
    });
}

void Controller::SearchPlayers(const Text& query, Answer<> onFound) {
    const int maxResults = Settings::SearchPlayersResultsTake();
    FriendsQuery friendsQuery(FriendSortOrder::FAVORITES, maxResults,
        AllFriends | FriendFilters::RECOMMENDED | FriendFilters::MATCH_OF_THEDAY,
        FriendTraits::REMOVE_DUPLICATES, {});
    friendsQuery.Request->Search = query;

    // Both searches write into shared lists, which live until the last callback is done with them.
    auto friends = std::make_shared<Players>();
    auto others = std::make_shared<Players>();
    ParallelActionTask searches;
    Service<ISocialPlayerService>()->SearchFriendsWithNoCache(
        friendsQuery.Request, [friends, done = searches.Add()](const Friends& answer) {
            *friends = PlayersOf(answer.Data.Items);
            done();
        });
    Service<ILexaroPlayerService>()->SearchPlayers(
        query, maxResults, [others, done = searches.Add()](Players players) {
            *others = std::move(players);
            done();
        });
    // Each search remembers its own number. If search 2 starts while search 1 is running, the
    // counter is 2 when search 1 completes, and its results are dropped.
    ++_searchCount;
    searches.Then(
        [self = Weak(this), search = _searchCount, friends, others, found = std::move(onFound)]() mutable {
        // The player has already started another search.
            if (!self || search != self->_searchCount) return found.Forget();
            auto& model = *self->Model;
            model.SearchFriendsPlayers = model.SearchNoneFriendsPlayers = {};
            for (auto& player : *friends) self->AddRow(model.SearchFriendsPlayers, player);
            for (auto& player : *others) {
                // Both searches can find the same person, who is then listed among the friends
                // only.
                if (!ContainsPlayer(model.SearchFriendsPlayers, *player)) {
                    self->AddRow(model.SearchNoneFriendsPlayers, player);
                }
            }
            // The caller is told before the change is raised, so that its view no longer counts
            // the search as running when it updates from the new lists.
            found();
            model.RaiseChange();
        });
}

// ---- The selection ----

void Controller::SetSelectedPlayers(const Players& players) {
    // This comes first so that neither a pending refresh nor a cleared cache replaces the players
    // set here. No change is raised.
    EndPreselection();
    Model->SetSelectedPlayers(players);
}

void Controller::TrySelectPlayer(const Player& player) {
    // Both checks come before EndPreselection, so a refused choice leaves the proposal active.
    // With full slots, the error is SELECTION_FULL even for a player who is already selected.
    if (!Model->HasAvailableSlot()) return OnCustomMatchError.Raise(CustomMatchError::SELECTION_FULL);
    if (!Model->CanAddPlayer(*player)) return OnCustomMatchError.Raise(CustomMatchError::ALREADY_SELECTED);
    EndPreselection();
    Model->AddPlayerToSelected(player);
    Model->RaiseChange();
}

void Controller::TrySelectRandomPlayer() {
    for (size_t i = 0; i < std::size(StrangerIds); ++i) {
        // Takes the first stranger id that isn't in a slot. If -1 is selected, the next stranger
        // is -5.
        if (auto stranger = MakeStranger(i); Model->CanAddPlayer(*stranger)) return TrySelectPlayer(stranger);
    }
}

// The player is passed by value because the slot is set to null on the way. A reference to that
// slot would be null when the player's traits are read below.
void Controller::RemoveSelectedPlayer(Player player) {
    EndPreselection();
    Model->RemovePlayerSelected(*player);
    const bool isFriend = player->IsFBFriend() || player->IsFavorite();
    // A real player goes back to a suggestion list and can be chosen again, even if found by a
    // search. AddRow skips those who are still listed.
    if (player->IsRealPlayer()) {
        AddRow(isFriend ? Model->FriendsAndFavourites : Model->OtherSuggestedPlayers, player);
    }
    Model->RaiseChange();
}

// ---- The start ----

void Controller::TryStartMatch() {
    if (!Model->HasSelectedOpponent()) return OnCustomMatchError.Raise(CustomMatchError::EMPTY_SELECTION);
    OpenVersusScreen(Model->SelectedPlayers(), "MultiplayerLobby_StartMatch");
}

void Controller::StartMatchMeGame() {
    // The player's own selection is neither used nor changed here.
    OpenVersusScreen({MakeStranger(0), MakeStranger(1), MakeStranger(2)}, "MultiplayerLobby_MatchMe");
}

}
