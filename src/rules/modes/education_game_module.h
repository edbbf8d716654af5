// The coach in a game: judges moves before they are made, counts how good those were that were made, and helps out with the
// moves that it has in mind. Only the first player is coached.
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
    void Assess(AssessMoveAction& action, bool isPreview) const;
    void Record(const Ref<ActionBase>& turn) const;
    Ref<EducationMoveDto> BestMove() const;  // throws CommonException when there is none
    void UpdateProgress() const;

    Ref<ClassicLexaroDataParcel> _classic;
    Ref<EducationDataParcel> _education;
    EducationMoveContextBuilder _contexts;
    Ref<BoardState> _board;  // before the turn that is being made
    std::vector<Text> _rack;
};

}
