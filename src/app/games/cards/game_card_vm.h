// What a card shows, and its tap.
#pragma once
#include "app/games/api/game_card.h"
#include "framework/mvvm/view_model.h"
#include "metagame/api/player_model.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

// Tells the home lobby's analytics where the card stood.
Text WhenUnlocked(const GameCardModelBase& card);  // from which level on; empty when it is open
void TrackHomeLobbyTap(const GameCardModelBase& card, HomeLobbyCards kind);

// As it is, for the cards that have nothing of their own to show.
class BaseGameCardVM : public ViewModel<GameCardModelBase> {
public:
    static void Describe(PartFields& f);

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    virtual void Handle();
    virtual Text InteractionObject() const;  // its name for the analytics

    Text _name;  // before "_card"; none: that of its kind

private:
    Observable<Action<>> _onClick{{this, &BaseGameCardVM::Handle}};
    Observable<int> _userID{-1};
    Observable<bool> _locked;
    Observable<Text> _unlockedText;
    Observable<GameCardTemplates> _template;
};

class MatchMeGameCardVM final : public BaseGameCardVM {
public:
    MatchMeGameCardVM() { _name = "match_me"; }

private:
    void Handle() override;
};

class StartNewGameCardVM final : public BaseGameCardVM {
public:
    StartNewGameCardVM() { _name = "start_new_game"; }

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
    void OnEnabled() override { Start(FollowTime()); }
    void OnModelUpdate() override;

private:
    void Nudge();
    Routine FollowTime();
    void ShowTime();

    const float _warnOfExpirySeconds;  // unless the settings say
    Observable<GameCardState> _gameState;
    Observable<GameMode> _gameMode;
    Observable<GameLocale> _locale;
    Observable<bool> _hasChat, _hasNudge, _isShowingExpireClock;
    Observable<Text> _timeSince;  // the last turn
    ObservableEvent _sendingNudge;
    Observable<Action<>> _onNudge{{this, &RunningGameCardVM::Nudge}};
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
    MultiplayerGameCardVM() : RunningGameCardVM(86400) {}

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
