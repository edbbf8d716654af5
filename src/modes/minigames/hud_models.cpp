/*
 * Changes the state that the views around the tiles display. Methods that affect the display set
 * their fields first and then raise one change, so that a view sees them together. Nudge changes
 * silently, because the messaging view reads it on each tick.
 */
#include "modes/minigames/hud_models.h"

#include "engine/random.h"
#include "platform/foundation/clock.h"
#include "social/api/records/celebrations.h"

namespace Lexaro {

void MinigameCountersModel::Update(int score) {
    TotalScore = score;
    RaiseChange();
}

void MinigameCountersModel::StartTimer(double milliseconds) {
    RoundLengthMS = milliseconds;
    // The clock ends below one second, which the added 999 ms offsets: for 60000 ms the deadline
    // is 60.999 seconds away, and the clock ends after about 60.
    TurnEndTime = Clock::Instance()->DeviceTime().AddMilliseconds(milliseconds + TIME_EXTENSION_LAG_MS);
    RaiseChange();
}

void MinigameCountersModel::StopTimer() {
    TurnEndTime.reset();
    RaiseChange();
}

void MinigameWordBankModel::Add(const Text& word) {
    if (!std::ranges::count(Words, word)) Words.push_back(word);
    LastSubmittedWord = word;
    RaiseChange();
}

// ---- Phrases ----

static const Text& PickPhrase(const std::vector<Text>& phrases) {
    // The list must not be empty, which both callers check first.
    return phrases[size_t(Engine::Random::Range(0, int(phrases.size())))];
}

MinigameMessagingModel::MinigameMessagingModel(
    Phrases phrases, Ref<WordCelebrationsConfig> celebrations, bool hasSubmissionButton)
    : _phrases(std::move(phrases)),
      _celebrations(std::move(celebrations)),
      _hasSubmissionButton(hasSubmissionButton) {}

void MinigameMessagingModel::ShowMessage(MessagingState state, Text phrase, float delay) {
    State = state;
    Phrase = std::move(phrase);
    Delay = delay;
    RaiseChange();
}

void MinigameMessagingModel::ShowPhrase(PhraseType type, float delay) {
    using enum PhraseType;
    const auto phrases = _phrases.Get(type);
    if (phrases.empty()) return;
    MessagingState state = MessagingState::NEUTRAL_PHRASE;
    if (type == INVALID || type == DUPLICATE) {
        state = MessagingState::BAD_PHRASE;
    } else if (type == HINT_WHEN_WORD_IS_ALREADY_BEST) {
        state = MessagingState::GOOD_PHRASE;
    }
    ShowMessage(state, PickPhrase(phrases), delay);
}

void MinigameMessagingModel::ShowCelebrationPhrase(int score, float delay) {
    if (!_celebrations) return;
    for (auto& scoreRange : _celebrations->Configuration) {
        // A missing minimum counts as 0. A missing maximum excludes nothing, since the score is
        // then compared with itself.
        if (score < scoreRange->ScoreRangeMin.value_or(0) ||
            score > scoreRange->ScoreRangeMax.value_or(score)) {
            continue;
        }
        if (scoreRange->Phrases.empty()) return;
        auto others = scoreRange->Phrases;
        // With phrases A and B and A shown last, only B can be drawn. If A is the only phrase,
        // nothing is left and A is shown again.
        std::erase(others, _lastCelebrationString);
        if (!others.empty()) _lastCelebrationString = PickPhrase(others);
        return ShowMessage(MessagingState::GOOD_PHRASE, _lastCelebrationString, delay);
    }
}

void MinigameMessagingModel::OnPlayerValidAction() {
    if (Nudge == PhraseType::INACTIVE_PLAYER) {
        Nudge = _hasSubmissionButton ? std::optional(PhraseType::NO_SUBMISSION) : std::nullopt;
    }
}

// ---- The end ----

void MinigameRoundOverModel::GameEnding(bool showTimesUp) {
    RoundEnding = true;
    ShowTimesUp = showTimesUp;
    // RunEnding waits for this flag, so it must not keep its value from an earlier announcement.
    IsShown = false;
    RaiseChange();
}

void MinigameRoundOverModel::ContinueRound() {
    RoundEnding = false;
    RaiseChange();
}

}
