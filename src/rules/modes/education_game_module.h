// The coach's part in a game. The coach judges moves that the player asks about, keeps statistics of the
// player's turns, and helps out with the suggested moves when the player uses a boost. Only the first player
// is coached.
#pragma once
#include "rules/modes/coaching.h"
#include "rules/play/game_module.h"

namespace Lexaro {

class EducationGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    void AssessMove(AssessMoveAction& action, bool isPreview);
    void RecordTurn(const Ref<ActionBase>& turn);
    Ref<EducationMoveDto> BestMove() const;  // throws CommonException if the coach has no suggestion
    void UpdateProgress();

    Ref<ClassicLexaroDataParcel> _game;
    Ref<EducationDataParcel> _education;
    EducationMoveContextBuilder _contexts;
    // The board and the player's rack before the turn that is being processed.
    Ref<BoardState> _boardBeforeTurn;
    std::vector<Text> _rackBeforeTurn;
};

}
