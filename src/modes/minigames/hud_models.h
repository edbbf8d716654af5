// The models of what both minigames show around their tiles.
#pragma once
#include "base/date_time.h"
#include "base/ordered_map.h"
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
    Ref<AssetConfig> Background;  // null unless the room has its own
    Action<> OnBack;
};

struct MinigameCountersModel : ModelBase {
    // The clock ends as soon as it has less than a second left, so it gets this much more time.
    static constexpr int TIME_EXTENSION_LAG_MS = 999;

    int TotalScore = 0;
    double RoundLengthMS = 0;             // the time for which the ring around the clock is full
    std::optional<DateTime> TurnEndTime;  // in device time; empty while the timer is stopped
    Action<bool> OnTimerEnded;            // false if the time ran out while the application was paused

    void Update(int score);
    void StartTimer(double milliseconds);
    void StopTimer();
};

// The word that the player is forming, and the points that it would score.
struct MinigameWordModel : ModelBase {
    Text Letters;  // as the rules spell the word
    Text Word;     // in the spelling that the player reads
    size_t Length = 0;
    int WordScore = 0, LengthBonus = 0;
    int Multiplier = 1;  // the product of the word premiums
    bool IsCorrect = false;
    int TotalScore() const { return WordScore + LengthBonus; }

    // The word has been played. The view calls the action when the points have reached the total score.
    Signal<Action<>> Scored;
    Signal<> Refused;
};

// The words that the player has found in this round.
struct MinigameWordBankModel : ModelBase {
    std::vector<Text> Words;  // each word once, in the spelling that the player reads
    Text LastSubmittedWord;

    void Add(const Text& word);
};

enum class MessagingState : int32_t { EMPTY = 0, GOOD_PHRASE = 1, NEUTRAL_PHRASE = 2, BAD_PHRASE = 3 };
ENUM_NAMES(MessagingState, EMPTY, GOOD_PHRASE, NEUTRAL_PHRASE, BAD_PHRASE)

// The short messages that praise, correct or advise the player. With each change, the view shows the new
// phrase, or nothing if the state is EMPTY.
class MinigameMessagingModel : public ModelBase {
public:
    using Phrases = OrderedMap<PhraseType, std::vector<Text>>;
    MinigameMessagingModel(
        Phrases phrases, Ref<WordCelebrationsConfig> celebrations, bool hasSubmissionButton);

    MessagingState State{};
    Text Phrase;      // the key of a text, or the text itself
    float Delay = 0;  // seconds

    void ShowPhrase(PhraseType type, float delay = 0);
    // Draws a phrase for this score. If there are several, it isn't the same as last time.
    void ShowCelebrationPhrase(int score, float delay);
    void ForceHideMessages() { ShowMessage(MessagingState::EMPTY, "", 0); }

    // Advice for a player who doesn't seem to know what to do. The view shows it after a few seconds.
    std::optional<PhraseType> Nudge;
    void OnPlayerValidAction();
    void OnPlayerSubmission() { Nudge.reset(); }

private:
    void ShowMessage(MessagingState state, Text phrase, float delay);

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
    Action<> OnGo;         // the countdown has reached "Go!", and the tiles should appear
    Action<> OnFinished;   // the player can begin
    Action<> OnAbandoned;  // called instead if the player was away for longer than the whole round
};

// The announcement that the time is up.
struct MinigameRoundOverModel : ModelBase {
    bool RoundEnding = false, ShowTimesUp = false;
    bool IsShown = false;  // set by the view at the end of its animation

    void GameEnding(bool showTimesUp);
    void ContinueRound();
};

}
