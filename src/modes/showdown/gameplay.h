// The player's side of a tournament's rounds. Their rules run here; all that he has done is posted as one turn at a round's end.
#pragma once
#include "metagame/api/purchase_item.h"
#include "modes/api/minigame_boost_model.h"
#include "modes/showdown/event_model.h"
#include "modes/showdown/rack_board.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

struct ShowdownGameplayModel : ModelBase {
    const int GoalPresentationDuration;
    std::vector<Ref<ShowdownTournamentRoundStatus>> Rounds;  // their times
    int CurrentRound = -1, TotalRounds = 0, CurrentPlayers = 0;
    ::Lexaro::GameStatus GameStatus{};

    DateTime RoundStartTime;
    std::optional<DateTime> Timer;  // the round's end, until it has come; also for who has won before
    int Score = 0, TargetScore = 0;
    std::vector<Ref<MinigameBoostModel>> Boosts;

    explicit ShowdownGameplayModel(int goalPresentationDuration)
        : GoalPresentationDuration(goalPresentationDuration) {}
    bool IsGameInProgress() const { return GameStatus == GameStatus::Playing || Timer; }
    bool IsJackpotRound() const { return CurrentRound + 1 == TotalRounds; }
    bool IsNextRoundJackpotRound() const { return CurrentRound + 2 == TotalRounds; }
    bool HasScoreReachedTarget() const { return Score >= TargetScore; }
    double SecondsLeft() const { return Timer ? (*Timer - ShowdownNow()).TotalSeconds() : 0; }
    const ShowdownTournamentRoundStatus* GetRoundTimes(int roundIndex) const;  // or null
};

class ShowdownGameplayController final : public IController, public Tracked {
public:
    // The tiles of a word fly to the meter one after the other; each adds its share as it arrives.
    static constexpr float SECONDS_TO_METER = 0.35f, SECONDS_BETWEEN_TILES = 0.05f;
    static constexpr int JACKPOT_CHEAT_SCORE = 111;

    explicit ShowdownGameplayController(Ref<ShowdownGameplayModel> model);
    const Ref<ShowdownGameplayModel> Model;

    // once its words are loaded
    void StartRound(Ref<GameDetailDto> game, Function<void(bool started)> onFinish);
    void Stop();  // nothing is reported

    // ---- The player's moves ----
    // null before the first round
    ShowdownRackBoardController* RackBoard() const { return _rackBoard.get(); }
    bool IsBoardInteractable() const {
        return Model->GameStatus == GameStatus::Playing && Model->Timer && !_counting;
    }
    bool TrySubmitWord();
    GameLocale Locale() const { return _dictionary->Locale(); }
    int WordHighScore() const { return _wordHighScore; }

    Signal<> RoundStarted, TargetReached;
    Signal<int> WordSubmitted;  // with its score
    Signal<Ref<ShowdownTileModel>> TileGilded;
    Signal<> RackWhirled;

    // ---- For developers ----
    bool AutoWin = false, JackpotCheat = false;
    void WinRound();

private:
    friend class ShowdownBoostModel;

    void InitialiseGame(const Ref<GameDetailDto>& game);
    DateTime RoundExpiry(int timeLimit) const;
    int SendWordSubmitAction();
    Routine CountWord(int score, int tiles);
    void OnWordCounted();
    Routine AwaitTimerExpiry();
    void SubmitScore();
    void Apply(const Ref<ActionBase>& action);

    // ---- Boosts ----
    std::vector<Ref<MinigameBoostModel>> GenerateBoostModels();
    bool IsFreeBoost(BoostType type) const;
    bool TryUseBooster(BoostType type);
    bool LayQuickWord();

    Ref<DictionaryManager> _dictionary;
    std::unique_ptr<HxGameProgressManager> _progress;
    std::unique_ptr<ShowdownRackBoardController> _rackBoard;
    std::vector<Ref<PurchaseItemModel>> _boostListings;
    std::optional<int> _counting;  // the total that the meter is on its way to
    OrderedMap<Text, int> _spentOnBoosts;  // in this round: the server takes it at the end
    int _wordHighScore = 0;
    bool _isOpen = false, _isStopped = false;  // open: a round has begun, and is not reported yet
    Routines _routines;
};

}
