// Popups for games of three or four players.
#include "app/games/api/question_popups.h"
#include "app/games/register.h"
#include "app/games/start/match_start_popup.h"
#include "engine/parts.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/turn_service.h"
#include "metagame/api/player_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/game_queries.h"
#include "rules/play/api/records/game.h"
#include "social/api/social_player_service.h"

namespace Lexaro {
namespace {

// The fields for one player, used by both popups below. Show sets all three together, so a null
// player gives an empty name and a free seat.
struct Seat {
    Observable<Ref<LexaroPlayerModel>> Player;
    Observable<Text> Name;
    Observable<bool> IsTaken;

    // The names are passed in because the popups spell them differently: "_playerOpponent1Name" in
    // one, "_playerOpponent1_Name" in the other.
    void Fields(ObservableBinder& binder, const char* player, const char* name, const char* isTaken) {
        binder.Field(player, Player);
        binder.Field(name, Name);
        binder.Field(isTaken, IsTaken);
    }
    void Show(const Ref<LexaroPlayerModel>& player) {
        Player.Set(player);
        Name.Set(player ? player->DisplayName() : "");
        IsTaken.Set(player != nullptr);
    }
};

// Suggests up to three opponents for a new game.
class MultiplayerStartGamePopupContent final : public DynamicGamePopupContent {
public:
    void ProcessConfig() override {
        DynamicGamePopupContent::ProcessConfig();
        // Suggestions are requested again whenever the social player cache is cleared. The
        // connection is kept in a member so that the handler lasts beyond this method.
        _playerCacheCleared = DomainEvents::RegisterDomainEventHandler<SocialPlayerCacheClearedEvent>(
            [this](auto&) { PreselectOpponents(); });
        PreselectOpponents();
        MultiplayerAnalytics::TrackStartGamePopup();
    }
    void Accept() override {
        // Without opponents there is no match to start, and a second tap while the popup closes
        // must not open a second versus screen.
        if (_opponents.empty() || IsBeingClosed()) return;
        bool isSearching =
            std::ranges::any_of(_opponents, [](auto& player) { return player->IsSearchingPlayer(); });
        // The versus screen cancels on an empty ID, so "-1" is passed. It doesn't choose the
        // opponent here, since the list in Opponents takes precedence and the check above ensures
        // that it isn't empty.
        auto config = Make<LexaroMatchStartPopupContent::Config>("-1",
            StartMatchData{.MatchReason = MatchReason::ONLINE_NOW,
                .StartContext = isSearching ? StartContext::Random : StartContext::MainLobby,
                .GameMode = GameMode::MODERN,
                .GameCreationFunnel = "MultiplayerPopup_StartMatch"});
        config->Opponents = _opponents;
        // With this set, the versus screen doesn't work out the previous screen from the
        // navigation.
        config->PreviousScreenAndCategory = {"start_game_popup", "multiplayer"};
        MultiplayerAnalytics::TrackStartFromPopup(MultiplayerAnalytics::CurrentScreen());
        DynamicGamePopupContent::Accept();
        Service<IPopupsService>()->OpenPopup(config);
    }

private:
    static constexpr int MAX_PLAYERS_SUGGESTED = 3;

    void Fields(ObservableBinder& binder) override {
        _seats[0].Fields(binder, "_playerOpponent1", "_playerOpponent1Name", "_playerOpponent1IsTaken");
        _seats[1].Fields(binder, "_playerOpponent2", "_playerOpponent2Name", "_playerOpponent2IsTaken");
        _seats[2].Fields(binder, "_playerOpponent3", "_playerOpponent3Name", "_playerOpponent3IsTaken");
        SCREEN_FIELDS(binder, _loadingSuggestions, _editGame);
        DynamicGamePopupContent::Fields(binder);
    }
    // Until the answer arrives, _opponents keeps the earlier list, so Accept still works with it
    // during a reload.
    void PreselectOpponents() {
        _loadingSuggestions.Set(true);
        _multiplayer->PreselectPlayers(
            MAX_PLAYERS_SUGGESTED, [self = Weak(this)](IMultiplayerService::Players players) {
                if (!self) return;
                // Goes over the seats and not the players, so leftover seats are cleared: with two
                // suggestions, the third seat gets null.
                for (size_t i = 0; i < std::size(self->_seats); ++i) {
                    self->_seats[i].Show(i < players.size() ? players[i] : nullptr);
                }
                self->_opponents = std::move(players);
                self->_loadingSuggestions.Set(false);
            });
    }
    void OnEditClicked() {
        // Calls the base class's version, since this class's own Accept would open the versus
        // screen.
        DynamicGamePopupContent::Accept();
        _multiplayer->OpenMultiplayerLobbyPopup(MultiplayerAnalytics::CurrentScreen(), _opponents);
    }

    IMultiplayerService::Players _opponents;
    Seat _seats[MAX_PLAYERS_SUGGESTED];
    Observable<bool> _loadingSuggestions;
    Observable<Action<>> _editGame{{this, &MultiplayerStartGamePopupContent::OnEditClicked}};
    Service<IMultiplayerService> _multiplayer;
    Connection _playerCacheCleared;
};

// Asks before the player abandons the game on the board. It shows the other players and all scores.
class MultiplayerAbandonGamePopupContent final : public ConfirmationPopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        Service<ILexaroPlayerService> players;
        // Shown before the game is checked, so the player's own seat is filled even without a
        // game, while the others stay empty.
        _seats[0].Show(players->GetPlayer(OwnUserId()));
        auto game = Service<ILexaroTurnService>()->GameDetailDto();
        if (!game) return;
        _numPlayers.Set(int(game->Players.size()));
        for (size_t opponents = 0; auto& state : game->Players) {
            // The player takes seat 0 wherever they stand in the list, and the others follow in
            // order: with the player second of three, the seats are 1, 0, 2. A fifth seat would
            // make at() throw.
            const size_t seat = state->UserId == OwnUserId() ? 0 : ++opponents;
            _seats.at(seat).Show(players->GetPlayer(state->UserId));
            _scores.at(seat).Set(state->Score);
        }
    }

private:
    void Fields(ObservableBinder& binder) override {
        _seats[0].Fields(binder, "_playerSelf", "_playerSelf_Name", "_playerSelf_IsTaken");
        _seats[1].Fields(binder, "_playerOpponent1", "_playerOpponent1_Name", "_playerOpponent1_IsTaken");
        _seats[2].Fields(binder, "_playerOpponent2", "_playerOpponent2_Name", "_playerOpponent2_IsTaken");
        _seats[3].Fields(binder, "_playerOpponent3", "_playerOpponent3_Name", "_playerOpponent3_IsTaken");
        binder.Field("_playerSelf_Score", _scores[0]);
        binder.Field("_playerOpponent1_Score", _scores[1]);
        binder.Field("_playerOpponent2_Score", _scores[2]);
        binder.Field("_playerOpponent3_Score", _scores[3]);
        SCREEN_FIELDS(binder, _numPlayers);
        PopupContent::Fields(binder);
    }

    std::array<Seat, 4> _seats;
    std::array<Observable<int>, 4> _scores;
    Observable<int> _numPlayers;
};

}

// The classes are local to this source file, so other code depends on this registration to get at
// them.
void RegisterMultiplayerPopups() {
    REGISTER_PARTS(MultiplayerStartGamePopupContent, MultiplayerAbandonGamePopupContent);
}

}
