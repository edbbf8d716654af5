// The versus screen, which opens between the choice of an opponent and the board. It creates a new game or
// enters an existing one, and the player can decline an invitation.
#pragma once
#include "app/games/api/start_match.h"
#include "app/games/start/match_start_seat.h"
#include "framework/shell/api/popup_content.h"
#include "metagame/api/commodity_model.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/tournament_service.h"
#include "platform/foundation/clock.h"
#include "social/api/game_rooms_service.h"

namespace Lexaro {

class MatchStartPopupAnimator;
struct FriendsModuleUser;
struct FriendsQuery;
struct GameDetailDto;
struct LexaroGameCreateRequest;

class LexaroMatchStartPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Text ID;  // a game's id or, for a new match, the opponent's user id; "-1" for any opponent
        ::Lexaro::StartMatchData StartMatchData;
        Answer<bool> OnCloseCallback;
        std::vector<Ref<LexaroPlayerModel>> Opponents;  // one to three, instead of the opponent in ID
        bool AutoStartAfterIntroAnimation = false;      // an existing game is entered without a tap
        // A link from outside the program has opened this screen. Anybody may have written that link, so a
        // new match waits for a tap.
        bool IsFromOutside = false;
        std::optional<ScreenNameAndCategory> PreviousScreenAndCategory;

        Config(Text id, ::Lexaro::StartMatchData data, Answer<bool> onClose = nullptr);
    };

    enum class TransitionState : int32_t { LOADING = 0, INTRO = 1, OUTRO = 2 };
    enum class MatchType : int32_t { REGULAR = 0, GAME_ROOM = 1, TOURNAMENT = 2 };
    enum class FooterButton : int32_t { None = 0, Accept_Decline = 1, Continue = 2, Cancel = 3 };

    static constexpr int MaxOpponents = 3;

    static void Describe(PartFields& f);

    void ProcessConfig() override;
    void Accept() override;
    void Cancel() override;
    void OnClose() override;

private:
    static constexpr float DELAY_TIMEOUT = 5;  // seconds for each step on the way to the board
    static constexpr float READING = 2.5f;  // seconds for which the opponents are shown at least

    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnDestroyed() override;

    // ---- The players and the kind of game: match_start_popup.cpp ----
    bool ShowNewMatch();  // false if the config names no valid opponent
    void ShowGame();
    void ShowOpponents(const std::vector<int>& userIds);
    void ShowGameRoom(Ref<GameRoomModel> room, bool isMotd);
    void ShowDifficulty();
    void RequestSocialMotdStatus();
    void ShowMatchOfTheDay(const FriendsModuleUser& suggestion);
    bool IsMotdStillOn() const;
    void SetGameMode(GameMode mode);
    void SetBusy(bool busy);
    void OnIntroPlayed();
    bool IsLivePVPMatchMe() const;
    bool IsMultiplayer() const { return _numOfPlayers > 2; }
    MatchStartSeat& Opponent() { return _seats[1]; }

    const ScreenNameAndCategory& PreviousScreen();
    Text ScreenName() const { return _canDecline ? "matchup_game_invitation" : "matchup_game_create"; }
    void CleanUp();

    // ---- Starting and leaving: match_start_accept.cpp ----
    void AcceptWhenReady();
    void AcceptNewMatch();
    void CreateMatch();
    Ref<LexaroGameCreateRequest> MultiplayerRequest() const;
    void OnGameCreate(Ref<GameDetailDto> game);
    void OnLiveSearchEnded();
    void ShowFoundPlayers(const GameDetailDto& game);
    void AcceptGame();
    void CallAfterReading(Action<> then);
    void FinishReading();
    void EnterGame();
    Routine GoToBoard();
    void FinishClosePopup();
    void CancelWithConnectionError();
    void OnDecline();

    Weak<MatchStartPopupAnimator> _animatorController;
    float _introSeconds = 1.2f;

    StartMatchData _matchSettings;
    Ref<GameDetailDto> _game;  // null until a new match has been created
    Text _expressKey;
    Ref<FriendsQuery> _motdFriendsQuery;
    std::optional<DateTime> _motdEnd;
    bool _startsWithoutTap = false, _introPlayed = false;
    bool _holdsScreen = false;  // the header lies below this screen
    Connection _toastHold;
    bool _isSearchingLive = false;  // a search for a live opponent is running, which ends with this screen
    const char* _interaction = "close";  // how the player leaves this screen, for analytics
    TickerTimeout _timeout, _introTimeout;
    double _opponentsShownUntil = 0;  // until this time (Time::Now) the opponents stay in sight
    Action<> _afterReading;
    Routines _wayToBoard;
    Connections _connections;

    MatchStartSeat _seats[1 + MaxOpponents];  // the player's own comes first
    Observable<int> _numOfPlayers{2};
    Observable<PlayerSocialState> _socialState{PlayerSocialState::OTHER_PLAYER};
    Observable<bool> _disableOpponentNavigation;

    Observable<GameMode> _gameMode;
    Observable<GameLocale> _locale, _menuLanguage;
    Observable<bool> _showFlag, _isLanguageButtonEnabled;
    Observable<std::vector<Text>> _titleParamsTurns;  // the number of turns, if it is limited
    Observable<bool> _isQuickTap, _isSoloGame, _isLivePVPGame;
    Observable<Text> _difficultyAI;

    Observable<MatchType> _matchType;
    Observable<Ref<GameRoomModel>> _gameRoom;
    Observable<Ref<TournamentModel>> _tournament;
    Observable<bool> _isMotd, _hasRewards;
    Observable<Ref<HarbixRewardModel>> _reward;
    Observable<int> _motdScoreMilestone;

    Observable<TransitionState> _state;
    Observable<AssetLoadingState> _loadingStatus{AssetLoadingState::LOADED};
    Observable<bool> _busy, _inFtue, _ftueOrBusy;
    Observable<bool> _showButtons{true}, _shouldShowCloseButton, _canDecline, _autoStartAfterIntroAnimation;
    Observable<FooterButton> _footerButton;
    Observable<Action<>> _onDecline{{this, &LexaroMatchStartPopupContent::OnDecline}};
    Observable<Action<>> _onReadOn{{this, &LexaroMatchStartPopupContent::FinishReading}};
};

}
