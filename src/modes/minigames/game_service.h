// The course of a minigame: prepared, counted in, played against the clock, extended perhaps, closed and summed up. A game says
// what its tiles are and what happens to them. It serves one round at a time, and makes all models anew for each.
#pragma once
#include "base/awaited.h"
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
    void BeginCreateRoom();  // ends in GameReset
    void Leave();  // a round that is not closed can be rejoined while its time runs

    Signal<> GameReset;
    Signal<> LetterRefused;  // it was typed, but no tile has it
    Ref<LexaroArenaModel> ArenaModel;  // null when the room is not known
    Ref<MinigameHeaderModel> HeaderModel;
    Ref<MinigameCountersModel> CountersModel;
    Ref<MinigameWordModel> WordModel;
    Ref<MinigameWordBankModel> WordBankModel;
    Ref<MinigameMessagingModel> MessagingModel;
    Ref<MinigameStartModel> StartModel;
    Ref<MinigameRoundOverModel> RoundOverModel;
    std::vector<Ref<MinigameBoostModel>> Boosts;
    virtual Ref<Object> PlayModel() const = 0;  // the tiles

    Phase CurrentPhase() const { return _phase; }
    bool IsPlaying() const { return _phase == Phase::PLAYING; }
    MinigameNetworkingService& Networking() const { return *_networking; }
    Text AsShown(const Text& letters) const;

    virtual bool IsBoostEnabled(BoostType type) const = 0;
    virtual bool UseBoost(BoostType type) = 0;
    void Forfeit();

protected:
    struct Kind {
        const char* Name;  // in the keys of its texts
        const Trigger& Entered;
        const char* Archive;
        const char* Title;
        const char* BoostStorefront;
        bool HasSubmissionButton;
    };
    // What the rules of both games have.
    struct Settings {
        Ref<BonusPointsConfiguration> Bonuses;
        MinigameMessagingModel::Phrases Phrases;
        Ref<WordCelebrationsConfig> Celebrations;
        std::vector<Text> SubmittedWords;
        int TotalScore;
    };
    explicit MinigameGameService(Kind kind) : _kind(kind) {}

    virtual Settings CreateTiles() = 0;
    virtual void EnterTiles() = 0;
    virtual void OnPlaying() = 0;  // after the countdown, and after an extension
    virtual void TimeoutRound() = 0;  // ends in EndRound: a game may have a last word first
    virtual void OnRoundEnding() = 0;
    virtual void OnGameClosing() {}

    void ShowWord(const IPremiumTileCollection& tiles, const std::vector<int>& indices);
    // the one that is shown, with all that is said about it
    bool SubmitWord(const std::vector<int>& indices);
    void EndRound();

    Routines _routines;  // they end with the round

private:
    Routine Prepare();
    void CreateModels();
    void StartRound();
    void OnAnimatePipsEnds(int totalScore);
    void OnBackButtonPressed();
    Routine Ending(bool isForfeit);
    Routine ShowSummary(Awaited<Ref<ResponseOf<GameDetailDto>>> posted);
    Routine FindRoom();

    const Kind _kind;
    Ref<MinigameNetworkingService> _networking;
    Ref<BonusPointsConfiguration> _bonuses;
    Phase _phase = Phase::NONE;
    RoutineHandle _ending;
    bool _tryExtendRound = false;
};

}
