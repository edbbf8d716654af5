// Offers each trigger to the tutorials, then to the server's content and then to the hints.
#pragma once
#include "education/api/ftue_service.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/trigger_service.h"
#include "match/hud/api/hint_service.h"
#include "metagame/liveops/rule_manager.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

struct ContentOfPlayer {
    ServiceState _state = ServiceState::REQUESTING;
    std::optional<DynamicContentRuleManager> _manager;  // set while a player is signed in
    std::vector<Text> _currentTriggers;
    // How many popups were open right after the server's content opened one. Returns to 0 when fewer are
    // open; until then, hints are held back.
    int _dynamicPopupCount = 0;
};

class TriggerService final : public BaseService,
                             OfPlayer<ContentOfPlayer>,
                             public ITriggerService,
                             public Tracked {
public:
    TriggerService();

    ServiceState State() const override { return _state; }
    bool CheckTriggers(const std::vector<Text>& triggers, Answer<bool> callback, bool allowDynamic,
        bool ignoreRules) override;
    std::vector<Text> CurrentTriggers() const override { return _currentTriggers; }
    bool HasContentFor(const Text& trigger) const override;
    bool DynamicLinkToID(int featureId) override { return _manager && _manager->LaunchPopupById(featureId); }
    void PollForUpdates() override;

    bool HintsReady() const override { return _hints->HintsReady(); }
    bool HintRunning() const override { return _hints->IsRunning(); }
    void HintQueueToggle(const Text& trigger, bool remove) override { _hints->QueueHint(trigger, remove); }
    bool HintDisplay(HintRequest&& request) override;
    void HintClose(bool force, bool raiseEvent) override;

    bool FtueRunning() const override { return _ftue->CurrentSequence().has_value(); }
    bool FtueGameRunning() const override { return _ftue->IsGameSequence(); }
    bool FtueCheckSequenceRunning(FtueSequences sequence) const override {
        return _ftue->CurrentSequence() == sequence;
    }
    bool IsFtueBlockingNavigation() const override { return _ftue->BlockNavigation(); }
    bool FtueBackEnabled() const override { return _ftue->IsBackButtonEnabled(); }
    void FtueNextStep() override { _ftue->NextStep(); }
    void FtueCompleteSequence(FtueSequences sequence) override { _ftue->CompleteSequence(sequence); }
    void FtueTryCompleteStep(
        FtueSequences sequence, const Text& triggerSuffix, const Text& step, int ftueId) override;
    void FtueStopCurrentSequence() override;
    void FtueQuitToggle() override { _ftue->ToggleQuitFtue(); }

private:
    void Init() override;

    // Each of these returns whether it has taken one of the triggers. `isCovered` means that a popup or a
    // panel is in the way.
    bool OfferToTutorials(const std::vector<Text>& triggers, bool isCovered);
    bool OfferToContent(const std::vector<Text>& triggers, const Ref<Answer<bool>>& onShown);
    bool OfferToHints(const std::vector<Text>& triggers, bool isCovered, bool ignoreRules);

    Service<IHintService> _hints;
    Service<IFtueService> _ftue;
    Connections _lasting;
    bool _isBoardCovered = false;  // by the match's menu or another panel
};

}
