// The view models of game cards: what a card shows, and what a tap on it does.
#pragma once
#include "app/games/api/game_card.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/player_model.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

// From which level on the player can open a locked card, as a text. Empty if the card isn't locked.
Text UnlockText(const GameCardModelBase& card);
// Reports a tap to the analytics of the home lobby, with the section and position of the card.
void TrackHomeLobbyTap(const GameCardModelBase& card, HomeLobbyCards kind);

// The base of all view models of cards. Cards that have nothing more to show use it directly.
class BaseGameCardVM : public ViewModel<GameCardModelBase> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    virtual void Handle();
    virtual Text InteractionObject() const;  // the card's name for analytics

    Text _analyticsName;  // the name for analytics without "_card"; empty: the name of the card's kind

private:
    Observable<Action<>> _onClick{{this, &BaseGameCardVM::Handle}};
    Observable<int> _userID{-1};
    Observable<bool> _locked;
    Observable<Text> _unlockedText;
    Observable<GameCardTemplates> _template;
};

class MatchMeGameCardVM final : public BaseGameCardVM {
public:
    MatchMeGameCardVM() { _analyticsName = "match_me"; }

private:
    void Handle() override;
};

class StartNewGameCardVM final : public BaseGameCardVM {
public:
    StartNewGameCardVM() { _analyticsName = "start_new_game"; }

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<bool> _anyPvpActiveTurns;
};

// ---- Games ----

class RunningGameCardVM : public BaseGameCardVM {
protected:
    explicit RunningGameCardVM(float warnOfExpirySeconds) : _warnOfExpirySeconds(warnOfExpirySeconds) {}

    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override { Start(RefreshTimeRegularly()); }
    void OnModelUpdate() override;

private:
    void SendNudge();
    Routine RefreshTimeRegularly();
    void ShowTime();

    const float _warnOfExpirySeconds;  // used if Settings::GameCardAboutToExpire has no value
    Observable<GameCardState> _gameState;
    Observable<GameMode> _gameMode;
    Observable<GameLocale> _locale;
    Observable<bool> _hasChat, _hasNudge, _isShowingExpireClock;
    Observable<Text> _timeSince;  // how long ago the last turn was
    ObservableEvent _sendingNudge;
    Observable<Action<>> _onNudge{{this, &RunningGameCardVM::SendNudge}};
};

class PVPGameCardVM : public RunningGameCardVM {
public:
    enum class ScoreStates : int32_t { DRAW = 0, WIN = 1, LOSE = 2 };

    PVPGameCardVM() : RunningGameCardVM(0) {}

protected:
    void Fields(ObservableBinder& binder) override;
    void OnCreated() override;
    void OnModelUpdate() override;
    Text InteractionObject() const override;

private:
    Observable<Ref<LexaroPlayerModel>> _opponent;
    Observable<Text> _opponentName, _score;
    Observable<ScoreStates> _scoreState;
    Observable<bool> _showScore, _showFlag, _opponentIsFriend, _showAsLivePVP, _isGameRoom;
    Observable<Ref<GameRoomModel>> _gameRoom;
    Observable<GameLocale> _language;  // of the interface
    Connection _languageChanges;
};

class MultiplayerGameCardVM final : public RunningGameCardVM {
public:
    MultiplayerGameCardVM() : RunningGameCardVM(/*warnOfExpirySeconds=*/86400) {}

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    Text InteractionObject() const override;

    Observable<int> _myPosition, _numPlayers;
    Observable<Text> _names;
    Observable<bool> _showPlayerRank, _showFlag;
    Observable<Ref<LexaroPlayerModel>> _playerOpponents[3];
};

}
