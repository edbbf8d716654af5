// "ANAGRAM" is the daily puzzle's type of game.
// A wheel of letters that changes every day. The day is a game whose rules run here and on the server alike; words earn
// pieces, and the pieces of a month the rewards of its calendar.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "base/routine.h"
#include "framework/mvvm/of_player.h"
#include "modes/api/lobby_event.h"
#include "modes/daily_puzzle/data_provider.h"
#include "modes/daily_puzzle/models.h"
#include "platform/foundation/clock.h"
#include "rules/modes/daily_puzzle.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

enum class GenericPopupType : int32_t;

struct PuzzleOfPlayer {
    bool IsNewPuzzle = false;  // the player has not seen it yet
    Ref<DailyPuzzleCalendarModel> CalendarData = Make<DailyPuzzleCalendarModel>();
    std::unique_ptr<HxGameProgressManager> _gameProgress;
    Ref<DailyPuzzleDataParcel> _dayData;
    std::vector<Ref<DailyPuzzleTileModel>> Tiles;
    Ref<VariablePrice> HintPrice;  // by what is in the purse
    GameLocale _defaultLanguage = GameLocale::Unknown;
    bool _isReady = false;  // there is a calendar
    bool _isUpToDate = false;  // and it has come from the server since the start
    bool _isPriceOverridden = false;  // an advert stands in for what he cannot pay
    bool _remindsOfNewDay = false;
    bool _hadPendingActions = false;  // the server had yet to count hints or pieces when the day was loaded
    int _initialPieces = 0;  // of the month, when the visit began
    TickerTimeout _entering, _timeout;
    Routines _routines;
    Connections _connections, _commands;
};

class DailyPuzzleService final : public BaseService,
                                 OfPlayer<PuzzleOfPlayer>,
                                 public IDailyPuzzleService,
                                 public IHomeLobbyPipCounter,
                                 ILobbyEvent,
                                 public Tracked {
public:
    using PuzzleOfPlayer::CalendarData, PuzzleOfPlayer::IsNewPuzzle, PuzzleOfPlayer::Tiles,
        PuzzleOfPlayer::HintPrice;
    static constexpr int MAX_DAILY_PIECES = 4;

    bool IsReadyAndEnabled() const override { return _isReady && !IsFeatureLocked(); }
    void GoToGame(DailyPuzzleCreationFunnel funnel) override;
    int GetLobbyPipCount() const override;

    // ---- The day ----
    Ref<DailyPuzzleDataParcel> DayData() const { return _dayData; }  // null while none is loaded
    const DailyPuzzleProgress& Progress() const { return *_dayData->Progress; }
    GameLocale CurrentLanguage = GameLocale::Unknown;

    bool IsDayCompleted() const override { return _dayData && Progress().IsDayCompleted(); }
    bool IsLastPuzzleInCalendar() const { return !_dayData || Expires() == CalendarData->EndDate; }
    DateTime Expires() const;  // without a day: when the next one begins, as far as the calendar tells
    int GetDailyPieces() const;

    WordResult CheckWord(const std::vector<int>& selectedIndices, const Text& word);  // changes nothing
    WordResult PlayWord(const std::vector<int>& selectedIndices, const Text& word);

    // ---- The language that the player keeps for it; Unknown for none ----
    GameLocale DefaultLanguage() const { return _defaultLanguage; }
    void SetDefaultLanguage(GameLocale language);
    static bool IsHidden(GameLocale language);

    // ---- Hints ----
    bool IsHintFree() const { return _dayData && Progress().Hints.IsHintFree(); }
    bool CanAffordHint() const;
    int GetGemsUpsellAmount() const;
    void UseHint(Action<DailyPuzzleHintResult> callback);

    // ---- The calendar ----
    int GetCalendarRewardsPendingToClaim() const override;
    bool IsLocalNotificationSet() const override { return _remindsOfNewDay; }
    DailyPuzzleState State() const override;
    std::optional<DateTime> TimeToTell() const override;
    int ExtraDPCIndex() const override;
    bool IsDPCAvailable() const override;
    void OpenCalendarRewardsPopup(Action<> onClose = nullptr);
    void ClaimCalendarReward(Ref<DailyPuzzleCalendarRewardModel> reward);

    // ---- The end of a visit ----
    void ShowDayCompleted();
    void PopupDismissed();
    void Leave();
    void ShowMascot(GenericPopupType type, Action<> onClose = nullptr, int chestIndex = -1);
    void RaiseUnknownErrorPopup();

private:
    using GameResponse = Ref<ResponseOf<GameDetailDto>>;

    // Its tile in the events lobby.
    EventFeatureModel GetEventFeatureModel() const override {
        return {LobbyEventId::DailyPuzzle, "DailyPuzzle", true, true};
    }
    FeatureLocks FeatureLock() const override { return FeatureLocks::DAILY_PUZZLE; }
    bool IsConfigEnabled() const override { return _isReady; }
    bool IsLocked() const override { return IsFeatureLocked(); }
    bool ExistsModel() const override { return CalendarData->IsReady() && !CalendarData->IsExpired(); }
    Ref<EventConfigModel> GetEventConfigModel() override;
    Text GetDescriptionText() const override;
    bool GetIsNew() const override { return IsNewPuzzle; }
    int NumberOfPendingRewards() const override { return GetCalendarRewardsPendingToClaim(); }
    void OnActiveClicked(EventsLobbyContainerId) override {
        GoToGame(DailyPuzzleCreationFunnel::EventsLobby);
    }

    void Init() override;
    void Begin();
    void AddConsoleCommands();
    bool IsFeatureLocked() const;
    bool IsRefused(std::string_view what);  // because it is locked; the player is told

    void RequestPuzzleData();
    DailyPuzzleCalendarProvider::Callback OnGetCalendarResponse();
    // shows the day, if the player still waits for it
    IGameDataService::GameAnswer OnGameResponse(bool opens);
    bool IsAwaited(bool opens) const;
    bool IsDue(bool opens) const;
    bool EndWait(bool opens);  // whether there was one
    void TakeGame(const ResponseOf<GameDetailDto>& answer, bool opens);
    void Enter(DailyPuzzleCreationFunnel funnel);
    void AskForLanguage(DailyPuzzleCreationFunnel funnel);
    void SetGameData(Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary);
    void OpenDay();
    void DropDay();
    void OnGamesUpdated(const std::vector<Text>& gameIds);

    void AwaitExpiry(DateTime end);
    void OnDailyPuzzleExpired();
    bool IsOver();  // the day, as of just now
    void SetLocalNotification();
    void RefreshLobby();

    Ref<ActionBase> Own(Ref<ActionBase> action) const;
    void Send(const Ref<ActionBase>& applied, const char* what);
    void CatchUpWith(const GameDetailDto& game);  // the day as the server has it
    void CalculateHintPrice(bool maySkipVideos = true);
    DailyPuzzleHintResult ApplyHint(const Ref<DailyPuzzleHintBoostAction>& hint);
    Routine ShowPrize(Ref<DailyPuzzleCalendarRewardModel> prize, Function<bool()> mayOpen);
    void ShowDayEnded();
    void ShowChest();
    void TellOfEnd(GenericPopupType type, int chestIndex = -1);

    DailyPuzzleDataProvider _dataProvider;
};

Ref<DailyPuzzleService> TheDailyPuzzle();

}
