// What both minigames show around their tiles.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/action.h"
#include "framework/mvvm/model_base.h"
#include "rules/board/api/enums/game_locale.h"
#include "social/api/enums/celebrations.h"

namespace Lexaro {

struct ConfigElement;
struct WordCelebrationsConfig;

struct MinigameHeaderModel : ModelBase {
    Text Title;
    GameLocale Locale{};
    Ref<AssetConfig> Background;  // of a themed room
    Action<> OnBack;
};

struct MinigameCountersModel : ModelBase {
    // the clock shows whole seconds, and ends before its last
    static constexpr int TIME_EXTENSION_LAG_MS = 999;

    int TotalScore = 0;
    double RoundLengthMS = 0;             // what a full ring stands for
    std::optional<DateTime> TurnEndTime;  // by the device's clock, while the timer runs
    Action<bool> OnTimerEnded;            // whether the player was there

    void Update(int score);
    void RunTimer(double milliseconds);
    void StopTimer();
};

// The word as far as it has been laid, and what it would bring.
struct MinigameWordModel : ModelBase {
    Text Word;  // as it is shown
    size_t Length = 0;
    int WordScore = 0, LengthBonus = 0;
    int Multiplier = 1;  // of its word premiums together
    bool IsCorrect = false;
    int TotalScore() const { return WordScore + LengthBonus; }

    Signal<Action<>> Scored;  // to be called when its points have reached the counter
    Signal<> Refused;
};

// The words that were found.
struct MinigameWordBankModel : ModelBase {
    std::vector<Text> Words;  // each once, as they are shown
    Text LastSubmittedWord;

    void Add(const Text& word);
};

enum class MessagingState : int32_t { EMPTY = 0, GOOD_PHRASE = 1, NEUTRAL_PHRASE = 2, BAD_PHRASE = 3 };
ENUM_NAMES(MessagingState, EMPTY, GOOD_PHRASE, NEUTRAL_PHRASE, BAD_PHRASE)

// Praise, a rebuke, a nudge. Each change is a phrase to be shown, or none.
class MinigameMessagingModel : public ModelBase {
public:
    using Phrases = OrderedMap<PhraseType, std::vector<Text>>;
    MinigameMessagingModel(
        Phrases phrases, Ref<WordCelebrationsConfig> celebrations, bool hasSubmissionButton);

    MessagingState State{};
    Text Phrase;      // a text's key, or the text
    float Delay = 0;  // seconds

    void ShowPhrase(PhraseType type, float delay = 0);
    // never the same twice running, if its band has another
    void ShowCelebrationPhrase(int score, float delay);
    void ForceHideMessages() { Show(MessagingState::EMPTY, "", 0); }

    // What a player who seems lost is to be told, while there is something.
    std::optional<PhraseType> Nudge;
    void OnPlayerValidAction();
    void OnPlayerSubmission() { Nudge.reset(); }

private:
    void Show(MessagingState state, Text phrase, float delay);

    const Phrases _phrases;
    const Ref<WordCelebrationsConfig> _celebrations;
    const bool _hasSubmissionButton;
    Text _lastCelebrationString;
};

// The countdown before the round.
struct MinigameStartModel : ModelBase {
    double RoundTime = 0;  // milliseconds
    Text Rules, Tip;       // keys
    Ref<AssetConfig> Logo;
    bool IsRejoined = false;
    Action<> OnGo, OnFinished;
    Action<> OnAbandoned;  // instead: the player has been away for longer than the whole round
};

struct MinigameRoundOverModel : ModelBase {
    bool RoundEnding = false, ShowTimesUp = false;
    bool IsShown = false;  // the view is through

    void GameEnding(bool showTimesUp);
    void ContinueRound();
};

}
