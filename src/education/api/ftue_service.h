// Runs the tutorials ("FTUE": first-time user experience). Most features use ITriggerService instead, which
// offers each trigger to this service.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

class IFtueService : public virtual IBaseService {
public:
    // Whether only tutorials use this trigger, so that no popup is opened for it.
    virtual bool DependsOn(const Text& trigger) const = 0;
    // Whether the trigger may start a tutorial while a popup is open.
    virtual bool CanStartOverPopups(const Text& trigger) const = 0;
    virtual void AddWhitelisted(const std::vector<Text>& triggers) = 0;
    virtual void SetPaused(bool paused) = 0;  // while paused, triggers have no effect on tutorials
    // Starts the tutorial that has this trigger or this name. If a tutorial is running already, the trigger
    // may lead it to its next step, and the function returns false.
    virtual bool TryStartSequence(const Text& trigger) = 0;
    // Whether the tutorial isn't complete yet and could start now.
    virtual bool IsSequenceAvailable(FtueSequences) const = 0;
    virtual bool IsDisabled(FtueSequences) const = 0;  // also true if there is no such tutorial
    virtual bool IsComplete(const Text& trigger, const Text& sequence) const = 0;

    virtual std::optional<FtueSequences> CurrentSequence() const = 0;
    virtual bool IsGameSequence() const = 0;  // whether the running tutorial plays a game of its own
    virtual bool BlockNavigation() const = 0;
    virtual bool IsBackButtonEnabled() const = 0;
    virtual void NextStep() = 0;
    virtual void CompleteSequence(FtueSequences) = 0;
    // Records a step that a screen has shown by itself, such as a choice at the sign-in gate. `number` counts
    // the steps of the screen, from 0.
    virtual void CompleteStep(
        FtueSequences, const Text& trigger, int number, const Text& step, int ftueId) = 0;
    virtual void StopCurrentSequence() = 0;  // the tutorial isn't complete then, and can start again
    virtual void ToggleQuitFtue() = 0;  // asks whether the player wants to quit the program
};

}
