/*
 * Plays the rounds of a tournament on the device: it loads the dictionary, sets up the game and
 * its tiles, counts words and sends the result. StartRound leads to InitialiseGame, which starts
 * the routine that waits for the end of the time. A submitted word is applied to the game at once,
 * while the shown score climbs in steps. The round ends through SubmitScore, either when a counted
 * word reaches the target or when time runs out. `_isRoundOpen` and `_scoreAfterCounting` keep
 * these two ends from counting a word or submitting a score twice.
 */
#include "modes/showdown/gameplay.h"

#include "framework/shell/api/display_service.h"
#include "match/core/api/dictionary_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/purchase_service.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/game_queries.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "match/core/game_action_event.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/boost_actions.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/word_filter/all_language_bad_word_filter.h"

namespace Lexaro {

// Searches by round number, not by position in the list. Returns null if the round has no entry,
// which callers must check.
const ShowdownTournamentRoundStatus* ShowdownGameplayModel::GetRoundTimes(int roundIndex) const {
    auto found = std::ranges::find(Rounds, roundIndex, [](auto& times) { return times->Round; });
    return found == Rounds.end() ? nullptr : found->Get();
}

ShowdownGameplayController::ShowdownGameplayController(Ref<ShowdownGameplayModel> model)
    : Model(std::move(model)) {
    // The listings may arrive after a round has begun. GenerateBoostModels then returns no boosts
    // for that round.
    Service<ILexaroPurchaseService>()->GetProducts(
        StoreFrontContexts::GameBoostsShowdown, [self = Weak(this)](auto items) {
            if (items.empty()) Log::Warn("No items found for Showdown Boosters storefront");
            if (self) self->_boostListings = items;
        });
}

// ---- A round's beginning ----

void ShowdownGameplayController::StartRound(Ref<GameDetailDto> game, Function<void(bool)> onStarted) {
    GameLocale locale = game->GameLocale().value_or(GameLocale::Unknown);
    if (locale == GameLocale::Unknown) {
        Log::Error("GameLocale not set in dto for showdown round, defaulting to English");
        locale = GameLocale::English_US;
    }
    Service<IDictionaryService>()->UseManager(locale, /*useCommon=*/false,
        [self = Weak(this), game, onFinish = std::move(onStarted)](auto dictionary) {
            // The controller may be gone or stopped by the time the dictionary is loaded.
            // `onStarted` isn't called then.
            if (!self || self->_isStopped) return;
            self->_dictionary = dictionary;
            if (!self->_dictionary) return onFinish(false);
            self->InitialiseGame(game);
            onFinish(true);
            // `self` is checked again because the callback above may have destroyed the
            // controller.
            if (self && self->AutoWin) self->WinRound();
        });
}

void ShowdownGameplayController::InitialiseGame(const Ref<GameDetailDto>& game) {
    // The last round's CountWord or EndRoundOnTime would otherwise go on and change the new
    // round's score.
    _routines.StopAll();
    // The rack was built on the rules inside the old `_progress`, so it must go before that is
    // replaced.
    _rackBoard = nullptr;
    _progress = std::make_unique<HxGameProgressManager>(game);
    _progress->Init(_dictionary);
    auto& rules = _progress->Module<ShowdownModule>();
    _rackBoard = std::make_unique<ShowdownRackBoardController>(rules,
        GetParcelOrFail<GameHeaderDataParcel>(game->Data)->RandomSeed,
        SpecialTilesConfig(GetParcelOrFail<ShowdownDataParcel>(game->Data)->SpecialTiles));
    _rackBoard->FlushBoardAndAddTiles();
    Model->Score = 0;
    _wordHighScore = 0;
    _scoreAfterCounting.reset();
    _spentOnBoosts = {};
    _isRoundOpen = true;
    Model->TargetScore = rules.Level().TargetScore;
    Model->Boosts = GenerateBoostModels();
    Model->RoundStartTime = ShowdownNow();
    Model->Timer = RoundExpiry(rules.Level().TimeLimit);
    // This waits for the timer to run out and then looks at `_isRoundOpen`, so both are set before
    // it starts.
    _routines.Start(EndRoundOnTime());
    RoundStarted.Raise();
    Model->RaiseChange();
}

// The round ends `offset` seconds later than on the server. If the server's end isn't known, the round ends
// after its time limit, less the same seconds.
DateTime ShowdownGameplayController::RoundExpiry(int timeLimit) const {
    static constexpr int GOAL_PRESENTATION_ANIMATION_TIME_OFFSET = 7;
    static constexpr int SUBMITTING_SCORE_NETWORK_COMPENSATION_TIME_OFFSET = 2;
    // With a presentation of 3 seconds, this is 7 - 3 - 2 = 2: a server end of 12:05:00 becomes
    // 12:05:02, and without it a limit of 90 seconds becomes 88. With 6 seconds it is -1, which
    // gives 12:04:59 or 91 seconds.
    const int offset = GOAL_PRESENTATION_ANIMATION_TIME_OFFSET - Model->GoalPresentationDuration -
        SUBMITTING_SCORE_NETWORK_COMPENSATION_TIME_OFFSET;
    auto* times = Model->GetRoundTimes(Model->CurrentRound);
    if (times && times->EndTime) {
        const DateTime expiry = times->EndTime->AddSeconds(offset);
        // An end that has already passed would close the round at once, so the time limit is used
        // instead.
        if (expiry > ShowdownNow()) return expiry;
    }
    return ShowdownNow().AddSeconds(timeLimit - offset);
}

void ShowdownGameplayController::Stop() {
    _isStopped = true;
    _isRoundOpen = false;
    Model->Timer.reset();
    _routines.StopAll();
}

// ---- Words ----

void ShowdownGameplayController::ApplyAction(const Ref<ActionBase>& action) {
    auto self = Service<ILexaroProfileService>()->Self();
    action->UserId = self->UserId;
    // If the computer was asleep or busy when the time ran out, the last word comes late. The server refuses
    // a round with a word that is dated long after the end.
    const DateTime now = ShowdownNow();
    // If the game expired at 12:05:00 and it is now 12:05:40, the action is dated 12:05:00. A game
    // without an expiry uses the present time.
    action->TurnDate = std::min(now, _progress->CurrentGame->Expires.value_or(now));
    _progress->ProcessAction(action);
    const bool isLandscape = Service<IDisplayService>()->IsLandscape();
    const GameActionDataEvent::Circumstances circumstances{
        self->Level, self->HasUploadedPhoto(), self->IsFacebookConnected(), isLandscape};
    // The event is generated after the action has been processed, so it describes the game with
    // that action in it. Some actions may yield none.
    if (auto event = GameActionDataEvent::Generate(*_progress->CurrentGame, action, circumstances)) {
        Service<IDataEventService>()->Publish(*event);
    }
}

// Applies the laid word to the game and returns its score. `Model->Score` is left alone: at 100
// points, a word worth 35 only sets `_scoreAfterCounting` to 135, and whoever finishes the
// counting moves it into the model.
int ShowdownGameplayController::SendWordSubmitAction() {
    auto submit = Make<WordSubmitAction>();
    submit->PlayedWord = Make<WordSubmissionResult>();
    auto& word = *submit->PlayedWord;
    word.Word = _rackBoard->GeneratedWord();
    word.Score = _rackBoard->GeneratedWordScore();
    for (auto& tile : _rackBoard->Word()) {
        auto& laid = *word.Tiles.emplace_back(Make<PremiumTile>());
        laid.Letter = tile->Letter;
        laid.Score = tile->Score;
    }
    ApplyAction(submit);
    _wordHighScore = std::max(_wordHighScore, word.Score);
    _scoreAfterCounting = Model->Score + word.Score;
    return word.Score;
}

bool ShowdownGameplayController::TrySubmitWord() {
    if (!IsBoardInteractable() || !_rackBoard->IsGeneratedWordValid()) return false;
    const int score = SendWordSubmitAction();
    WordSubmitted.Raise(score);
    _routines.Start(CountWord(score, int(_rackBoard->Word().size())));
    return true;
}

// Raises the shown score by one share per tile except the last. For 35 points on 4 tiles, a share
// is 8, so three steps add 24, and OnWordCounted then sets the exact total, which adds the
// remaining 11. With a single tile the loop is skipped. If the round closes meanwhile, the routine
// must not call OnWordCounted, because the total has already been taken.
Routine ShowdownGameplayController::CountWord(int score, int tiles) {
    co_await Seconds(SECONDS_TO_METER);
    for (int i = 1; i < tiles && _isRoundOpen; ++i) {
        Model->Score += score / tiles;
        co_await Seconds(SECONDS_BETWEEN_TILES);
    }
    if (_isRoundOpen) OnWordCounted();
}

void ShowdownGameplayController::OnWordCounted() {
    // `_scoreAfterCounting` must hold a value here. Emptying it tells EndRoundOnTime that no word
    // is waiting to be counted.
    Model->Score = *std::exchange(_scoreAfterCounting, std::nullopt);
    // A jackpot round goes on past its target until time runs out.
    if (!Model->IsJackpotRound() && Model->HasScoreReachedTarget()) return SubmitScore();
    _rackBoard->FlushBoardAndAddTiles();
}

// ---- A round's end ----

// A valid word that still lies in the slots when the time runs out counts, too. If the player has just
// submitted it and its tiles are on their way to the meter, it must not count twice.
Routine ShowdownGameplayController::EndRoundOnTime() {
    co_await Until([this] { return Model->SecondsLeft() <= 0; });
    Model->Timer.reset();
    if (_isRoundOpen && !_scoreAfterCounting && _rackBoard->IsGeneratedWordValid()) SendWordSubmitAction();
    // This takes the total of a word that was still being counted as well as of the one submitted
    // just above.
    if (_scoreAfterCounting) Model->Score = *std::exchange(_scoreAfterCounting, std::nullopt);
    if (JackpotCheat && Model->IsJackpotRound()) Model->Score = JACKPOT_CHEAT_SCORE;
    // SubmitScore doesn't stop this routine, so it also gets here after a round that was won
    // early. That score has been sent already, and only the change of the timer is left to
    // announce.
    if (_isRoundOpen) {
        SubmitScore();
    } else {
        Model->RaiseChange();
    }
}

void ShowdownGameplayController::SubmitScore() {
    // Closing the round first stops CountWord and keeps EndRoundOnTime from submitting again.
    _isRoundOpen = false;
    const bool reached = Model->HasScoreReachedTarget();
    const bool isJackpot = Model->IsJackpotRound();
    auto over = Make<ShowdownGameOverAction>();
    over->WordHighScore = _wordHighScore;
    over->RoundScore = Model->Score;
    // With a target of 200, a score of 150 is lost for lack of time and 210 is won by the target.
    // A jackpot round is won with either score, and its reason is the time.
    over->ResultingStatus = reached || isJackpot ? GameStatus::Won : GameStatus::Lost;
    over->Reason =
        reached && !isJackpot ? GameOverReason::TARGET_SCORE_REACHED : GameOverReason::RAN_OUT_OF_TIME;
    // The action must be in the game before the request for the server is taken from it below.
    ApplyAction(over);
    // The answer comes later and may outlive the controller. The status below is set without
    // waiting for it; only ResultConfirmed depends on the server's success.
    Service<IGameDataService>()->PlayTurnNow(
        _progress->CurrentGame, _progress->GetProcessRequest(), [self = Weak(this)](const auto& answer) {
            if (answer->IsSuccess) {
                Log::Info("Score Confirmed by server.");
                if (self) self->ResultConfirmed.Raise();
            } else {
                Log::Warn("Problem while trying to play turn.",
                    {{"error", answer->Error ? answer->Error->Message : Text()}});
            }
        });
    if (reached) TargetReached.Raise();
    Model->GameStatus = over->ResultingStatus;
    Model->RaiseChange();
}

void ShowdownGameplayController::WinRound() {
    if (!_isRoundOpen || Model->IsJackpotRound()) return;
    _wordHighScore = Model->TargetScore;
    // OnWordCounted takes its total from here, so it must be set although no word was laid.
    _scoreAfterCounting = _wordHighScore;
    OnWordCounted();
}

// ---- Boosts ----

class ShowdownBoostModel final : public MinigameBoostModel {
public:
    // The cooldown is passed on in milliseconds, so 15 seconds become 15000. `Currency` can be
    // read for the amount because the base class is constructed first.
    ShowdownBoostModel(ShowdownGameplayController& game, const PurchaseItemModel& listing,
        ::Lexaro::BoostType type, int cooldownSeconds)
        : MinigameBoostModel(listing, type, cooldownSeconds * 1000),
          _game(&game),
          _initialAmount(Service<ILexaroProfileService>()->GetInventory(Currency)) {}

    bool IsFree() const override { return _game && _game->IsFreeBoost(BoostType); }
    // With 50 at the start, 30 spent and a cost of 25, only 20 are left and the answer is no,
    // unless the use is free.
    bool CanAffordBoost() const override {
        return IsFree() || (_game && _initialAmount - _game->_spentOnBoosts.Get(Currency) >= Cost);
    }

private:
    bool OnBoostEnabledChecked() const override {
        return _game && _game->IsBoardInteractable() &&
            (BoostType != BoostType::ShowdownGilder || _game->_rackBoard->IsGilderBoostAvailable());
    }
    bool OnBoostUsed() override {
        // This is asked first, because using the boost may take the last free one. If the game is
        // gone, CanAffordBoost returns false, so `_game` isn't dereferenced below.
        const bool isFree = IsFree();
        if (!CanAffordBoost() || !_game->TryUseBooster(BoostType)) return false;
        if (!isFree) _game->_spentOnBoosts[Currency] += Cost;
        return true;
    }

    Weak<ShowdownGameplayController> _game;
    // The player's amount of the currency at the beginning of the round. The profile's amount may be
    // refreshed during the round, and the server doesn't know yet which boosts the player has used.
    int _initialAmount;
};

std::vector<Ref<MinigameBoostModel>> ShowdownGameplayController::GenerateBoostModels() {
    using enum BoostType;
    auto terms = GetParcel<ShowdownBoostsDataParcel>(_progress->CurrentGame->Data);
    auto boosts = GetParcel<BoostsDataParcel>(_progress->CurrentGame->Data);
    if (_boostListings.empty()) {
        Log::Warn("Showdown boosts store products not received yet");
        return {};
    }
    if (!terms || !boosts) {
        Log::Error("Boosts data parcel missing from Showdown game data");
        return {};
    }
    std::vector<Ref<MinigameBoostModel>> models;
    for (BoostType type : boosts->BoostsAvailablePerUser.Get(OwnUserId())) {
        if (type != ShowdownGilder && type != ShowdownQuickWord && type != ShowdownVortex) continue;
        // The boost's action names the store listing that gives its price. A boost with no such
        // listing is left out.
        auto listing = std::ranges::find(_boostListings,
            BoostActionFactory::FromBoostType(type)->BoostListing, [](auto& item) { return item->Name; });
        if (listing != _boostListings.end()) {
            models.push_back(
                Make<ShowdownBoostModel>(*this, **listing, type, terms->BoostCooldowns.Get(type)));
        }
    }
    return models;
}

bool ShowdownGameplayController::IsFreeBoost(BoostType type) const {
    return GetParcelOrFail<BoostsDataParcel>(_progress->CurrentGame->Data)->HasFreebieLeft(OwnUserId(), type);
}

// The game's rules take the price when they process the action, on this device and on the server.
bool ShowdownGameplayController::TryUseBooster(BoostType type) {
    // A quick word is the one boost here that can fail. It is tried before the action is applied,
    // so a failure costs nothing.
    if (type == BoostType::ShowdownQuickWord && !LayQuickWord()) return false;
    if (type == BoostType::ShowdownGilder) TileGilded.Raise(_rackBoard->GildTile());
    if (type == BoostType::ShowdownVortex) {
        _rackBoard->ReplaceTilesKeepingPremiumStatus();
        RackWhirled.Raise();
    }
    auto use = BoostActionFactory::FromBoostType(type);
    if (IsFreeBoost(type)) use->BoostListing = "";  // marks the use as free
    ApplyAction(use);
    return true;
}

bool ShowdownGameplayController::LayQuickWord() {
    const ShowdownVadiRiveer finder(*_dictionary);
    // Tiles already in the slots go back first, so that the search can use the whole rack.
    _rackBoard->RecallTiles();
    auto moves = finder.GetPossibleMovesWithBoardScores(_rackBoard->RackTiles(), _rackBoard->Slots());
    std::erase_if(moves, [&](auto& move) { return IsOffensiveWord(Locale(), move.word); });
    // The filter above may have removed the last move, and the choice below needs at least one.
    if (moves.empty()) return false;
    auto& limits = *GetParcelOrFail<BoostsDataParcel>(_progress->CurrentGame->Data);
    const Move move =
        ShowdownQuickWord::GetMoveFromPossibleMoves(std::move(moves), limits, ThreadSafeRandom::Random());
    for (auto& tile : finder.ConvertDawgMoveToShowdownWord(move, _rackBoard->RackTiles())) {
        _rackBoard->AddTileToBoard(tile);
    }
    return !_rackBoard->Word().empty();
}

}
