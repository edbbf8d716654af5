// The cards in the lists of the lobby and of other screens: a game, or a way to start one.
#pragma once
#include "app/games/api/card_kinds.h"
#include "base/date_time.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/enums/game.h"

namespace Lexaro {

struct GameRoomModel;
struct HarbixRewardModel;
struct LexaroArenaModel;
struct LexaroPlayerModel;

struct GameCardModelBase : ModelBase {
    Text Id;                         // the game's id, or the name of the card's kind
    int SortIndex = 0;               // set by GameCardSortConfig; below 1, most kinds are hidden
    int64_t SecondarySortIndex = 0;  // set by the provider, for cards with the same SortIndex
    bool Locked = false;
    int UserID = 0;
    Text DifficultyKey;     // the strength that was chosen for a practice game
    int PositionIndex = 0;  // in the list that shows the card
    GameCardTemplates Template{};
    HomeLobbyCards HomeLobbyTemplate{};
    Text AnalyticsSectionName;
    Action<> Interaction;  // if set, a tap calls this instead of the handler for the card's kind

    virtual Text FlowName() const { return _flowName; }
    void SetFlowName(Text flowName) { _flowName = std::move(flowName); }

    bool Equals(const GameCardModelBase& other) const { return Id == other.Id; }
    size_t Hash() const { return std::hash<Text>()(Id); }
    int CompareTo(const GameCardModelBase& other) const;

private:
    Text _flowName = "home_lobby_interaction";
};

using GameCards = std::vector<Ref<GameCardModelBase>>;

// ---- Ways to start something ----

struct StaticGameCard : GameCardModelBase {};
struct MatchMeGameCard : GameCardModelBase {};
struct MatchMeLiveGameCard : GameCardModelBase {};
struct StartNewGameCard : GameCardModelBase {
    bool AnyPvpActiveTurns = false;
};

// ---- Games ----

// The base of the cards for games against one opponent and against several.
struct RunningGameCard : GameCardModelBase {
    using GameStates = GameCardState;

    GameLocale Locale = GameLocale::English_US;
    bool ShowLocale = false;  // the player plays in several languages
    ::Lexaro::GameMode GameMode{};
    DateTime UpdatedOn;
    std::optional<DateTime> ExpireTime;
    Text ChatRoomId;
    bool HasChat = false;   // there are unread messages
    bool HasNudge = false;  // the opponent has reminded the player to play
    DateTime NextNudge;     // when the player may send a reminder

    GameStates GameState() const { return _gameState; }
    void SetGameState(GameStates state);  // also sets the HomeLobbyTemplate for this state
    bool WaitsForPlayer() const {
        return _gameState == GameStates::PLAY || _gameState == GameStates::CHALLENGE;
    }
    bool IsUnderWay() const {
        return WaitsForPlayer() || _gameState == GameStates::WAITING || _gameState == GameStates::NUDGE;
    }

protected:
    // The first of the kinds for this sort of game. SetGameState counts from there.
    virtual HomeLobbyCards ResultsTemplate() const = 0;

private:
    GameStates _gameState{};
};

struct PvPGameCard : RunningGameCard {
    PvPGameCard() { Template = GameCardTemplates::PVP; }

    int SelfScore = 0, OpponentScore = 0;
    int OpponentId = 0;
    Ref<LexaroPlayerModel> Opponent;  // null until the opponent's profile is loaded
    Ref<GameRoomModel> GameRoom;      // null if the game belongs to no game room
    int Turns = 0;
    bool IsGameOver = false;
    bool IsLivePVP = false;  // the opponent has invited the player to go on live
    bool IsOnline = false;
    bool IsNewSocialInviteGame = false;

    Text FlowName() const override;

protected:
    HomeLobbyCards ResultsTemplate() const override { return HomeLobbyCards::PVP_RESULTS; }
};

struct MultiplayerGameCard : RunningGameCard {
    MultiplayerGameCard() {
        Template = GameCardTemplates::MULTIPLAYER;
        Id = "MULTIPLAYER";
    }

    int SelfPlayerRank = 0;  // from 1; 0 while nobody has scored
    Ref<LexaroPlayerModel> SelfPlayer;
    std::vector<Ref<LexaroPlayerModel>> OrganizedOpponents;  // in the order in which they play next

    int PlayersCount() const { return int(OrganizedOpponents.size()) + 1; }

protected:
    HomeLobbyCards ResultsTemplate() const override { return HomeLobbyCards::MULTIPLAYER_RESULTS; }
};

// ---- Arenas ----

struct ArenaGameCard : GameCardModelBase {
    ArenaGameCard() {
        Template = GameCardTemplates::ARENA;
        HomeLobbyTemplate = HomeLobbyCards::ARENA;
    }

    Ref<LexaroArenaModel> Room;
    ArenaGameStates GameState{};
    std::optional<DateTime> TimerExpire;  // when the room closes
};

// ---- The match of the day: a suggested opponent, and a prize for a good score ----

struct MOTDGameCard : GameCardModelBase {
    MOTDGameCard() {
        Template = GameCardTemplates::MOTD;
        HomeLobbyTemplate = HomeLobbyCards::MOTD;
        Id = "MOTD";
    }

    Ref<LexaroPlayerModel> Opponent;
    std::vector<Ref<HarbixRewardModel>> Rewards;
};

// ---- Events ----

// Raised when the cards of a list may have changed.
struct GameCardUpdateEvent : SingletonEvent<GameCardUpdateEvent> {
    GameCardContext Context{};
    GameCards Cards;
};

}
