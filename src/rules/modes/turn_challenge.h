// Games in which a player can challenge the words of the opponent's last play. Apart from the last play of
// the game, words are checked only when they are challenged.
#pragma once
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ChallengeWordAction;
struct PlayTilesAction;

// Must come after the module of the classic rules.
class TurnChallengeGameModule : public BaseGameModule {
public:
    static constexpr int MAX_PLAYED_TURNS_TO_CANCEL_MATCH = 2;

    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException if the challenged turn was no play, or if the action isn't allowed while the
    // game waits for its end.
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<ActionBase> LastAction() const;  // without actions of the clocks
    Ref<ActionBase> ProcessWhileWaiting(const Ref<ActionBase>& action);
    Ref<ActionBase> ProcessPlay(PlayTilesAction& play);
    Ref<ActionBase> ProcessChallenge(const ActionBase& challenge) const;
    Ref<ActionBase> ProcessGameOver(GameOverAction& over) const;
    void RevertPlay(const PlayTilesAction& play);

    bool AreWordsValid(const PlayTilesAction& play) const;
    bool HasRunOutOfTiles(int userId) const;  // whether the player and the bag have no tiles left
    bool IsInviteAccepted() const;
    // Returns 0 if all players have the same score. `upcomingScore` isn't among the stored actions yet.
    int FindLeader(int upcomingUserId = 0, int upcomingScore = 0) const;
    static Ref<ActionBase> MakeGameOver(int winnerId);

    Ref<ClassicLexaroDataParcel> _game;
    Ref<TurnChallengeDataParcel> _challenge;
    Ref<GameHeaderDataParcel> _header;
    Ref<::Lexaro::DictionaryManager> _dictionary;
};

}
