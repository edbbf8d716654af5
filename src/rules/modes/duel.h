// The rules of duels: both players pay an ante before the game begins, and each turn has a time limit.
#pragma once
#include "rules/play/game_module.h"

namespace Lexaro {

class DuelGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters&) override {
        _rules = GetParcelOrFail<GameRulesDataParcel>(parcels);
    }
    bool BeforeAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<GameRulesDataParcel> _rules;
};

}
