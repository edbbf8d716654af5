// A card in a list: a running game, or a way to start one.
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
    Text Id;                         // of the game, or the name of the kind
    int SortIndex = 0;               // given by the list's sort config; below 1 most kinds are hidden
    int64_t SecondarySortIndex = 0;  // given by the provider
    bool Locked = false;
    int UserID = 0;
    Text DifficultyKey;              // chosen for a game of practice
    int PositionIndex = 0;           // in the list that shows it
    GameCardTemplates Template{};
    HomeLobbyCards HomeLobbyTemplate{};
    Text AnalyticsSectionName;
    Action<> Interaction;            // instead of what a tap on its kind does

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

// What the cards of games with two and with more players have in common.
struct RunningGameCard : GameCardModelBase {
    using GameStates = GameCardState;

    GameLocale Locale = GameLocale::English_US;
    bool ShowLocale = false;  // he plays in several
    ::Lexaro::GameMode GameMode{};
    DateTime UpdatedOn;
    std::optional<DateTime> ExpireTime;
    Text ChatRoomId;
    bool HasChat = false;   // unread messages
    bool HasNudge = false;  // the player was reminded
    DateTime NextNudge;

    GameStates GameState() const { return _gameState; }
    void SetGameState(GameStates state);  // and the HomeLobbyTemplate that goes with it
    bool WaitsForPlayer() const {
        return _gameState == GameStates::PLAY || _gameState == GameStates::CHALLENGE;
    }
    bool IsUnderWay() const {
        return WaitsForPlayer() || _gameState == GameStates::WAITING || _gameState == GameStates::NUDGE;
    }

protected:
    virtual HomeLobbyCards ResultsTemplate() const = 0;  // the first of the kinds for its states

private:
    GameStates _gameState{};
};

struct PvPGameCard : RunningGameCard {
    PvPGameCard() { Template = GameCardTemplates::PVP; }

    int SelfScore = 0, OpponentScore = 0;
    int OpponentId = 0;
    Ref<LexaroPlayerModel> Opponent;  // null until it is known
    Ref<GameRoomModel> GameRoom;      // in which it is played, if any
    int Turns = 0;
    bool IsGameOver = false;
    bool IsLivePVP = false;           // the opponent asks to go on live
    bool IsOnline = false;
    bool IsNewSocialInviteGame = false;

    Text FlowName() const override;

protected:
    HomeLobbyCards ResultsTemplate() const override { return HomeLobbyCards::PVP_RESULTS; }
};

struct MultiplayerGameCard : RunningGameCard {
    MultiplayerGameCard() { Template = GameCardTemplates::MULTIPLAYER, Id = "MULTIPLAYER"; }

    int SelfPlayerRank = 0;
    Ref<LexaroPlayerModel> SelfPlayer;
    std::vector<Ref<LexaroPlayerModel>> OrganizedOpponents;  // in the order of their turns, from now on

    int PlayersCount() const { return int(OrganizedOpponents.size()) + 1; }

protected:
    HomeLobbyCards ResultsTemplate() const override { return HomeLobbyCards::MULTIPLAYER_RESULTS; }
};

// ---- Arenas ----

struct ArenaGameCard : GameCardModelBase {
    ArenaGameCard() { Template = GameCardTemplates::ARENA, HomeLobbyTemplate = HomeLobbyCards::ARENA; }

    Ref<LexaroArenaModel> Room;
    ArenaGameStates GameState{};
    std::optional<DateTime> TimerExpire;  // when its room ends
};

// ---- The match of the day: who plays it well gets a prize ----

struct MOTDGameCard : GameCardModelBase {
    MOTDGameCard() {
        Template = GameCardTemplates::MOTD, HomeLobbyTemplate = HomeLobbyCards::MOTD, Id = "MOTD";
    }

    Ref<LexaroPlayerModel> Opponent;
    std::vector<Ref<HarbixRewardModel>> Rewards;
};

// ---- Events ----

// A list was built anew.
struct GameCardUpdateEvent : SingletonEvent<GameCardUpdateEvent> {
    GameCardContext Context{};
    GameCards Cards;
};

}
