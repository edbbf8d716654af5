// Keeps the server's hints by their triggers. Of those whose elements ask at the same time, the most important one is shown.
#pragma once
#include "base/signal.h"
#include "match/hud/api/hint_service.h"

namespace Harbix {

class HintVM;

class HintService final : public BaseService, public IHintService {
public:
    bool HintsReady() const override { return bool(_hintVM); }
    bool Running() const override { return _running; }
    bool DependsOn(const Text& trigger) const override;
    bool Whitelisted(const Text& trigger) const override;

    void QueueHint(const Text& trigger, bool remove) override;
    bool CheckHint(const Text& trigger, bool ignoreRules) override;
    void DisplayHint(HintRequest request) override;
    bool Stop(bool force) override;

    void Update() override;
    void TeardownStart() override;

private:
    using Hints = std::vector<Ref<DynamicHintConfig>>;  // the highest priority first

    void Init() override;
    void OnStartupComplete();
    Hints GetActiveHints(const Text& trigger, bool ignoreRules) const;

    Hints _configs, _queuedHints;
    Ref<DynamicHintConfig> _current;  // chosen by the last check
    std::optional<std::set<int>> _shownForDebug;  // while every hint may come once, whatever its rule says
    Weak<HintVM> _hintVM;
    bool _running = false;
    Connections _connections;
};

}
