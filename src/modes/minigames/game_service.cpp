/*
 * Moves a round through the values of _phase: ROUND_START once the models exist, PLAYING after the
 * countdown, ROUND_ENDING when time runs out or the player forfeits, and PLAYING again if an
 * extension is bought. The waits sit in routines: RunPreparation finds the room and the boosts and
 * makes the models, and RunEnding closes the game and goes on to ShowSummary. Between them,
 * control comes back through callbacks placed in the models, such as OnFinished and OnTimerEnded.
 * InitFromDTO has to run before BeginCreateRoom, because the preparation reads _networking.
 */
#include "modes/minigames/game_service.h"

#include "app/games/api/question_popups.h"
#include "engine/random.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/api/score_events.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/round_extension_service.h"
#include "modes/daily_puzzle/models.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "platform/network/api/network_health_service.h"
#include "rules/modes/word_puzzle.h"
#include "rules/play/api/records/limit_parcels.h"

namespace Lexaro {

namespace {

constexpr float FEEDBACK_DELAY = 0.25f;
constexpr int MAX_REFRESH_RETRIES = 3;
// FindRoom splits MaxPreparationSeconds over its retries, about 1.33 seconds for each of the
// three. The boosts then get the full 4 seconds again, so the preparation can take about 8
// seconds.
constexpr double MaxPreparationSeconds = 4, MaxRoundOverSeconds = 5, LoadingScreenDelaySeconds = 1;

// Asks the game for the current price and state at each call instead of storing them. The
// reference is weak, so a boost that outlives its game reports that it can't be used.
class RoundBoostModel final : public MinigameBoostModel {
public:
    RoundBoostModel(MinigameGameService& game, ::Lexaro::BoostType type, const PurchaseItemModel& listing,
        DateTime lastUsage)
        : MinigameBoostModel(listing, type, listing.DisplayDetails.CooldownAmountMS, lastUsage),
          _game(&game) {}

    bool IsFree() const override { return IsCurrent() && _game->Networking().IsBoostUsageFree(BoostType); }
    bool CanAffordBoost() const override {
        return IsCurrent() && _game->Networking().CanAffordBoost(BoostType);
    }

private:
    // Less strict than IsPlaying: the price is also answered during the countdown and the ending,
    // while OnBoostEnabledChecked allows use only in play.
    bool IsCurrent() const { return _game && _game->CurrentPhase() != MinigameGameService::Phase::NONE; }
    bool OnBoostEnabledChecked() const override {
        return _game && _game->IsPlaying() && _game->IsBoostEnabled(BoostType);
    }
    bool OnBoostUsed() override { return _game->UseBoost(BoostType); }

    Weak<MinigameGameService> _game;
};

// Waits until `isOver` returns true. If that takes long, a loading screen appears, on which the player can
// cancel the wait.
Routine WaitWithLoadingScreen(const void* sender, Function<bool()> isOver) {
    co_await Until([&] { return isOver(); }, LoadingScreenDelaySeconds);
    // The wait above also ends at its time limit, so the condition has to be asked again. A wait
    // of less than a second shows no loading screen.
    if (isOver()) co_return;
    Service<ILoadingScreenService> loading;
    loading->StartLoading(sender, [] {});
    // This wait has no time limit. It also ends when the player cancels, so callers must check for
    // themselves whether the result has arrived.
    co_await Until([&] { return isOver() || !loading->IsLoading(sender); });
    loading->StopLoading(sender);
}

}

// ---- Before the round ----

void MinigameGameService::InitFromDTO(
    const Ref<GameDetailDto>& game, const Ref<DictionaryManager>& dictionary) {
    // Ends the routines of an earlier round before _networking is replaced, or they would go on
    // with the new game.
    Leave();
    _networking = Make<MinigameNetworkingService>(game, dictionary);
}

void MinigameGameService::Leave() {
    _routines.StopAll();
    // A routine stopped inside WaitWithLoadingScreen doesn't reach its own StopLoading.
    // ShowSummary passes this object as the sender, so the screen can be closed from here.
    Service<ILoadingScreenService>()->StopLoading(this);
    _phase = Phase::NONE;
}

void MinigameGameService::BeginCreateRoom() {
    Service<ITriggerService>()->CheckTrigger(
        _traits.EnteredTrigger, /*callback=*/nullptr, /*allowDynamic=*/false);
    _routines.Start(RunPreparation());
}

Routine MinigameGameService::FindRoom() {
    Service<ILexaroArenaService> arenas;
    auto& arena = *_networking->Arena;
    ArenaModel = arenas->GetRoomByID(arena.RoomId);
    // A game without a tier gets a single lookup. Otherwise the loop refreshes up to three times,
    // and ArenaModel may still be null afterwards.
    for (int retries = 0; !ArenaModel && arena.TierId > 0 && retries < MAX_REFRESH_RETRIES; ++retries) {
        Log()
            .WithDimension("room_id", arena.RoomId)
            .WithDimension("retries", retries + 1)
            .Warn("Couldn't find the game's room, refreshing");
        // Each attempt has its own Awaited, so a late answer to an earlier refresh can't end the
        // wait for a later one.
        Awaited<void> refreshed;
        arenas->Refresh(refreshed.Callback());
        co_await Until(
            [refreshed] { return refreshed.Ready(); }, MaxPreparationSeconds / MAX_REFRESH_RETRIES);
        ArenaModel = arenas->GetRoomByID(arena.RoomId);
    }
}

// The round's time is already running. So if the boosts take too long to load, the player plays without them.
Routine MinigameGameService::RunPreparation() {
    co_await FindRoom();
    const bool isOverridden = ArenaModel && !ArenaModel->BoostStorefrontOverride.Empty();
    Awaited<ILexaroPurchaseService::Products> products;
    Service<ILexaroPurchaseService>()->GetProducts(
        isOverridden ? ArenaModel->BoostStorefrontOverride : _traits.BoostStorefront, products.Callback());
    co_await Until([products] { return products.Ready(); }, MaxPreparationSeconds);
    if (products.Ready()) _networking->SetupAvailableBoosts(products.Result());

    CreateModels();
    // The phase is set before GameReset, so listeners find both the models and the phase ready.
    // StartRound accepts no other phase.
    _phase = Phase::ROUND_START;
    GameReset.Raise();
    Service<IMinigameMusic>()->PlayIntro();
    Service<IDisplayService>()->EnableHighFPS(/*timeInSeconds=*/10);
}

void MinigameGameService::CreateModels() {
    // The header comes first because ToDisplayedLetters reads its Locale, which the word bank
    // below needs.
    HeaderModel = Make<MinigameHeaderModel>();
    HeaderModel->Title = ArenaModel ? ArenaModel->Name.OrIfEmpty(_traits.Title) : Text(_traits.Title);
    HeaderModel->Locale = GetParcelOrFail<GameHeaderDataParcel>(_networking->Game()->Data)->Locale;
    if (ArenaModel && ArenaModel->AssetInGameHeaderBackground.IsValid()) {
        HeaderModel->Background = Make<AssetConfig>(ArenaModel->AssetInGameHeaderBackground);
    }
    HeaderModel->OnBack = {this, &MinigameGameService::OnBackButtonPressed};

    const RoundSettings settings = CreateTiles();
    _bonuses = settings.Bonuses;
    MessagingModel =
        Make<MinigameMessagingModel>(settings.Phrases, settings.Celebrations, _traits.HasSubmissionButton);
    RoundOverModel = Make<MinigameRoundOverModel>();
    WordModel = Make<MinigameWordModel>();
    WordBankModel = Make<MinigameWordBankModel>();
    // Refills the bank when the game already contains words, as after rejoining.
    for (auto& word : settings.SubmittedWords) WordBankModel->Add(ToDisplayedLetters(word));

    CountersModel = Make<MinigameCountersModel>();
    CountersModel->TotalScore = settings.TotalScore;
    // The time left, not the full length. CreateStartModel compares it with the full length to
    // detect a rejoined round.
    CountersModel->RoundLengthMS = _networking->TimeLeft();
    CountersModel->OnTimerEnded = [self = Weak(this)](bool isPlayerThere) {
        // The timer may end after a forfeit or after the player has left. Then the round is
        // already being closed, or is gone.
        if (!self || self->_phase != Phase::PLAYING) return;
        self->_canOfferExtension = isPlayerThere;
        self->TimeoutRound();
    };

    CreateBoosts();
    CreateStartModel(!settings.SubmittedWords.empty());
}

void MinigameGameService::CreateBoosts() {
    Boosts.clear();
    // Boosts count their cooldowns by the device's clock.
    const TimeSpan deviceAhead = Clock::Instance()->DeviceTime() - Clock::Instance()->ServerTime();
    for (auto& [type, listing] : _networking->AvailableBoosts) {
        const DateTime used = _networking->LastBoostUsageTime(type);
        // A last use at 12:00:00 server time becomes 12:02:00 if the device is two minutes ahead.
        // DateTime::Min stays as it is, because a device that is behind would push it below the
        // smallest date.
        Boosts.push_back(Make<RoundBoostModel>(
            *this, type, *listing, used == DateTime::Min() ? used : used + deviceAhead));
    }
}

void MinigameGameService::CreateStartModel(bool hasPlayedWords) {
    StartModel = Make<MinigameStartModel>();
    StartModel->RoundTime = CountersModel->RoundLengthMS;
    // One sign is enough: with 90000 ms left of 120000, the round counts as rejoined even if no
    // word has been played. The view then skips the numbers of the countdown.
    StartModel->IsRejoined =
        IsRejoined || StartModel->RoundTime < _networking->RoundLength() || hasPlayedWords;
    StartModel->Rules = Concat("MINIGAME_RULES_", _traits.Name);
    StartModel->Logo = ArenaModel
        ? Make<AssetConfig>(ArenaModel->AssetStaticLogo)
        : Make<AssetConfig>("Logo", Concat("gamemodes/arena/", _traits.Archive, ".ab"));
    if (!Boosts.empty()) {
        auto& boost = Boosts[size_t(Engine::Random::Range(0, int(Boosts.size())))];
        StartModel->Tip = Concat("MINIGAME_TIP_", EnumName(boost->BoostType));
    }
    StartModel->OnGo = {this, &MinigameGameService::ShowTiles};
    StartModel->OnFinished = {this, &MinigameGameService::StartRound};
    StartModel->OnAbandoned = {this, &MinigameGameService::Forfeit};
}

void MinigameGameService::StartRound() {
    if (_phase != Phase::ROUND_START) return;
    // Has to precede EndRound below, which does nothing in another phase. With _canOfferExtension
    // cleared, a round that ends there offers no extension.
    _phase = Phase::PLAYING;
    _canOfferExtension = false;
    // Read again, because the time has run on during the countdown.
    const double timeLeft = _networking->TimeLeft();  // milliseconds
    if (timeLeft < 1000) return EndRound();
    if (WordBankModel->Words.empty()) MessagingModel->Nudge = PhraseType::INACTIVE_PLAYER;
    CountersModel->StartTimer(timeLeft);
    OnPlaying();
}

// ---- Words ----

Text MinigameGameService::ToDisplayedLetters(const Text& letters) const {
    return ::Lexaro::ToDisplayedLetters(HeaderModel->Locale, letters);
}

// Fills the preview completely before raising one change, so the view never shows the points of
// one word beside the letters of another.
void MinigameGameService::ShowWord(const IPremiumTileCollection& tiles, const std::vector<int>& indices) {
    auto& word = *WordModel;
    word.Letters = CreateWordFromSelectedIndices(tiles, indices);
    word.Word = ToDisplayedLetters(word.Letters);
    word.Length = indices.size();
    word.WordScore = CalculateWordScore(tiles, indices);
    word.LengthBonus = _bonuses ? _bonuses->WordLength.Get(int(indices.size())) : 0;
    word.Multiplier = 1;
    for (int index : indices) {
        const PremiumTileType type = tiles.GetSelectableTileByIndex(index)->Type;
        // Premiums multiply each other: a double and a triple word tile give 6. The product is
        // kept apart and isn't applied to WordScore here.
        if (IsWordPremium(type)) word.Multiplier *= type == PremiumTileType::TRIPLE_WORD ? 3 : 2;
    }
    // The preview goes through the same SubmitWord as the real move, so both judge a word by the
    // same rules.
    word.IsCorrect = _networking->SubmitWord(indices, GameModuleProcessFlags::Simulate) != nullptr;
    if (!indices.empty()) MessagingModel->OnPlayerValidAction();
    if (indices.size() > 1) MessagingModel->ForceHideMessages();
    word.RaiseChange();
}

// Expects the indices last given to ShowWord, because the word bank and the report of an invalid
// word take their text from WordModel.
bool MinigameGameService::SubmitWord(const std::vector<int>& indices) {
    MessagingModel->OnPlayerSubmission();
    auto result = _networking->SubmitWord(indices, GameModuleProcessFlags::None);
    if (!result) {
        _networking->ReportInvalidWord(WordModel->Letters);
        MessagingModel->ShowPhrase(PhraseType::INVALID, _traits.HasSubmissionButton ? 0 : FEEDBACK_DELAY);
        WordModel->Refused.Raise();
        return false;
    }
    MessagingModel->ShowCelebrationPhrase(result->Score, FEEDBACK_DELAY);
    WordBankModel->Add(WordModel->Word);
    // The total is captured now, so each flight of pips brings the score as it was after its own
    // word.
    WordModel->Scored.Raise([self = Weak(this), total = _networking->Game()->Players.at(0)->Score] {
        if (self) self->OnAnimatePipsEnds(total);
    });
    return true;
}

void MinigameGameService::OnAnimatePipsEnds(int totalScore) {
    // The total only rises. If a flight with 20 arrives before one with 12, the 12 is ignored.
    if (_phase == Phase::NONE || totalScore <= CountersModel->TotalScore) return;
    CountersModel->Update(totalScore);
    GameScoreUpdatedEvent::Raise(totalScore, false);
}

// ---- The end ----

void MinigameGameService::OnBackButtonPressed() {
    // RunEnding has failed, so nothing else would take the player back to the lobby.
    const bool isStuck = _phase == Phase::ROUND_ENDING && !_endingRoutine.IsRunning();
    if (isStuck) return Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA);
    // The button does nothing during the countdown or while RunEnding is at work.
    if (!IsPlaying()) return;
    Service<IPopupsService>()->OpenPopup(
        Make<ForfeitPopupContent::Config>(Action<>(this, &MinigameGameService::Forfeit)));
}

void MinigameGameService::Forfeit() {
    // The popup may be confirmed after the time has run out. RunEnding has then started already,
    // and a second one would close the game twice.
    if (_phase == Phase::ROUND_START || _phase == Phase::PLAYING) {
        _endingRoutine = _routines.Start(RunEnding(/*isForfeit=*/true));
    }
}

void MinigameGameService::EndRound() {
    if (_phase == Phase::PLAYING) _endingRoutine = _routines.Start(RunEnding(/*isForfeit=*/false));
}

Routine MinigameGameService::RunEnding(bool isForfeit) {
    _phase = Phase::ROUND_ENDING;
    CountersModel->StopTimer();
    MessagingModel->Nudge.reset();
    MessagingModel->ForceHideMessages();
    OnRoundEnding();
    if (!isForfeit) GameRoundOverEvent::Raise();
    // Clears IsShown, so the waits below are for this announcement and not for that of an earlier
    // ending.
    RoundOverModel->GameEnding(!isForfeit);
    const auto isAnnounced = [this] { return RoundOverModel->IsShown; };

    const bool canExtend = !isForfeit && _canOfferExtension && _networking->Arena->ExtensionsRemaining > 0 &&
        !_networking->Game()->IsGameOver();
    if (canExtend) {
        co_await Until(isAnnounced, MaxRoundOverSeconds);
        Awaited<Ref<BoughtExtension>> extension;
        // With 5 points per unique word and 8 words in the bank, the bonus is 40.
        const int bonus = _bonuses ? _bonuses->UniqueWord * int(WordBankModel->Words.size()) : 0;
        Service<IRoundExtensionService>()->OfferExtension(_networking->Game(), bonus, extension.Callback());
        const auto bought = co_await extension;
        const bool isExtended = bought && _networking->ExtendRound(*bought);
        // The game hasn't been closed yet at this point, so play can simply resume. Returning here
        // keeps CloseGame from being reached.
        if (isExtended) {
            _phase = Phase::PLAYING;
            for (auto& boost : Boosts) boost->Reset();
            CountersModel->StartTimer(bought->Metadata->Time);
            RoundOverModel->ContinueRound();
            co_return OnPlaying();
        }
    }

    OnGameClosing();
    Awaited<Ref<ResponseOf<GameDetailDto>>> serverAnswer;
    // Sent before the announcement has finished, so the server can answer in the meantime.
    _networking->CloseGame(
        isForfeit ? GameOverReason::USER_RESIGNED : GameOverReason::RAN_OUT_OF_TIME, serverAnswer.Callback());
    if (ArenaModel) ArenaModel->RoundExpiresOn.reset();
    Service<IMinigameMusic>()->PlayOutro();
    // The limit lets the ending go on even if no view sets IsShown. After a declined extension the
    // flag is usually set already, and there is no second wait.
    co_await Until(isAnnounced, MaxRoundOverSeconds);
    co_await ShowSummary(serverAnswer);
}

// Waits until the server has the score, asks for the player's rank, and opens the summary. Without a
// connection, the summary appears without a rank.
Routine MinigameGameService::ShowSummary(Awaited<Ref<ResponseOf<GameDetailDto>>> serverAnswer) {
    Service<ILexaroArenaService> arenas;
    auto game = _networking->Game();
    if (NetworkHealthHelper::IsServerReachable()) {
        co_await WaitWithLoadingScreen(this, [serverAnswer] { return serverAnswer.Ready(); });
    }
    // The player may have cancelled the wait, so Ready must be tested before Result is read. If a
    // test fails, the summary uses the local game.
    const bool isOnline = serverAnswer.Ready() && serverAnswer.Result() && serverAnswer.Result()->IsSuccess &&
        serverAnswer.Result()->Data;
    if (isOnline) {
        game = serverAnswer.Result()->Data;
        Service<IGameDataService>()->OnGameResultsShown(game->GameId);
    }
    co_await FindRoom();
    auto room = ArenaModel;
    if (room && isOnline) {
        Awaited<void> rankLoaded;
        arenas->RefreshScore(room, rankLoaded.Callback());
        co_await WaitWithLoadingScreen(this, [rankLoaded] { return rankLoaded.Ready(); });
    }
    GameEndEvent::Raise();
    co_await PopupsGone();
    auto returnToLobby = [id = room ? room->Id : Text("")] {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA, id);
    };
    // Without a room or any found word, there is no summary to show.
    if (!room || WordBankModel->Words.empty()) co_return returnToLobby();
    Awaited<void> summaryRemoved;
    arenas->OpenSummary({.Game = game,
        .Arena = room,
        .InternetAvailable = isOnline,
        .OnClose = returnToLobby,
        .OnBuy = [arenas, room](Action<bool> entered) { arenas->Purchase(room, entered); },
        .OnRemoved = summaryRemoved.Callback()});
    // The summary has been replaced by another popup. Otherwise the player leaves this screen through the
    // summary's buttons, which also ends this routine.
    co_await summaryRemoved;
    co_await PopupsGone();
    returnToLobby();
}

}
