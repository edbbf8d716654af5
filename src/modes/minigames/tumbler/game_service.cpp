/*
 * Runs a round of the reel game between the rules and the model of the reels. CreateTiles builds a
 * new SlotMachineModel from the player's reels, so it must come before the other methods that use
 * the model. From then on, typing, submitting and boosts change that model, and its changes lead
 * to ShowWord through _rowChanges. Where tiles are replaced, the rules change first, then the
 * reels are animated, and UpdateSolutions counts the words again. If there are none, it starts
 * RespinWhenNoSolutions, during which IsUIInteractable is false.
 */
#include "modes/minigames/tumbler/game_service.h"

#include "modes/api/triggers.h"
#include "modes/minigames/tile_view.h"
#include "rules/modes/tumbler.h"
#include "rules/play/api/store_front_contexts.h"

namespace Lexaro {

using enum RaradidTileAnimationType;

Ref<RaradidGameService> TheTumbler() {
    return MinigameServiceOf(GameType::RARADID).As<RaradidGameService>();
}

RaradidGameService::RaradidGameService()
    : MinigameGameService({.Name = "RARADID",
          .EnteredTrigger = Triggers::EnterRaradid,
          .Archive = "raradid",
          .Title = "HEADER_RARADID",
          .BoostStorefront = StoreFrontContexts::GameBoostsRaradidFastplay,
          .HasSubmissionButton = true}) {}

RaradidGameModule& RaradidGameService::Rules() const {
    return Networking().Module<RaradidGameModule>();
}

MinigameGameService::RoundSettings RaradidGameService::CreateTiles() {
    auto rules = GetParcelOrFail<RaradidDataParcel>(Networking().Game()->Data);
    auto player = Rules().PlayerState();
    SlotMachineModel = Make<RaradidSlotMachineModel>(*player->Reels);
    _waitingKeys.Clear();
    // The insertion point is left out, so during a drag the word of the remaining tiles is shown.
    _rowChanges = SlotMachineModel->OnChange([this, reels = player->Reels] {
        ShowWord(RaradidReels(reels), SlotMachineModel->BoardRackIndices());
    });
    return {rules->BonusesSettings, rules->FeedbackPhrases, rules->WordCelebrationsConfig,
        player->SubmittedWords, player->TotalScore};
}

// ---- Words ----

// While the player drags a tile over the row, the row has an insertion point, and isn't a word yet.
bool RaradidGameService::CanSubmit() const {
    return IsUIInteractable() && !SlotMachineModel->BoardIndexOf(RaradidSlotMachineModel::InsertionPoint) &&
        SlotMachineModel->BoardTiles.size() >= MinigameNetworkingService::MIN_VALID_WORD_LENGTH;
}

void RaradidGameService::Submit() {
    if (!CanSubmit()) return;
    _typing = {};
    // Must come before EmptyBoard, which clears BoardTiles.
    const bool isCorrect = SubmitWord(SlotMachineModel->BoardTiles);
    SlotMachineModel->EmptyBoard(isCorrect ? ON_SUBMISSION : WRONG_WORD);
    if (isCorrect) UpdateSolutions();
}

void RaradidGameService::OnKeyTyped(const Keystroke& key) {
    if (IsPlaying()) _waitingKeys.Add(key);
}

void RaradidGameService::ProcessKey(const Keystroke& key) {
    auto& machine = *SlotMachineModel;
    if (key.key == Key::Enter) {
        // If the tiles spell only a part of what the player has typed, that part isn't submitted.
        if (!_typing.RejectIncompleteWord(machine.BoardTiles)) return Submit();
        machine.EmptyBoard(WRONG_WORD);
        return LetterRefused.Raise();
    }
    std::vector<Text> letters;
    for (auto& reel : machine.ReelModels) {
        // A reel that can't be taken gets an empty text instead of being skipped, so that the
        // positions in `letters` remain reel indices.
        letters.push_back(reel->CanBeTaken() ? ToDisplayedLetters(reel->TileAt(0)->Letter) : Text(""));
    }
    const auto previousWord = machine.BoardTiles;
    const RaradidReels reels(Rules().PlayerState()->Reels);
    const auto word = _typing.ApplyKey(
        key, machine.BoardTiles, letters, HeaderModel->Locale, [](int, int) { return true; },
        [&](auto& tiles) { return CalculateWordScore(reels, tiles); });
    if (!word) return LetterRefused.Raise();
    if (*word == previousWord) return;
    machine.LayTiles(*word);
    // A third letter plays note 3. A word that gets shorter plays no note.
    if (word->size() > previousWord.size()) PlayScaleNote(word->size());
}

void RaradidGameService::UpdateSolutions() {
    const ReelWords words = Rules().FindWords();
    SlotMachineModel->PossibleSolutions = int(words.PossibleSolutions.size());
    // RespinWhenNoSolutions calls this method itself, so without the second check it would start
    // another routine beside the running one.
    if (words.BestSolution.empty() && !_respinning.IsRunning()) {
        _respinning = _routines.Start(RespinWhenNoSolutions());
    }
}

// Replaces the tiles for free until they form a word. After as many attempts as there are reels, the round
// ends. If the end of the round interrupts this, it starts again after an extension.
Routine RaradidGameService::RespinWhenNoSolutions() {
    static constexpr float ReadingSeconds = 0.8f;
    for (size_t respins = 0; !Rules().HasSolutions(); ++respins) {
        // With 7 reels, the eighth check without a solution ends the round, after 7 respins.
        if (respins >= SlotMachineModel->ReelModels.size()) co_return EndRound();
        co_await Until([this] { return SlotMachineModel->IsAtRest(); });
        if (IsPlaying()) MessagingModel->ShowPhrase(PhraseType::IMPOSSIBLE_RACK);
        co_await Seconds(ReadingSeconds);
        // The round may have ended during the waits, and then the board must stay as it is.
        if (!IsPlaying()) co_return;
        Networking().ResetBoard();
        SlotMachineModel->SpinReels();
        UpdateSolutions();
    }
}

void RaradidGameService::TimeoutRound() {
    // Submit refuses a row with an insertion point, so the dragged tile goes back to its reel
    // first. The rest is submitted if CanSubmit allows it.
    SlotMachineModel->DragCancel();
    Submit();
    EndRound();
}

// ---- Boosts ----

// The reels whose front tile has no premium.
static std::vector<Ref<RaradidReelModel>> ReelsWithoutPremium(const RaradidSlotMachineModel& machine) {
    auto plain = machine.ReelModels;
    std::erase_if(plain, [](auto& reel) { return IsPremium(reel->TileAt(0)->Type); });
    return plain;
}

bool RaradidGameService::IsBoostEnabled(BoostType type) const {
    return IsUIInteractable() && SlotMachineModel->IsAtRest() &&
        (type != BoostType::RaradidUpgrade || !ReelsWithoutPremium(*SlotMachineModel).empty());
}

bool RaradidGameService::UseBoost(BoostType type) {
    auto& machine = *SlotMachineModel;
    // The hint is refused before it is spent if the row already holds a correct word with at least
    // the best score.
    const bool isHintUseless = type == BoostType::RaradidHint && WordModel->IsCorrect &&
        WordModel->TotalScore() >= Rules().FindWords().BestSolutionScore;
    if (isHintUseless) {
        MessagingModel->ShowPhrase(PhraseType::HINT_WHEN_WORD_IS_ALREADY_BEST);
        return false;
    }
    // Must be taken before UseBoost: the reels that have a premium afterwards but are in this list
    // are the upgraded ones.
    const auto plainReels = ReelsWithoutPremium(machine);
    if (!Networking().UseBoost(type)) return false;
    if (type == BoostType::RaradidRespin) {
        machine.SpinReels();
        UpdateSolutions();
    } else if (type == BoostType::RaradidUpgrade) {
        std::vector<Ref<RaradidReelModel>> upgraded;
        for (auto& reel : machine.ReelsInReadingOrder()) {
            if (IsPremium(reel->TileAt(0)->Type) && std::ranges::count(plainReels, reel)) {
                upgraded.push_back(reel);
            }
        }
        for (int order = 0; auto& reel : upgraded) reel->SetAnimateState(UPGRADE, order++);
        // The reels have only reported their own changes. This one makes _rowChanges score the
        // word again with the new premiums.
        machine.RaiseChange();
    } else {
        machine.MoveTilesToBoard(Rules().FindWords().BestSolution);
    }
    return true;
}

}
