/*
 * Describes the fields of the tutorial data, turns short explanations into full scripts, and
 * answers what the data can answer alone: which triggers release a step, which game modes an entry
 * fits, and which event reports a step. A script built by FromExplanations has the same form as a
 * loaded one, so a model can hold either. FtueConfiguration and FtueModel only read their
 * sequences and steps here, and EventAt hands out a copy of a step.
 */
#include "education/tutorial/ftue_model.h"

#include "base/unicode.h"

namespace Lexaro {

void FtueScriptStep::Describe(PartFields& f) {
    PART_FIELDS(f, FtueScriptStep, StepType, AnimationType, StepName, InstrumentStep, Delay, ClickToContinue,
        DisableTiles, DisableHamburger, DisableChat, DisableGameLedger, DisableShuffleRecall,
        DisableBackButton, DisableProfiles, DisableSubmit, DisableEOTT, GameStepType, GameStepPlayer, Clip,
        Text, TemplateView, CharacterTemplate, FloatingCharacterPosition, Type, BubbleTailPosition,
        BubbleFontSize, PointerType, ShowButtons, OverrideSorting, SortingOrder, LookupObject, Anchor,
        Position);
    PART_FIELDS(f, FtueScriptStep, HighlightNumber, HighlightShape, Diameter, HighlightSize, ClearCharacters,
        ClearBubbles, ClearPointers, OverlayVisible, KillFtue, TriggerToContinue, TriggersToContinue,
        DynamicTrigger, Popup, ScrollTime, EasingType, ScrollOffset, AnchorPoint, Beside);
}

void FtueExplanation::Describe(PartFields& f) {
    PART_FIELDS(f, FtueExplanation, Object, Text, Beside);
}

void FtueSequence::Describe(PartFields& f) {
    PART_FIELDS(f, FtueSequence, Version, IsTip, Steps);
}

Ref<FtueSequence> FtueSequence::FromExplanations(const std::vector<FtueExplanation>& explanations) {
    using enum FtueStepType;
    auto script = Make<FtueSequence>();
    script->Version = "1";
    script->IsTip = true;
    // The returned reference points into Steps and may dangle after the next add, so each step
    // must be filled in completely before another is added.
    auto add = [&](FtueStepType type) -> auto& {
        auto& step = script->Steps.emplace_back();
        step.StepType = type;
        return step;
    };
    add(DELAY).Delay = 0.4f;  // the screen with the first object may still be opening
    // Each explanation becomes three steps: frame, words, wait. Two explanations therefore give 1
    // + 2 * 3 = 7 steps, with the delay first.
    for (auto& [object, text, beside] : explanations) {
        auto& highlight = add(HIGHLIGHT);
        highlight.LookupObject = object;
        highlight.HighlightShape = FtueHighlightShape::RECTANGLE;
        // There is nothing to frame, so the highlight step asks for the closing animation.
        if (object.Empty()) highlight.AnimationType = FtueAnimType::OUTRO;
        auto& guide = add(CHARACTER);
        guide.LookupObject = beside.Empty() ? object : beside;
        guide.Text = text;
        guide.Beside = true;
        guide.ShowButtons = true;
        // Holds the script until the player clicks; without this step the next explanation would
        // follow at once.
        add(BLOCKING).ClickToContinue = true;
    }
    return script;
}

void FtueConfiguration::Sequence::Describe(PartFields& f) {
    PART_FIELDS(f, Sequence, SequenceType, OverPopups, Config, Explains, EnterTrigger, Disabled,
        IsGameSequence, CompletedRequiredSequences, UncompletedRequiredSequences, UnlockedRequiredFeatures,
        MinLevel, MaxLevel, GameMode);
}

// Case doesn't matter, and an awaited trigger that is empty matches nothing, not even an empty
// trigger. With TriggerToContinue "C" and TriggersToContinue {"A", "B"}, "b" releases the step but
// "C" doesn't.
bool FtueScriptStep::IsReleasedBy(const Base::Text& trigger) const {
    auto matches = [&](const Base::Text& awaited) {
        return !awaited.Empty() && EqualIgnoreCase(awaited, trigger);
    };
    if (StepType != FtueStepType::BLOCKING) return false;
    if (TriggersToContinue.empty()) return matches(TriggerToContinue);
    return std::ranges::any_of(TriggersToContinue, matches);
}

bool FtueConfiguration::Sequence::IsGameModeCompatible(bool isStreamline) const {
    const auto current = isStreamline ? GameModeFlag::Streamline : GameModeFlag::Modern;
    // The modes are bits: Both is 3, and 3 & 2 = 2 lets it play in a streamline game, while Modern
    // gives 1 & 2 = 0.
    return int(GameMode) & int(current);
}

const FtueConfiguration::Sequence* FtueConfiguration::GetSequenceOfType(FtueSequences type) const {
    auto found = std::ranges::find_if(
        Sequences, [type](auto& entry) { return !entry.Disabled && entry.SequenceType == type; });
    // The pointer leads into Sequences, so it must not outlive the configuration or a change of
    // that list.
    return found == Sequences.end() ? nullptr : &*found;
}

FtueStepEvent FtueModel::EventAt(int step, bool isComplete) const {
    FtueStepEvent event;
    event.SequenceType = Entry.SequenceType;
    event.SequenceTrigger = Entry.EnterTrigger;
    event.Step = step;
    event.IsComplete = isComplete;
    // Callers may pass a number outside the script, such as -1 for the end of the whole tutorial.
    // The event then carries no step.
    if (step >= 0 && step < std::ssize(Script->Steps)) {
        event.FtueStep = Make<FtueScriptStep>(Script->Steps[size_t(step)]);
    }
    return event;
}

}
