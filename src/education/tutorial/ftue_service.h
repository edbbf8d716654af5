// Decides which tutorial a trigger starts, creates its view, and records in the player's event data which
// tutorials are complete. "FTUE" stands for first-time user experience.
#pragma once
#include "education/api/ftue_service.h"
#include "education/tutorial/ftue_vm.h"
#include "framework/mvvm/of_player.h"

namespace Lexaro {

struct TutorialsOfPlayer {
    Ref<FtueConfiguration> _ftueConfig;
    std::vector<Ref<FtueModel>> _ftueModels;  // those that weren't complete at the start
    bool _isCoveredByPopup = false;  // by a popup that hides the tutorial
    bool _isBoardCovered = false;  // by the match's menu or another panel
    std::optional<DateTime> _lastReportTime;  // when the last step was reported to analytics
};

class FtueService : public BaseService, OfPlayer<TutorialsOfPlayer>, public IFtueService, public Tracked {
public:
    FtueService();

    bool DependsOn(const Text& trigger) const override;
    bool CanStartOverPopups(const Text& trigger) const override;
    void AddWhitelisted(const std::vector<Text>& triggers) override {
        _triggersOverPopups.insert(triggers.begin(), triggers.end());
    }
    void SetPaused(bool paused) override { _isPaused = paused; }

    bool TryStartSequence(const Text& trigger) override;
    bool IsComplete(const Text& trigger, const Text& sequence) const override;

    std::optional<FtueSequences> CurrentSequence() const override;
    bool IsGameSequence() const override { return IsRunning() && _currentFtue->Entry.IsGameSequence; }
    bool BlockNavigation() const override { return IsRunning() && (!_ftueVM || _ftueVM->BlocksNavigation()); }
    bool IsBackButtonEnabled() const override;
    FtueVM* View() const { return _ftueVM.Get(); }

    void NextStep() override;
    void CompleteSequence(FtueSequences sequence) override;
    void CompleteStep(
        FtueSequences sequence, const Text& trigger, int number, const Text& step, int ftueId) override;
    void StopCurrentSequence() override;
    void ToggleQuitFtue() override;
    bool IsSequenceAvailable(FtueSequences sequence) const override;
    bool IsDisabled(FtueSequences sequence) const override;

protected:
    void Init() override;

private:
    using Entry = FtueConfiguration::Sequence;

    void LoadTutorial(const Entry& entry, Function<void(Ref<FtueModel>)> loaded);
    void AddCommands();

    bool IsRunning() const { return _currentFtue && _currentFtue->Running(); }
    bool IsComplete(const Entry& entry) const {
        return IsComplete(entry.EnterTrigger, EnumName(entry.SequenceType));
    }
    bool IsEligible(const Entry& entry) const;
    void StartSequence(Ref<FtueModel> model);
    Routine HideUntilTouch();
    bool MayCoverPopups(const Entry& entry) const;
    bool ExplainsPage() const;
    bool IsCovered() const { return _isCoveredByPopup || _isBoardCovered; }
    void RecordStep(const FtueStepEvent& event);

    Ref<FtueModel> _currentFtue;
    Weak<FtueVM> _ftueVM;
    std::set<Text> _triggersOverPopups;  // further triggers that may start a tutorial while a popup is open
    bool _isPaused = false;
    Connection _viewCreation;
    Connections _lasting;
    Routines _hiding;
};

}
