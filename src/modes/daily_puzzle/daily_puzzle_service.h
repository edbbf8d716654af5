// The daily puzzle: a wheel of letters that changes every day. Each day is a game of the type ANAGRAM, to
// which client and server apply the same rules. Words earn puzzle pieces, and the pieces of a month unlock
// the rewards in its calendar.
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
    bool IsNewPuzzle = false;  // the player hasn't opened today's puzzle yet
    Ref<DailyPuzzleCalendarModel> CalendarData = Make<DailyPuzzleCalendarModel>();
    std::unique_ptr<HxGameProgressManager> _gameProgress;
    Ref<DailyPuzzleDataParcel> _dayData;
    std::vector<Ref<DailyPuzzleTileModel>> Tiles;
    // What the next hint costs. This is a video ad if the player can't afford the real price.
    Ref<VariablePrice> HintPrice;
    GameLocale _defaultLanguage = GameLocale::Unknown;
    bool _isReady = false;  // a calendar has been loaded
    bool _isUpToDate = false;  // the calendar has come from the server, not from the cache
    bool _isPriceOverridden = false;  // HintPrice isn't the real price
    bool _remindsOfNewDay = false;
    // When the day was loaded, the server hadn't received all of the player's actions yet.
    bool _hadPendingActions = false;
    int _initialPieces = 0;  // the month's pieces when the visit began
    TickerTimeout _entryTimer, _expiryTimer;
    Routines _routines;
    Connections _commands;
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
    Ref<DailyPuzzleDataParcel> DayData() const { return _dayData; }  // null while no day is loaded
    const DailyPuzzleProgress& Progress() const { return *_dayData->Progress; }
    GameLocale CurrentLanguage = GameLocale::Unknown;

    bool IsDayCompleted() const override { return _dayData && Progress().IsDayCompleted(); }
    bool IsLastPuzzleInCalendar() const { return !_dayData || Expires() == CalendarData->EndDate; }
    // When the loaded day ends. If no day is loaded, the calendar tells when the next puzzle begins. The date
    // is empty if the calendar has expired, too.
    DateTime Expires() const;
    int GetDailyPieces() const;

    // Tells what a word is worth, without playing it.
    WordResult CheckWord(const std::vector<int>& selectedIndices, const Text& word);
    WordResult PlayWord(const std::vector<int>& selectedIndices, const Text& word);

    // ---- The language in which the player always plays the puzzle, or Unknown ----
    GameLocale DefaultLanguage() const { return _defaultLanguage; }
    void SetDefaultLanguage(GameLocale language);
    static bool IsHidden(GameLocale language);

    // ---- Hints ----
    bool IsHintFree() const { return _dayData && Progress().Hints.IsHintFree(); }
    bool CanAffordHint() const;
    int GetGemsUpsellAmount() const;
    void UseHint(Action<DailyPuzzleHintResult> callback);  // doesn't call back if the puzzle is locked

    // ---- The calendar ----
    int GetCalendarRewardsPendingToClaim() const override;
    bool IsLocalNotificationSet() const override { return _remindsOfNewDay; }
    DailyPuzzleState State() const override;
    std::optional<DateTime> CountdownEnd() const override;
    int ExtraDPCIndex() const override;
    bool IsDPCAvailable() const override;
    void OpenCalendarRewardsPopup(Action<> onClose = nullptr);
    void ClaimCalendarReward(Ref<DailyPuzzleCalendarRewardModel> reward);

    // ---- The end of a visit ----
    void ShowDayCompleted();
    void PopupDismissed();  // shows an advert first if the player has earned a piece
    void EndVisit();
    void ShowMascot(GenericPopupType type, Action<> onClose = nullptr, int chestIndex = -1);
    void RaiseUnknownErrorPopup();

private:
    using GameResponse = Ref<ResponseOf<GameDetailDto>>;

    // ---- The puzzle's tile in the events lobby ----
    EventFeatureModel GetEventFeatureModel() const override {
        return {.Id = LobbyEventId::DailyPuzzle,
            .BadgeCategory = "DailyPuzzle",
            .AddWhenNoData = true,
            .IsAlwaysClickable = true};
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
    void LoadIfOutdated();
    void AddConsoleCommands();
    bool IsFeatureLocked() const;
    // Returns true if the puzzle is locked. Then the player sees an error, and `what` is logged.
    bool RefuseIfLocked(std::string_view what);

    void RequestPuzzleData();
    DailyPuzzleCalendarProvider::Callback MakeCalendarHandler();
    // The callback for requests for the day's game. `opens`: the player has asked to enter the puzzle.
    IGameDataService::GameAnswer MakeGameHandler(bool opens);
    bool IsPlayerWaiting(bool opens) const;
    bool ShouldUseGame(bool opens) const;
    // Closes the loading screen. Returns false if the player wasn't waiting, or has cancelled it.
    bool StopWaiting(bool opens);
    void ProcessGame(const ResponseOf<GameDetailDto>& answer, bool opens);
    void EnterPuzzle(DailyPuzzleCreationFunnel funnel);
    void AskForLanguage(DailyPuzzleCreationFunnel funnel);
    void SetGameData(Ref<GameDetailDto> game, Ref<DictionaryManager> dictionary);
    void OpenDay();
    void UnloadDay();
    void OnGamesUpdated(const std::vector<Text>& gameIds);

    void AwaitExpiry(DateTime end);
    void OnDailyPuzzleExpired();
    // If the loaded day has expired, asks for the next one. Returns whether it has expired.
    bool EndExpiredDay();
    void SetLocalNotification();
    void RefreshLobby();

    void SendAction(const Ref<ActionBase>& applied, const char* responseName);
    void CatchUpWith(const GameDetailDto& game);
    void CalculateHintPrice(bool maySkipVideos = true);
    DailyPuzzleHintResult ApplyHint(const Ref<DailyPuzzleHintBoostAction>& hint);
    void OnRewardClaimed(
        const Response& answer, Ref<DailyPuzzleCalendarRewardModel> reward, Function<bool()> mayOpen);
    Routine ShowPrize(Ref<DailyPuzzleCalendarRewardModel> prize, Function<bool()> mayOpen);
    void ShowDayEnded();
    void ShowChest();
    void ShowEndMessage(GenericPopupType type, int chestIndex = -1);

    DailyPuzzleDataProvider _dataProvider;
};

Ref<DailyPuzzleService> TheDailyPuzzle();

}
