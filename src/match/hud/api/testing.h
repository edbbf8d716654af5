// For tests: stands in for the service that shows hints during a match, and never shows any.
#pragma once
#include "match/hud/api/hint_service.h"

namespace Lexaro {

struct QuietHints : IHintService {
    bool HintsReady() const override { return false; }
    bool IsRunning() const override { return false; }
    bool DependsOn(const Text& /*trigger*/) const override { return false; }
    bool CanShowOverPopups(const Text& /*trigger*/) const override { return false; }
    void QueueHint(const Text& /*trigger*/, bool /*remove*/) override {}
    bool CheckHint(const Text& /*trigger*/, bool /*ignoreRules*/) override { return false; }
    void DisplayHint(HintRequest) override {}
    bool Stop(bool /*force*/) override { return false; }
    void RefreshHints() override {}
    void TeardownStart() override {}
};

}
