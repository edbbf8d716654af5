/*
 * Runs a round in which the player traces or types words through a grid of letter tiles. Touch and
 * keys both end in the selection of SelectedModel, and SubmitSelection hands its indices to the
 * rules. An accepted word or a vortex first gives its tiles a vanishing state, and then
 * ReplaceTiles waits for the views to finish before it takes over the new tiles. Two routine
 * handles hold the phase: _replacing blocks selection and boosts, while _lastWordPeriod blocks
 * boosts and makes the next submission end the round.
 */
#include "modes/minigames/word_find/game_service.h"

#include "engine/random.h"
#include "modes/api/triggers.h"
#include "modes/minigames/tile_view.h"
#include "rules/modes/word_find.h"
#include "rules/play/api/store_front_contexts.h"
#include "rules/word_filter/all_language_bad_word_filter.h"

namespace Lexaro {

using enum VadiRiveTileVisualState;

Ref<VadiRiveGameService> TheWordFind() {
    return MinigameServiceOf(GameType::WORD_FIND).As<VadiRiveGameService>();
}

VadiRiveGameService::VadiRiveGameService()
    : MinigameGameService({.Name = "VADIRIVE",
          .EnteredTrigger = Triggers::EnterVadirive,
          .Archive = "vadirive",
          .Title = "HEADER_WORD_FIND",
          .BoostStorefront = StoreFrontContexts::GameBoostsVadiRiveFastplay,
          .HasSubmissionButton = false}) {}

VadiRiveGameModule& VadiRiveGameService::Rules() const {
    return Networking().Module<VadiRiveGameModule>();
}

MinigameGameService::RoundSettings VadiRiveGameService::CreateTiles() {
    auto rules = GetParcelOrFail<VadiRiveDataParcel>(Networking().Game()->Data);
    auto player = Rules().PlayerState();
    BoardModel = Make<VadiRiveBoardModel>(player->TileCollection->Tiles);
    SelectedModel = Make<VadiRiveSelectedModel>();
    _waitingKeys.Clear();
    return {rules->BonusesSettings, rules->FeedbackPhrases, rules->WordCelebrationsConfig,
        player->SubmittedWords, player->TotalScore};
}

void VadiRiveGameService::ShowTiles() {
    BoardModel->Refill(Rules().PlayerState()->TileCollection->Tiles);
}

// Nothing needs to have vanished here: the routine then refills the grid at once and checks that
// it contains a word.
void VadiRiveGameService::OnPlaying() {
    if (!_replacing.IsRunning()) _replacing = _routines.Start(ReplaceTiles());
}

// ---- Words ----

void VadiRiveGameService::ShowSelection() {
    const VadiRiveGrid grid(
        Rules().PlayerState()->TileCollection, /*locale=*/{}, /*settings=*/nullptr, /*random=*/nullptr);
    ShowWord(grid, SelectedModel->GetSelectedIndices());
}

// ShowSelection runs after the selection is emptied, so the displayed word disappears too. Callers
// that still need the indices must fetch them first.
void VadiRiveGameService::ClearSelection(VadiRiveTileVisualState state) {
    SelectedModel->ClearSelection(state);
    ShowSelection();
}

bool VadiRiveGameService::TrySelectTile(const Ref<VadiRiveTileModel>& tile) {
    if (!CanSelect() || !SelectedModel->AddToSelection(tile)) return false;
    ShowSelection();
    return true;
}

// The condition in _waitingKeys holds keys back while tiles are replaced or fall, so that
// ProcessKey works on letters that have settled.
void VadiRiveGameService::OnKeyTyped(const Keystroke& key) {
    if (IsPlaying()) _waitingKeys.Add(key);
}

// WordTyping knows tiles as positions in BoardModel->Tiles. These differ from Index, which counts
// holes: if cell 0 is a hole, the tile with Index 1 has position 0.
void VadiRiveGameService::ProcessKey(const Keystroke& key) {
    std::vector<Text> letters;
    VadiRiveTiles tiles;
    for (auto& tile : BoardModel->Tiles) {
        tiles.push_back(tile);
        // A tile that can't be selected gets an empty text instead of being skipped, because
        // letters and tiles must share their positions.
        letters.push_back(tile->CanBeSelected() ? ToDisplayedLetters(tile->Tile->Letter) : Text(""));
    }
    WordTyping::Word selectedWord;
    for (auto& tile : SelectedModel->SelectedModels) {
        selectedWord.push_back(int(std::ranges::find(tiles, tile) - tiles.begin()));
    }
    if (key.key == Key::Enter) {
        // If the tiles spell only a part of what the player has typed, that part isn't submitted.
        if (!_typing.RejectIncompleteWord(selectedWord)) return SubmitSelection();
        ClearSelection(WRONG_SELECTION);
        return LetterRefused.Raise();
    }
    auto tilesOf = [&](const WordTyping::Word& word) {
        VadiRiveTiles path;
        for (int tile : word) path.push_back(tiles[size_t(tile)]);
        return path;
    };
    // If there are several ways to spell the word, the one that follows the hint is preferred.
    auto rateWord = [&](const WordTyping::Word& word) {
        static constexpr int MoreThanAnyWord = 1'000'000;
        const auto path = tilesOf(word);
        auto& hint = SelectedModel->HintedModels;
        std::vector<Ref<PremiumTile>> wordTiles;
        for (auto& tile : path) wordTiles.push_back(tile->Tile);
        const int score = CalculateWordScore(wordTiles);
        // True if the path is a beginning of the hint. A path worth 12 points then rates 1,000,012
        // and beats one worth 40. Without a hint, no path with tiles gets this bonus.
        const bool followsHint = std::ranges::mismatch(path, hint).in1 == path.end();
        return score + (followsHint ? MoreThanAnyWord : 0);
    };
    const auto areNeighbours = [&](int tile, int next) {
        return tiles[size_t(tile)]->IsNeighbourOf(*tiles[size_t(next)]);
    };
    const auto word =
        _typing.ApplyKey(key, selectedWord, letters, HeaderModel->Locale, areNeighbours, rateWord);
    if (!word) return LetterRefused.Raise();
    if (*word == selectedWord) return;
    const auto path = tilesOf(*word);
    SelectedModel->SelectPath(path);
    ShowSelection();
    // Taking letters back stays silent.
    if (path.size() > selectedWord.size()) PlayScaleNote(path.size());
}

void VadiRiveGameService::ClearTypedWord() {
    _waitingKeys.Clear();
    // Typed letters are forgotten along with the selection, or they would still count when the
    // next key or Enter arrives.
    _typing = {};
    if (!SelectedModel->SelectedModels.empty()) ClearSelection();
}

void VadiRiveGameService::SubmitSelection() {
    const auto indices = SelectedModel->GetSelectedIndices();
    // This also leaves a running last-word period alone, so its timer still ends the round.
    if (indices.empty() || !IsPlaying()) return;
    if (indices.size() < MinigameNetworkingService::MIN_VALID_WORD_LENGTH) {
        ClearSelection();
    } else if (SubmitWord(indices)) {
        SelectedModel->ShowHint({});
        // The tiles must be SCALING_DOWN before the routine starts. Otherwise it would find
        // nothing to wait for and refill the grid at once.
        ClearSelection(SCALING_DOWN);
        _replacing = _routines.Start(ReplaceTiles());
    } else {
        ClearSelection(WRONG_SELECTION);
    }
    // After the time is up, one submission ends the round, whether or not the word was valid. The
    // timer gives way to a routine that waits for the burst.
    if (_lastWordPeriod.IsRunning()) {
        _lastWordPeriod.Stop();
        _lastWordPeriod = _routines.Start(EndRoundAfterLastWord());
    }
}

// Lets the tiles of the last word vanish, before the end of the round makes all others fall off the grid.
Routine VadiRiveGameService::EndRoundAfterLastWord() {
    if (BoardModel->IsAny(SCALING_DOWN)) co_await Until([this] { return !BoardModel->IsAny(SCALING_DOWN); });
    EndRound();
}

void VadiRiveGameService::StartVortex() {
    // Waiting keys and the hint refer to letters that are about to disappear.
    _waitingKeys.Clear();
    SelectedModel->ShowHint({});
    BoardModel->StartVortex();
}

// Fills the grid when the old tiles have vanished. A grid without any word is replaced for free.
Routine VadiRiveGameService::ReplaceTiles() {
    const auto haveTilesVanished = [this] {
        return !BoardModel->IsAny(SCALING_DOWN) && !BoardModel->IsAny(ON_VORTEX);
    };
    for (;;) {
        if (!haveTilesVanished()) co_await Until(haveTilesVanished);
        ShowTiles();
        if (!IsPlaying() || Rules().HasSolutions()) co_return;
        MessagingModel->ShowPhrase(PhraseType::IMPOSSIBLE_RACK);
        // The tiles land first, so that the player sees the impossible grid before the vortex
        // takes it. The cells keep their old tiles until ShowTiles runs in the next pass, which
        // also checks the new grid for words.
        co_await Until([this] { return !BoardModel->IsAny(FALLING); });
        Networking().ResetBoard();
        StartVortex();
    }
}

// ---- Boosts ----

bool VadiRiveGameService::IsBoostEnabled(BoostType type) const {
    if (_replacing.IsRunning() || _lastWordPeriod.IsRunning() || BoardModel->IsAny(UPGRADING)) return false;
    if (type == BoostType::VadiRiveHint) return SelectedModel->HintedModels.empty();
    return type != BoostType::VadiRiveUpgrade || !BoardModel->TilesWithoutPremium().empty();
}

bool VadiRiveGameService::UseBoost(BoostType type) {
    // Collected before the boost is used, because the upgrade below is recognised by tiles that
    // were plain here and are premium afterwards.
    const auto plainTiles = BoardModel->TilesWithoutPremium();
    auto words = type == BoostType::VadiRiveHint ? Rules().BestWords() : std::vector<TracedWord>();
    std::erase_if(words, [&](auto& word) { return IsOffensiveWord(HeaderModel->Locale, word.word); });
    // Without a word to show, the player doesn't pay for the hint.
    if (type == BoostType::VadiRiveHint && words.empty()) return false;
    if (!Networking().UseBoost(type)) return false;
    ClearSelection();
    if (type == BoostType::VadiRiveVortex) {
        StartVortex();
        _replacing = _routines.Start(ReplaceTiles());
    } else if (type == BoostType::VadiRiveUpgrade) {
        int order = 0;
        for (auto& tile : plainTiles) {
            if (IsPremium(tile->Tile->Type)) tile->SetVisualState(UPGRADING, order++);
        }
    } else {
        // Any of the best words, so that a hint doesn't always bring the most points.
        const auto& chosenWord = words[size_t(Engine::Random::Range(0, int(words.size())))];
        VadiRiveTiles word;
        // The rules count holes in their indices, so these can't be used as positions in
        // BoardModel->Tiles.
        for (int index : chosenWord.indices) word.push_back(BoardModel->TileByIndex(index));
        SelectedModel->ShowHint(std::move(word));
    }
    return true;
}

// ---- The end ----

static Routine CallAfter(float seconds, Action<> call) {
    // Both parameters are taken by value, so they live in the coroutine while it waits, after the
    // caller's temporaries are gone.
    co_await Seconds(seconds);
    call();
}

void VadiRiveGameService::TimeoutRound() {
    if (SelectedModel->SelectedModels.empty()) return EndRound();
    // The period must be running before SubmitSelection is called below, since that method checks
    // it to end the round. While the pointer is held, the word is left to the player until release
    // or the end of the period.
    _lastWordPeriod = _routines.Start(
        CallAfter(MinigameNetworkingService::FINAL_SUBMIT_MERCY_TIME, [this] { EndRound(); }));
    // A typed word is played at once if it is valid.
    if (!Input::IsPrimaryHeld() && WordModel->IsCorrect) SubmitSelection();
}

void VadiRiveGameService::OnRoundEnding() {
    // Otherwise the timer could call EndRound again after the round has ended in another way.
    _lastWordPeriod.Stop();
    _waitingKeys.Clear();
    ClearSelection();
}

void VadiRiveGameService::OnGameClosing() {
    // Stopped first, since a refill would set tiles to FALLING while the grid falls off.
    _replacing.Stop();
    SelectedModel->ShowHint({});
    BoardModel->FallOff();
}

}
