// The base of the minigames' services. It runs a round against the clock: preparation, countdown, play,
// extension and summary. A derived class adds the tiles and what happens to them. A service runs one round at
// a time, and makes new models for each.
#pragma once
#include "base/awaited.h"
#include "base/routine.h"
#include "framework/shell/api/triggers.h"
#include "modes/api/minigame_boost_model.h"
#include "modes/api/minigame_services.h"
#include "modes/minigames/hud_models.h"
#include "modes/minigames/networking_service.h"

namespace Lexaro {

class IPremiumTileCollection;
struct LexaroArenaModel;

class MinigameGameService : public BaseService, public virtual IMinigameService, public Tracked {
public:
    enum class Phase { NONE, ROUND_START, PLAYING, ROUND_ENDING };

    void InitFromDTO(const Ref<GameDetailDto>& game, const Ref<DictionaryManager>& dictionary) override;
    void BeginCreateRoom();  // raises GameReset when the models are ready
    // The player leaves the screen, but can rejoin an unfinished round until its time is up.
    void Leave();

    Signal<> GameReset;
    Signal<> LetterRefused;  // the tiles can't spell what the player has typed
    Ref<LexaroArenaModel> ArenaModel;  // null if the room isn't known
    Ref<MinigameHeaderModel> HeaderModel;
    Ref<MinigameCountersModel> CountersModel;
    Ref<MinigameWordModel> WordModel;
    Ref<MinigameWordBankModel> WordBankModel;
    Ref<MinigameMessagingModel> MessagingModel;
    Ref<MinigameStartModel> StartModel;
    Ref<MinigameRoundOverModel> RoundOverModel;
    std::vector<Ref<MinigameBoostModel>> Boosts;
    virtual Ref<Object> PlayModel() const = 0;  // the model of the tiles

    Phase CurrentPhase() const { return _phase; }
    bool IsPlaying() const { return _phase == Phase::PLAYING; }
    MinigameNetworkingService& Networking() const { return *_networking; }
    Text ToDisplayedLetters(const Text& letters) const;  // in the spelling that the player reads

    virtual bool IsBoostEnabled(BoostType type) const = 0;
    virtual bool UseBoost(BoostType type) = 0;  // returns false if the boost had no effect
    void Forfeit();

protected:
    struct GameTraits {
        const char* Name;  // part of the keys of the game's texts
        const Trigger& EnteredTrigger;
        const char* Archive;
        const char* Title;
        const char* BoostStorefront;
        bool HasSubmissionButton;
    };
    // What this class takes from the rules of the game.
    struct RoundSettings {
        Ref<BonusPointsConfiguration> Bonuses;
        MinigameMessagingModel::Phrases Phrases;
        Ref<WordCelebrationsConfig> Celebrations;
        std::vector<Text> SubmittedWords;
        int TotalScore;
    };
    explicit MinigameGameService(GameTraits traits) : _traits(traits) {}

    // ---- The course of a round, in this order ----
    // Creates the models of the tiles, which stay hidden during the countdown.
    virtual RoundSettings CreateTiles() = 0;
    // The countdown has reached "Go!", so the tiles appear.
    virtual void ShowTiles() = 0;
    virtual void OnPlaying() = 0;  // called after the countdown, and after an extension
    // The time is up. The game must call EndRound, but it may first let the player finish a word.
    virtual void TimeoutRound() = 0;
    // Called after EndRound or Forfeit. If the player then buys an extension, OnPlaying follows.
    virtual void OnRoundEnding() = 0;
    // The round is over, and won't be extended.
    virtual void OnGameClosing() {}

    void ShowWord(const IPremiumTileCollection& tiles, const std::vector<int>& indices);
    // Plays the word that ShowWord has shown. Returns false if it isn't valid.
    bool SubmitWord(const std::vector<int>& indices);
    void EndRound();

    Routines _routines;  // stopped when the player leaves the round

private:
    Routine RunPreparation();
    void CreateModels();
    void CreateBoosts();
    void CreateStartModel(bool hasPlayedWords);
    void StartRound();
    void OnAnimatePipsEnds(int totalScore);
    void OnBackButtonPressed();
    Routine RunEnding(bool isForfeit);
    Routine ShowSummary(Awaited<Ref<ResponseOf<GameDetailDto>>> serverAnswer);
    Routine FindRoom();

    const GameTraits _traits;
    Ref<MinigameNetworkingService> _networking;
    Ref<BonusPointsConfiguration> _bonuses;
    Phase _phase = Phase::NONE;
    RoutineHandle _endingRoutine;
    bool _canOfferExtension = false;  // the time has run out while the player was there
};

}
