// Runs the rounds of a tournament on this device. At the end of a round, everything that the player has done
// in it is posted to the server as one turn.
#pragma once
#include "metagame/api/purchase_item.h"
#include "modes/api/minigame_boost_model.h"
#include "modes/showdown/event_model.h"
#include "modes/showdown/rack_board.h"
#include "rules/play/game_progress_manager.h"

namespace Lexaro {

struct ShowdownGameplayModel : ModelBase {
    const int GoalPresentationDuration;
    std::vector<Ref<ShowdownTournamentRoundStatus>> Rounds;  // when each round begins and ends
    int CurrentRound = -1, TotalRounds = 0, CurrentPlayers = 0;
    ::Lexaro::GameStatus GameStatus{};

    DateTime RoundStartTime;
    // When the round ends. Empty between rounds. Keeps running when the player reaches the target early, but
    // the round then ends sooner.
    std::optional<DateTime> Timer;
    int Score = 0, TargetScore = 0;
    std::vector<Ref<MinigameBoostModel>> Boosts;

    explicit ShowdownGameplayModel(int goalPresentationDuration)
        : GoalPresentationDuration(goalPresentationDuration) {}
    bool IsGameInProgress() const { return GameStatus == GameStatus::Playing || Timer; }
    bool IsJackpotRound() const { return CurrentRound + 1 == TotalRounds; }
    bool IsNextRoundJackpotRound() const { return CurrentRound + 2 == TotalRounds; }
    bool HasScoreReachedTarget() const { return Score >= TargetScore; }
    double SecondsLeft() const { return Timer ? (*Timer - ShowdownNow()).TotalSeconds() : 0; }
    const ShowdownTournamentRoundStatus* GetRoundTimes(int roundIndex) const;  // null if they are unknown
};

class ShowdownGameplayController final : public IController, public Tracked {
public:
    // The tiles of a word fly to the meter one after the other. Each adds its share of the score on arrival.
    static constexpr float SECONDS_TO_METER = 0.35f, SECONDS_BETWEEN_TILES = 0.05f;
    static constexpr int JACKPOT_CHEAT_SCORE = 111;

    explicit ShowdownGameplayController(Ref<ShowdownGameplayModel> model);
    const Ref<ShowdownGameplayModel> Model;

    // Loads the dictionary, and then starts the round. `started` is false if there is no dictionary.
    void StartRound(Ref<GameDetailDto> game, Function<void(bool started)> onStarted);
    void Stop();  // ends the round without reporting it to the server; no other one can start

    // ---- The player's moves ----
    // Null before the first round.
    ShowdownRackBoardController* RackBoard() const { return _rackBoard.get(); }
    bool IsBoardInteractable() const {
        return Model->GameStatus == GameStatus::Playing && Model->Timer && !_scoreAfterCounting;
    }
    bool TrySubmitWord();
    GameLocale Locale() const { return _dictionary->Locale(); }
    int WordHighScore() const { return _wordHighScore; }

    Signal<> RoundStarted, TargetReached;
    Signal<> ResultConfirmed;  // the server has accepted the result of a round
    Signal<int> WordSubmitted;  // the argument is the word's score
    Signal<Ref<ShowdownTileModel>> TileGilded;
    Signal<> RackWhirled;  // the vortex has replaced all tiles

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
    Routine EndRoundOnTime();
    void SubmitScore();
    void ApplyAction(const Ref<ActionBase>& action);

    // ---- Boosts ----
    std::vector<Ref<MinigameBoostModel>> GenerateBoostModels();
    bool IsFreeBoost(BoostType type) const;
    bool TryUseBooster(BoostType type);
    bool LayQuickWord();

    Ref<DictionaryManager> _dictionary;
    std::unique_ptr<HxGameProgressManager> _progress;
    std::unique_ptr<ShowdownRackBoardController> _rackBoard;
    std::vector<Ref<PurchaseItemModel>> _boostListings;
    std::optional<int> _scoreAfterCounting;  // the total score while the meter is still counting up to it
    // By currency, in this round. The server takes the amounts when the round is over.
    OrderedMap<Text, int> _spentOnBoosts;
    int _wordHighScore = 0;
    bool _isRoundOpen = false;  // a round has begun, and its result hasn't been sent yet
    bool _isStopped = false;
    Routines _routines;
};

}
