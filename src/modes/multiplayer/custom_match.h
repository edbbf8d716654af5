// Lets the player choose up to three opponents for a group game.
#pragma once
#include "framework/mvvm/model_controller_pair.h"
#include "modes/api/multiplayer_service.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "social/api/search_player_model.h"

namespace Lexaro {

struct FriendsQuery;

enum class CustomMatchError : int32_t {
    NONE = 0,
    SELECTION_FULL = 1,
    EMPTY_SELECTION = 2,
    ALREADY_SELECTED = 3
};
ENUM_NAMES(CustomMatchError, NONE, SELECTION_FULL, EMPTY_SELECTION, ALREADY_SELECTED)

// The selected opponents, and the lists of players from which they are chosen.
class MultiplayerCustomMatchModel : public ModelBase {
public:
    static constexpr size_t MAX_SELECTED_OPPONENTS = 3;
    using Player = Ref<LexaroPlayerModel>;
    using Players = std::vector<Player>;
    using Rows = std::vector<Ref<SearchPlayerDataModel>>;

    explicit MultiplayerCustomMatchModel(ClientVersion minimumClientVersion)
        : _minimumClientVersion(std::move(minimumClientVersion)) {}

    std::array<Player, MAX_SELECTED_OPPONENTS> SelectedOpponents;  // a free slot is null
    Rows FriendsAndFavourites, OtherSuggestedPlayers;
    Rows SearchFriendsPlayers, SearchNoneFriendsPlayers;

    Players SelectedPlayers() const;  // without free slots
    bool HasSelectedOpponent() const { return !SelectedPlayers().empty(); }
    bool HasAvailableSlot() const { return SelectedPlayers().size() < MAX_SELECTED_OPPONENTS; }
    bool CanAddPlayer(const LexaroPlayerModel& player) const;  // false if the player is already selected
    bool PlayerHasMultiplayerVersion(const LexaroPlayerModel& player) const;
    SearchPlayerAvailability AvailabilityOf(const LexaroPlayerModel& player) const;

    // These don't raise a change, so the caller has to.
    void SetSelectedPlayers(const Players& players);
    void AddPlayerToSelected(const Player& player);  // takes the first free slot
    void RemovePlayerSelected(const LexaroPlayerModel& player);

private:
    const ClientVersion _minimumClientVersion;
};

// Proposes opponents, loads the lists of players, and starts the game.
class MultiplayerCustomMatchController : public IController, public Tracked {
public:
    using Player = MultiplayerCustomMatchModel::Player;
    using Players = MultiplayerCustomMatchModel::Players;

    explicit MultiplayerCustomMatchController(ClientVersion minimumClientVersion);
    const Ref<MultiplayerCustomMatchModel> Model;
    Signal<CustomMatchError> OnCustomMatchError;  // why the player can't select somebody or start

    // ---- The proposal ----
    // Selects opponents for the player. Without `onProposed`, the proposal is renewed whenever the lists
    // of players are out of date, until the player changes the selection or leaves.
    void PreselectPlayers(int amountToPreselect, Answer<Players> onProposed = nullptr);
    void EndPreselection();
    bool PreSelectedPlayersLoading = false;

    // ---- The lists of players ----
    void LoadPlayerSuggestions();
    void SearchPlayers(const Text& query, Answer<> onFound);  // an earlier search is no longer answered

    // ---- The selection ----
    void SetSelectedPlayers(const Players& players);
    void TrySelectPlayer(const Player& player);
    void TrySelectRandomPlayer();
    void RemoveSelectedPlayer(Player player);

    // ---- The start ----
    // These open the versus screen, which creates the game.
    void TryStartMatch();
    void StartMatchMeGame();  // against three strangers

private:
    using Rows = MultiplayerCustomMatchModel::Rows;
    static constexpr int FRIENDS_PLAYERS_LIMIT = 20, OTHER_SUGGESTED_PLAYERS_LIMIT = 5;

    void LoadPreselectedPlayers(Answer<Players> onProposed);
    bool ProposeFrom(const Players& candidates);  // returns false if there are too few
    void ProposePlayersAndBots();
    Players SuggestedOnlinePlayers() const;
    void LoadList(const FriendsQuery& query, Rows MultiplayerCustomMatchModel::* list);
    void AddRow(Rows& list, const Player& player);

    size_t _opponentsToPreselect = 0;
    int _searchCount = 0;         // counts the searches, so that late results can be ignored
    Connection _cacheClearedConnection;  // renews the proposal
};

// Opens the versus screen for a game against so many strangers. Only the developers' console uses this.
void OpenVersusStrangers(size_t count);

}
