// Keeps the hints that the server's data rules define. When several elements on the screen ask for their
// hints at the same time, only the hint with the highest priority is shown.
#pragma once
#include "base/signal.h"
#include "match/hud/api/hint_service.h"

namespace Harbix {

class HintVM;

class HintService final : public BaseService, public IHintService {
public:
    bool HintsReady() const override { return bool(_hintVM); }
    bool IsRunning() const override { return _isRunning; }
    bool DependsOn(const Text& trigger) const override;
    bool CanShowOverPopups(const Text& trigger) const override;

    void QueueHint(const Text& trigger, bool remove) override;
    bool CheckHint(const Text& trigger, bool ignoreRules) override;
    void DisplayHint(HintRequest request) override;
    bool Stop(bool force) override;

    void RefreshHints() override;
    void TeardownStart() override;

private:
    using Hints = std::vector<Ref<DynamicHintConfig>>;  // sorted by priority, highest first

    void Init() override;
    void OnStartupComplete();
    Hints GetActiveHints(const Text& trigger, bool ignoreRules) const;

    Hints _configs, _queuedHints;
    Ref<DynamicHintConfig> _chosenHint;  // chosen by the last check
    // Set while debugging. Each hint is then shown once, whatever its rule says. Holds the
    // FeatureIds already shown.
    std::optional<std::set<int>> _hintsShownForDebug;
    Weak<HintVM> _hintVM;
    bool _isRunning = false;
};

}
