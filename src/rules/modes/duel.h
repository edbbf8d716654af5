// Duels: each player stakes an ante before play begins, and has a clock for each turn.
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
