// Choosing up to three opponents for one game.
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

    Players Selected() const;  // without gaps
    bool HasSelectedOpponent() const { return !Selected().empty(); }
    bool HasAvailableSlot() const { return Selected().size() < MAX_SELECTED_OPPONENTS; }
    bool CanAddPlayer(const LexaroPlayerModel& player) const;  // he has no slot yet
    bool PlayerHasMultiplayerVersion(const LexaroPlayerModel& player) const;
    SearchPlayerAvailability AvailabilityOf(const LexaroPlayerModel& player) const;

    // These tell nobody.
    void SetSelectedPlayers(const Players& players);
    void AddPlayerToSelected(const Player& player);  // in the first free slot
    void RemovePlayerSelected(const LexaroPlayerModel& player);

private:
    const ClientVersion _minimumClientVersion;
};

class MultiplayerCustomMatchController : public IController, public Tracked {
public:
    using Player = MultiplayerCustomMatchModel::Player;
    using Players = MultiplayerCustomMatchModel::Players;

    explicit MultiplayerCustomMatchController(ClientVersion minimumClientVersion);
    const Ref<MultiplayerCustomMatchModel> Model;
    Signal<CustomMatchError> OnCustomMatchError;

    // ---- A proposal; it is renewed with the lists of players, until the player chooses for himself or leaves ----
    void PreselectPlayers(int amountToPreselect, Answer<Players> proposed = nullptr);
    void EndPreselection();
    bool PreSelectedPlayersLoading = false;

    // ---- Whom there is to choose from ----
    void LoadPlayerSuggestions();
    void SearchPlayers(const Text& query, Answer<> found);  // an earlier search is dropped

    // ---- The choice ----
    void SetSelectedPlayers(const Players& players);
    void TrySelectPlayer(const Player& player);
    void TrySelectRandomPlayer();
    void RemoveSelectedPlayer(Player player);

    // ---- To the versus screen ----
    void TryStartMatch();
    void StartMatchMeGame();  // against three strangers

private:
    using Rows = MultiplayerCustomMatchModel::Rows;
    static constexpr int FRIENDS_PLAYERS_LIMIT = 20, OTHER_SUGGESTED_PLAYERS_LIMIT = 5;

    void LoadPreselectedPlayers(Answer<Players> proposed);
    bool Propose(const Players& candidates);  // whether that is enough
    Players SuggestedOnlinePlayers() const;
    void Load(const FriendsQuery& query, Rows MultiplayerCustomMatchModel::* list);
    void AddRow(Rows& list, const Player& player);

    size_t _opponentsToPreselect = 0;
    int _searches = 0;
    Connection _cacheCleared;
};

void OpenVersusStrangers(size_t count);  // for developers: the start of a game with them

}
