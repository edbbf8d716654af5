/*
 * Decides when to suggest a booster to the player whose turn it is. BoosterHints creates a module
 * for each supported booster type that the game data lists for the player, and tells the modules
 * when the turn starts and ends. Each module watches board events or runs a timer, and triggers
 * its hint when its own threshold is reached. Before handling an event or showing a hint, it
 * checks its booster's state, its limit for the turn and BoosterHints::IsGoodMoment. In modern
 * games without a live connection, a separate routine also offers the boosters' general hint
 * triggers until one is accepted or the turn ends.
 */
#include "match/hud/hints/booster_hints.h"

#include "base/unicode.h"
#include "education/api/education_service.h"
#include "education/api/records/settings.h"
#include "framework/shell/api/trigger_service.h"
#include "match/api/triggers.h"
#include "match/hud/api/hint_service.h"
#include "match/board/api/board_events.h"
#include "match/board/api/board_manager.h"
#include "match/core/api/game_modes.h"
#include "match/core/api/match_events.h"
#include "match/core/board_model.h"
#include "match/core/game_boosts.h"
#include "match/core/game_data.h"
#include "modes/api/live_pvp_service.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "match/core/api/records/settings.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_state.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

using enum BoostType;

static Ref<LexaroBoostModel> FindBoost(BoostType type) {
    return Service<ILexaroGameService>()->Boosts().GetBoostByType(type);
}

// Whether a word was refused for a reason that the player can do something about.
static bool IsInvalidWord(PlayWordStatus status) {
    using enum PlayWordStatus;
    switch (status) {
        case ERROR_NON_LINEAR:
        case ERROR_SINGLE_LETTER:
        case ERROR_INVALID_WORD_FORMED:
        case ERROR_INVALID_START_POSITION:
        case ERROR_NOT_BUILT_FROM_EXISTING_LETTERS:
        case ERROR_GAPS_IN_PLACEMENT:
        case ERROR_NOT_YOUR_TURN:
        case ERROR_NO_TILES: return true;
        default: return false;
    }
}

static int SelfUserId() {
    return Service<ILexaroGameService>()->Game()->SelfUserId;
}

// Watches how the player plays and shows the hint for one booster. Derived classes define when it is needed.
class BoosterProactiveHintModule {
public:
    // Holds references, so both the hints object and the board must outlive the module and stay at
    // the same address.
    struct Context {
        const BoosterHints& hints;
        BoardModel& board;
        BoostType type;
    };
    explicit BoosterProactiveHintModule(Context context) : _context(context) {}
    virtual ~BoosterProactiveHintModule() = default;

    // Runs at both ends of a turn. Clearing the count and the timer first gives every turn its
    // full number of hints and lets nothing from the last turn fire in this one.
    void SetOnTurn(bool isOnTurn) {
        _hintsTriggeredCount = 0;
        ResetProactiveHints();
        if (isOnTurn) OnStartTurn();
    }

protected:
    virtual void OnStartTurn() = 0;
    virtual void ResetProactiveHints() { StopTimer(); }
    // Uses the booster without a null check, because TriggerHint calls this only after
    // CanTriggerHint has found it. An override must not be called by another route if it relies on
    // the same check.
    virtual void ShowHint() { FindBoost(_context.type)->OnProactiveHint.Raise(); }

    bool CanTriggerHint() const {
        using enum BoostStates;
        auto boost = FindBoost(_context.type);
        bool isTriggerable = boost && boost->BoostState != UNKNOWN && boost->BoostState != IN_USE &&
            boost->BoostState != DISABLED;
        // The limit is tested with "not equal": with a limit of 2, hints pass at counts 0 and 1
        // and stop at 2. The count never goes below 0, so -1 never matches and nothing is limited.
        return isTriggerable && _hintsTriggeredCount != _maxNumberOfTriggersPerTurn &&
            _context.hints.IsGoodMoment();
    }
    // Resets the timer and the derived class's counters even when no hint could be shown, so an
    // attempt at a bad moment uses up the progress made so far but not the turn's allowance.
    void TriggerHint() {
        if (CanTriggerHint()) {
            ShowHint();
            ++_hintsTriggeredCount;
        }
        ResetProactiveHints();
    }
    // The counter is a member of the derived class, which its ResetProactiveHints sets back to 0.
    // With a limit of 3, the third call triggers the hint and the next round again needs three. A
    // limit of 0 or 1 triggers on the first call.
    void CountTowardsHint(int& counter, int limit) {
        ++counter;
        if (counter >= limit) TriggerHint();
    }

    // Replaces the running timer. If the settings say 0 seconds, there is no new one.
    void StartTimer(double seconds, bool repeats = false) {
        StopTimer();
        if (seconds > 0) _timerRoutine = _timer.Start(TriggerLater(seconds, repeats));
    }
    void StopTimer() { _timer.StopAll(); }
    bool IsTimerRunning() const { return _timerRoutine.IsRunning(); }

    // Calls the handler only while a hint can be triggered.
    template <class Event>
    void On(std::type_identity_t<Function<void(const Event&)>> handler) {
        _connections += DomainEvents::RegisterDomainEventHandler<Event>(
            [this, handler = std::move(handler)](const Event& event) {
                // Checked when the event arrives, not when the handler is registered. Events
                // outside the turn, under a covered board or after the last allowed hint are
                // dropped, so they neither raise a counter nor restart a timer.
                if (CanTriggerHint()) handler(event);
            });
    }
    void OnTileMoved(Function<void(const TileModel&)> handler) {
        On<TileMovedEvent>([handler = std::move(handler)](const TileMovedEvent& event) {
            auto& tile = *event.TileModel;
            // A tile that is merely animating in place is no move. Any other animation state, such
            // as RECALL, passes even when the position is unchanged.
            if (!tile.IsIn(TileLayer::VOID) &&
                (tile.DidPositionChange() || tile.AnimateState != TileAnimationType::ANIMATE)) {
                handler(tile);
            }
        });
    }

    const Context _context;
    int _maxNumberOfTriggersPerTurn = -1;  // -1: no limit

private:
    Routine TriggerLater(double seconds, bool repeats) {
        co_await Seconds(seconds);
        TriggerHint();  // also stops this routine, which still runs to its end
        // Starts again even if no hint was shown, so a moment that was bad at one interval is
        // retried at the next. This must follow TriggerHint, which would otherwise stop the new
        // timer.
        if (repeats) StartTimer(seconds, /*repeats=*/true);
    }

    int _hintsTriggeredCount = 0;
    Connections _connections;
    Routines _timer;
    RoutineHandle _timerRoutine;
};

namespace {

using Module = BoosterProactiveHintModule;

// Shows the hint at regular intervals, which the server sets for each rack.
class TileSwapProactiveHintModule final : public Module {
public:
    using Module::Module;

private:
    void OnStartTurn() override {
        auto swap = _context.board.Boosts.PreparedParcel<SwapTilesV2DataParcel>();
        auto advice = swap ? swap->UserContexts.Get(SelfUserId()) : nullptr;
        // Without server advice for this player there is no timer in this turn, since SetOnTurn
        // has already stopped the old one.
        if (!advice || !advice->ProactiveHintConfig) return;
        _maxNumberOfTriggersPerTurn = advice->ProactiveHintConfig->TriggersPerTurn;
        // With an interval of 30 seconds and 2 triggers per turn, hints come after 30 and 60
        // seconds. At 90 the count equals the limit and nothing is shown.
        StartTimer(advice->ProactiveHintConfig->IntervalTime, /*repeats=*/true);
    }
};

// Shows the hint after several recalls, shuffles or refused words, or when the player does
// nothing for a while.
class QuickWordV2ProactiveHintModule final : public Module {
public:
    explicit QuickWordV2ProactiveHintModule(Context context) : Module(context) {
        _maxNumberOfTriggersPerTurn = _config->MaxNumberOfTriggersPerTurn;
        OnTileMoved([this](const TileModel& tile) {
            // One press of Recall moves many tiles. Moves within this time belong to the same press.
            constexpr double onePressSeconds = 0.6;
            const auto animation = tile.AnimateState;
            // The time is measured from the previous tile, not from the first. Recalled tiles at
            // 0, 0.4 and 0.8 seconds count as one press, because each gap is under 0.6.
            const bool isNewPress =
                _lastAnimation != animation || Frame::Now() - _lastMoveTime > onePressSeconds;
            _lastAnimation = animation;
            _lastMoveTime = Frame::Now();
            if (isNewPress && animation == TileAnimationType::RECALL) {
                CountTowardsHint(_recallCount, _config->MaxNumberRackRecalls);
            }
            // Comes after the counting, because a hint triggered there stops the timer.
            RestartIdleTimer();
        });
        On<RackSortedEvent>([this](const RackSortedEvent& sorted) {
            // Empty slots are ignored, so a rack with gaps still counts as shuffled if each
            // remaining tile has the SHUFFLE state.
            auto isShuffled = [](auto& tile) {
                return !tile || tile->AnimateState == TileAnimationType::SHUFFLE;
            };
            if (!std::ranges::all_of(sorted.Rack, isShuffled)) return;
            CountTowardsHint(_shuffleCount, _config->MaxShuffles);
            RestartIdleTimer();
        });
        On<WordPlayedEvent>([this](const WordPlayedEvent& play) {
            if (IsInvalidWord(play.Status)) {
                CountTowardsHint(_invalidWordCount, _config->MaxInvalidWordsSubmit);
            }
        });
    }

private:
    void OnStartTurn() override { RestartIdleTimer(); }
    void RestartIdleTimer() { StartTimer(_config->MaxTimeUntilIdle, /*repeats=*/true); }
    void ResetProactiveHints() override {
        Module::ResetProactiveHints();
        _recallCount = _shuffleCount = _invalidWordCount = 0;
    }

    const Ref<QuickWordV2BoostProactiveHintConfig> _config = Settings::QuickWordHints();
    int _recallCount = 0, _shuffleCount = 0, _invalidWordCount = 0;
    TileAnimationType _lastAnimation{};
    double _lastMoveTime = 0;
};

// Shows the hint when the player rearranges the rack for a long time, or forms one low-scoring word
// there after another.
class WordSpyProactiveHintModule final : public Module {
public:
    explicit WordSpyProactiveHintModule(Context context) : Module(context) {
        _maxNumberOfTriggersPerTurn = _config->MaxNumberOfTriggersPerTurn;
        OnTileMoved([this](const TileModel& tile) {
            // The timer runs from the first move within the rack, and later rack moves don't
            // extend it. Putting a tile on the board stops it, and the next rack move starts it
            // from zero.
            if (tile.IsBoard()) {
                StopTimer();
            } else if (!IsTimerRunning()) {
                StartTimer(_config->RackFormingWordsSeconds);
            }
        });
        On<RackSortedEvent>([this](const RackSortedEvent& sorted) { OnRackSorted(sorted.Rack); });
    }

private:
    // The list is dropped only here, at the start of a turn. ResetProactiveHints keeps it but
    // forgets which words were formed, so after a hint the same words can count again.
    void OnStartTurn() override { _lowScoringWords.reset(); }
    void ResetProactiveHints() override {
        Module::ResetProactiveHints();
        _wordsCreatedInRack.clear();
        _lowScoringSortCount = 0;
    }

    std::vector<Text> FindLowScoringWords() const {
        auto& rules = _context.board.Rules();
        auto rack = BotMoveHelper::CreateRack(rules.Dictionary->Locale(), rules.RackOf(SelfUserId()));
        std::vector<Text> words;
        for (auto& move : DawgBoardScanner(rules.Dictionary->Dawg()).ScanRack(rack)) {
            bool isLongEnough = int(Utf16Length(move.word)) >= _config->RackLowScoringWordsMinLetters;
            if (isLongEnough && move.score <= float(_config->RackLowScoringWordsMaxScore)) {
                words.push_back(move.word);
            }
        }
        return words;
    }

    void OnRackSorted(const std::vector<Ref<TileModel>>& rack) {
        std::string letters;
        // An empty slot becomes a space, so that no word is found across a gap: C, A, gap, T gives
        // "CA T", which does not contain "CAT".
        for (auto& tile : rack) letters += tile ? tile->Content.Str() : " ";
        if (!_lowScoringWords) _lowScoringWords = FindLowScoringWords();
        bool hasNewWord = false;
        for (auto& word : *_lowScoringWords) {
            if (letters.find(word.Str()) == std::string::npos) continue;
            const bool isFirstTime = _wordsCreatedInRack.insert(word).second;
            // Several new words in one arrangement count once. If CAR and CART both appear for the
            // first time, the counter rises by 1, and sorting the rack into the same words again
            // adds nothing.
            hasNewWord |= isFirstTime;
        }
        if (hasNewWord) CountTowardsHint(_lowScoringSortCount, _config->RackNumberOfLowScoringWords);
    }

    const Ref<WordSpyBoostProactiveHintConfig> _config = Settings::WordSpyHints();
    // The low-scoring words that the rack can make. Found when they are first needed in a turn.
    std::optional<std::vector<Text>> _lowScoringWords;
    std::set<Text> _wordsCreatedInRack;
    int _lowScoringSortCount = 0;
};

// The coach's hints, when the player does nothing for a while. The one for the word spy also comes when the
// player has taken a move back.
class EducationProactiveHintModule final : public Module {
public:
    EducationProactiveHintModule(Context context, Text hint)
        : Module(context), _hintTrigger(std::move(hint)) {
        OnTileMoved([this](const TileModel&) { RestartIdleTimer(); });
        if (context.type == EducationWordSpyBoost) {
            On<EducationUndoEvent>([this](const EducationUndoEvent&) { TriggerHint(); });
        }
    }

private:
    void OnStartTurn() override { RestartIdleTimer(); }
    void RestartIdleTimer() { StartTimer(Settings::EducationProactiveHintIdleTime()); }
    // Raises the coach's own trigger instead of the booster's OnProactiveHint, but still passes
    // the checks in TriggerHint.
    void ShowHint() override { DomainEvents::Raise(HintCheckEvent{_hintTrigger}); }

    const Text _hintTrigger;
};

// Types that share a module still differ in the context, so the hint appears on the booster that
// was asked for. Null means that the type has no proactive hint, and the constructor skips it.
std::unique_ptr<Module> GetProactiveHintModule(Module::Context context) {
    switch (context.type) {
        case SwapTileBoost:
        case SwapTilesV2Boost: return std::make_unique<TileSwapProactiveHintModule>(context);
        case EducationQuickWordBoost:
            return std::make_unique<EducationProactiveHintModule>(context, Triggers::HintCoachsQuickWord);
        case EducationWordSpyBoost:
            return std::make_unique<EducationProactiveHintModule>(context, Triggers::HintCoachsWordSpy);
        case WordRadarBoost:
        case WordSpyBoost: return std::make_unique<WordSpyProactiveHintModule>(context);
        case QuickWordBoost:
        case QuickWordV2Boost: return std::make_unique<QuickWordV2ProactiveHintModule>(context);
        default: return nullptr;
    }
}

}

BoosterHints::BoosterHints(BoardModel& board) : _board(board) {
    auto boosts = Service<ILexaroGameService>()->Game()->BoostDataParcel;
    // Leaves before any handler is registered, so without this parcel the idle hints never start
    // either.
    if (!boosts) return;
    for (BoostType type : boosts->HintsAvailablePerUser.Get(SelfUserId())) {
        if (auto module = GetProactiveHintModule({*this, board, type})) _modules.push_back(std::move(module));
    }
    _connections += DomainEvents::RegisterDomainEventHandler<BoardCoveredEvent>([this](auto& event) {
        _isCovered = event.IsCovered;
        if (_isCovered) Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>(
        [this](const LexaroBoardStateEvent& change) {
            auto* manager = change.BoardManager;
            // A missing manager, another board or any other state counts as the end of the turn.
            // Coming back to READY_SELF_PLAYER starts a new one, with fresh counts.
            const bool isOnTurn = manager && manager->BoardModel() == &_board &&
                manager->State() == BoardManagerStates::READY_SELF_PLAYER;
            SetOnTurn(isOnTurn);
        });
}

// Defined here because deleting the modules needs their complete type, which this file defines.
BoosterHints::~BoosterHints() = default;

bool BoosterHints::IsGoodMoment() const {
    if (!_isOnTurn || _isCovered || _board.IsGameOver()) return false;
    auto coach = _board.Boosts.PreparedParcel<EducationDataParcel>();
    // Once the coach's parcel holds an assessment, hints are held back. Games without that parcel
    // are not affected.
    return !coach || !coach->LastAssessment;
}

void BoosterHints::SetOnTurn(bool isOnTurn) {
    // Repeated reports of the same state must not restart timers or clear the modules' counts.
    if (_isOnTurn == isOnTurn) return;
    _isOnTurn = isOnTurn;
    for (auto& module : _modules) module->SetOnTurn(isOnTurn);
    _routines.StopAll();
    if (!isOnTurn) {
        Service<ITriggerService>()->HintClose(/*force=*/true, /*raiseEvent=*/true);
    } else if (GameModeExtensions::IsModern(_board.GameMode()) &&
        !Service<ILivePVPService>()->IsConnected()) {
        _routines.Start(RotateIdleHints());
    }
}

// ---- Idle hints: in modern games, the server's rules may allow one in each turn ----

Routine BoosterHints::RotateIdleHints() {
    // At least 1 second, so that a setting of 0 or less can't make the loop retry without a pause.
    int idleSeconds = std::max(1, Settings::ModernBoardIdleTime());
    co_await NextFrame();  // the buttons know their states by then
    while (!TryShowIdleHint()) co_await Seconds(idleSeconds);
}

bool BoosterHints::TryShowIdleHint() {
    Service<ITriggerService> triggers;
    bool isOccupied = _board.Tiles.IsBusy.Value() || _board.Tiles.DirtyTiles.Value() ||
        Service<ILexaroGameService>()->Boosts().IsAnyBoosterInUse();
    if (!IsGoodMoment() || isOccupied || triggers->FtueRunning() || !triggers->HintsReady()) return false;
    std::vector<Text> hintTriggers;
    for (BoostType type :
        {SwapTileBoost, SwapTilesV2Boost, QuickWordBoost, QuickWordV2Boost, WordRadarBoost}) {
        if (auto boost = FindBoost(type); boost && !boost->HintTrigger().Empty()) {
            hintTriggers.push_back(boost->HintTrigger());
        }
    }
    // CheckTrigger accepts only the most important hint in the queue, so all of them are queued first.
    for (auto& offer : hintTriggers) triggers->HintQueueToggle(offer, false);
    // The offers are tried in the order of the list above, and the search stops at the first one
    // accepted.
    auto acceptedTrigger = std::ranges::find_if(hintTriggers, [&](auto& offer) {
        return triggers->CheckTrigger(offer, /*callback=*/nullptr, /*allowDynamic=*/false);
    });
    // Undoes the queueing for every offer, accepted or not, so that a failed attempt leaves
    // nothing behind for the next.
    for (auto& offer : hintTriggers) triggers->HintQueueToggle(offer, true);
    if (acceptedTrigger != hintTriggers.end()) DomainEvents::Raise(HintCheckEvent{*acceptedTrigger});
    return acceptedTrigger != hintTriggers.end();
}

}
