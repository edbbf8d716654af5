#include "modes/minigames/word_find/game_service.h"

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
          .Entered = Triggers::EnterVadirive,
          .Archive = "vadirive",
          .Title = "HEADER_WORD_FIND",
          .BoostStorefront = StoreFrontContexts::GameBoostsVadiRiveFastplay,
          .HasSubmissionButton = false}) {}

VadiRiveGameModule& VadiRiveGameService::Rules() const {
    return Networking().Module<VadiRiveGameModule>();
}

MinigameGameService::Settings VadiRiveGameService::CreateTiles() {
    auto rules = GetParcelOrFail<VadiRiveDataParcel>(Networking().Game()->Data);
    auto player = Rules().PlayerState();
    BoardModel = Make<VadiRiveBoardModel>(player->TileCollection->Tiles);
    SelectedModel = Make<VadiRiveSelectedModel>();
    _keys.Drop();
    return {rules->BonusesSettings, rules->FeedbackPhrases, rules->WordCelebrationsConfig,
        player->SubmittedWords, player->TotalScore};
}

void VadiRiveGameService::EnterTiles() {
    BoardModel->Refill(Rules().PlayerState()->TileCollection->Tiles);
}

void VadiRiveGameService::OnPlaying() {
    if (!_replacing.Running()) _replacing = _routines.Start(ReplaceTiles());
}

// ---- Words ----

void VadiRiveGameService::ShowSelection() {
    const VadiRiveGrid grid(
        Rules().PlayerState()->TileCollection, /*locale=*/{}, /*settings=*/nullptr, /*random=*/nullptr);
    ShowWord(grid, SelectedModel->GetSelectedIndices());
}

void VadiRiveGameService::ClearSelection(VadiRiveTileVisualState state) {
    SelectedModel->Clear(state);
    ShowSelection();
}

bool VadiRiveGameService::Touch(const Ref<VadiRiveTileModel>& tile) {
    if (!CanSelect() || !SelectedModel->AddToSelection(tile)) return false;
    ShowSelection();
    return true;
}

void VadiRiveGameService::Type(const Keystroke& key) {
    if (IsPlaying()) _keys.Press(key);
}

void VadiRiveGameService::TypeNow(const Keystroke& key) {
    std::vector<Text> letters;
    VadiRiveTiles tiles;
    for (auto& tile : BoardModel->Tiles) {
        tiles.push_back(tile);
        letters.push_back(tile->CanBeSelected() ? AsShown(tile->Tile->Letter) : Text(""));
    }
    WordTyping::Word laid;
    for (auto& tile : SelectedModel->SelectedModels) {
        laid.push_back(int(std::ranges::find(tiles, tile) - tiles.begin()));
    }
    if (key.key == Key::Enter) {
        // If the tiles spell only a part of what the player has typed, that part isn't submitted.
        if (!_typing.WasCutShort(laid)) return Release();
        ClearSelection(WRONG_SELECTION);
        return LetterRefused.Raise();
    }
    auto wayOf = [&](const WordTyping::Word& word) {
        VadiRiveTiles way;
        for (int tile : word) way.push_back(tiles[size_t(tile)]);
        return way;
    };
    // If there are several ways to spell the word, the one that follows the hint is preferred.
    auto worth = [&](const WordTyping::Word& word) {
        static constexpr int MoreThanAnyWord = 1'000'000;
        const auto way = wayOf(word);
        auto& hint = SelectedModel->HintedModels;
        std::vector<Ref<PremiumTile>> letters;
        for (auto& tile : way) letters.push_back(tile->Tile);
        const int score = CalculateWordScore(letters);
        const bool followsHint = std::ranges::mismatch(way, hint).in1 == way.end();
        return score + (followsHint ? MoreThanAnyWord : 0);
    };
    const auto touch = [&](int tile, int next) { return tiles[size_t(tile)]->Touches(*tiles[size_t(next)]); };
    const auto word = _typing.Press(key, laid, letters, HeaderModel->Locale, touch, worth);
    if (!word) return LetterRefused.Raise();
    if (*word == laid) return;
    const auto way = wayOf(*word);
    SelectedModel->Select(way);
    ShowSelection();
    if (way.size() > laid.size()) PlayScaleNote(way.size());
}

void VadiRiveGameService::DropTyped() {
    _keys.Drop();
    _typing = {};
    if (!SelectedModel->SelectedModels.empty()) ClearSelection();
}

void VadiRiveGameService::Release() {
    const auto indices = SelectedModel->GetSelectedIndices();
    if (indices.empty() || !IsPlaying()) return;
    if (indices.size() < MinigameNetworkingService::MIN_VALID_WORD_LENGTH) {
        ClearSelection();
    } else if (SubmitWord(indices)) {
        SelectedModel->ShowHint({});
        ClearSelection(SCALING_DOWN);
        _replacing = _routines.Start(ReplaceTiles());
    } else {
        ClearSelection(WRONG_SELECTION);
    }
    if (_mercy.Running()) {
        _mercy.Stop();
        _mercy = _routines.Start(EndWhenGone());
    }
}

// Lets the tiles of the last word vanish, before the end of the round makes all others fall off the grid.
Routine VadiRiveGameService::EndWhenGone() {
    if (BoardModel->IsAny(SCALING_DOWN)) co_await Until([this] { return !BoardModel->IsAny(SCALING_DOWN); });
    EndRound();
}

void VadiRiveGameService::StartVortex() {
    _keys.Drop();
    SelectedModel->ShowHint({});
    BoardModel->StartVortex();
}

// Fills the grid when the old tiles have vanished. A grid without any word is replaced for free.
Routine VadiRiveGameService::ReplaceTiles() {
    const auto areGone = [this] { return !BoardModel->IsAny(SCALING_DOWN) && !BoardModel->IsAny(ON_VORTEX); };
    for (;;) {
        if (!areGone()) co_await Until(areGone);
        EnterTiles();
        if (!IsPlaying() || Rules().HasSolutions()) co_return;
        MessagingModel->ShowPhrase(PhraseType::IMPOSSIBLE_RACK);
        co_await Until([this] { return !BoardModel->IsAny(FALLING); });
        Networking().ResetBoard();
        StartVortex();
    }
}

// ---- Boosts ----

bool VadiRiveGameService::IsBoostEnabled(BoostType type) const {
    if (_replacing.Running() || _mercy.Running() || BoardModel->IsAny(UPGRADING)) return false;
    if (type == BoostType::VadiRiveHint) return SelectedModel->HintedModels.empty();
    return type != BoostType::VadiRiveUpgrade || !BoardModel->PlainTiles().empty();
}

bool VadiRiveGameService::UseBoost(BoostType type) {
    const auto plain = BoardModel->PlainTiles();
    const auto words = type == BoostType::VadiRiveHint ? Rules().BestWords() : std::vector<TracedWord>();
    const auto best = std::ranges::find_if_not(words, &IsOffensiveWord, &TracedWord::word);
    // Without a word to show, the player doesn't pay for the hint.
    if (type == BoostType::VadiRiveHint && best == words.end()) return false;
    if (!Networking().UseBoost(type)) return false;
    ClearSelection();
    if (type == BoostType::VadiRiveVortex) {
        StartVortex();
        _replacing = _routines.Start(ReplaceTiles());
    } else if (type == BoostType::VadiRiveUpgrade) {
        int order = 0;
        for (auto& tile : plain) {
            if (IsPremium(tile->Tile->Type)) tile->SetVisualState(UPGRADING, order++);
        }
    } else {
        VadiRiveTiles word;
        for (int index : best->indices) word.push_back(BoardModel->TileOf(index));
        SelectedModel->ShowHint(std::move(word));
    }
    return true;
}

// ---- The end ----

static Routine After(float seconds, Action<> call) {
    co_await Seconds(seconds);
    call();
}

void VadiRiveGameService::TimeoutRound() {
    if (SelectedModel->SelectedModels.empty()) return EndRound();
    _mercy =
        _routines.Start(After(MinigameNetworkingService::FINAL_SUBMIT_MERCY_TIME, [this] { EndRound(); }));
    // A typed word is played at once if it is valid.
    if (!Input::PrimaryHeld() && WordModel->IsCorrect) Release();
}

void VadiRiveGameService::OnRoundEnding() {
    _mercy.Stop();
    _keys.Drop();
    ClearSelection();
}

void VadiRiveGameService::OnGameClosing() {
    _replacing.Stop();
    SelectedModel->ShowHint({});
    BoardModel->FallOff();
}

}
