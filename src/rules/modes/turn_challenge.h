// Games in which players may doubt the words of the last play. Nothing is looked up before somebody does.
#pragma once
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/game_module.h"

namespace Lexaro {

struct ChallengeWordAction;
struct PlayTilesAction;

// Stands behind the classic rules.
class TurnChallengeGameModule : public BaseGameModule {
public:
    static constexpr int MAX_PLAYED_TURNS_TO_CANCEL_MATCH = 2;

    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    // Throws CommonException for a challenge of something else than a play, and for what may not happen while a game waits for its end.
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<ActionBase> LastAction() const;  // clocks aside
    Ref<ActionBase> ProcessWhileWaiting(const Ref<ActionBase>& action);
    Ref<ActionBase> ProcessPlay(PlayTilesAction& play);
    Ref<ActionBase> ProcessChallenge(const ActionBase& challenge) const;
    Ref<ActionBase> ProcessGameOver(GameOverAction& over) const;
    void Revert(const PlayTilesAction& play);

    bool AreWordsValid(const PlayTilesAction& play) const;
    bool IsOut(int userId) const;  // of tiles, with none left in the bag
    bool IsInviteAccepted() const;
    int Leader(int upcomingUser = 0, int upcomingScore = 0) const;  // 0 when all are equal
    static Ref<ActionBase> End(int winner);

    Ref<ClassicLexaroDataParcel> _game;
    Ref<TurnChallengeDataParcel> _challenge;
    Ref<GameHeaderDataParcel> _header;
    Ref<::Lexaro::DictionaryManager> _dictionary;
};

}
