#include "education/tutorial/ftue_model.h"

#include "base/unicode.h"
#include "engine/part_reader.h"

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
    f.Check(&FtueExplanation::CheckText);
}

void FtueExplanation::CheckText() const {
    if (Text.Empty()) throw FormatError("an explanation needs a Text");
}

void FtueSequence::Describe(PartFields& f) {
    PART_FIELDS(f, FtueSequence, Version, IsTip, Steps);
    f.Check(&FtueSequence::CheckSteps);
}

// Finds steps that wait for nothing, and words that vanish at once.
void FtueSequence::CheckSteps() const {
    using enum FtueStepType;
    bool hasButton = false;  // a character that fills the screen has a button that leads on
    bool hasObject = false;  // the tutorial also ends when the highlighted object disappears
    size_t unread = 0;       // the number of the step whose words nobody has had time to read, or 0
    for (size_t i = 0; i < Steps.size(); ++i) {
        auto& step = Steps[i];
        switch (step.StepType) {
            case CHARACTER:
            case BUBBLE:
                hasButton |= step.TemplateView == CharacterType::FULLSCREEN;
                unread = i + 1;
                break;
            case CLEAR: hasButton &= !step.ClearCharacters; break;
            case HIGHLIGHT: hasObject = !step.LookupObject.Empty(); break;
            case BLOCKING: {
                const bool hasTrigger = !step.TriggerToContinue.Empty() || !step.TriggersToContinue.empty();
                const bool hasEnd =
                    step.ClickToContinue || step.KillFtue || hasTrigger || hasButton || hasObject;
                if (!hasEnd) {
                    throw FormatError(Concat("Steps: [", i,
                        "]: nothing ends this step, so the player is stuck. It needs \"ClickToContinue\": true"));
                }
                [[fallthrough]];
            }
            case DELAY:
            case BLOCKING_TILE_MOVE:
            case LEXARO_MOVE: unread = 0; break;
            default: break;
        }
    }
    if (unread > 0) {
        throw FormatError(Concat("Steps: [", unread - 1,
            "]: the tutorial ends at once, so nobody can read this. After it belongs {\"StepType\": "
            "\"BLOCKING\", \"ClickToContinue\": true}"));
    }
}

Ref<FtueSequence> FtueSequence::FromExplanations(const std::vector<FtueExplanation>& explanations) {
    using enum FtueStepType;
    auto script = Make<FtueSequence>();
    script->Version = "1";
    script->IsTip = true;
    auto add = [&](FtueStepType type) -> auto& {
        auto& step = script->Steps.emplace_back();
        step.StepType = type;
        return step;
    };
    add(DELAY).Delay = 0.4f;  // the screen with the first object may still be opening
    for (auto& [object, text, beside] : explanations) {
        auto& highlight = add(HIGHLIGHT);
        highlight.LookupObject = object;
        highlight.HighlightShape = FtueHighlightShape::RECTANGLE;
        if (object.Empty()) highlight.AnimationType = FtueAnimType::OUTRO;
        auto& guide = add(CHARACTER);
        guide.LookupObject = beside.Empty() ? object : beside;
        guide.Text = text;
        guide.Beside = true;
        guide.ShowButtons = true;
        add(BLOCKING).ClickToContinue = true;
    }
    return script;
}

void FtueConfiguration::Sequence::Describe(PartFields& f) {
    PART_FIELDS(f, Sequence, SequenceType, OverPopups, Config, Explains, EnterTrigger, Disabled,
        IsGameSequence, CompletedRequiredSequences, UncompletedRequiredSequences, UnlockedRequiredFeatures,
        MinLevel, MaxLevel, GameMode);
    f.Check(&Sequence::CheckStart);
}

// Finds tutorials that never begin.
void FtueConfiguration::Sequence::CheckStart() const {
    if (Disabled) return;
    auto report = [this](const std::string& fault) {
        throw FormatError(Concat(EnumName(SequenceType), " never begins: ", fault));
    };
    if (!Config.IsValid() && Explains.empty()) report("it needs Explains, or a Config with its file");
    const auto archive = isTextKey && Explains.empty() ? Archive::Named(Config.assetBundleName) : nullptr;
    if (archive && !archive->Load<FtueSequence>(Config.assetName)) {
        report(Concat(Config.assetName, " in its Config is no file with the steps of a tutorial"));
    }
    if (MaxLevel > 0 && MinLevel > MaxLevel) {
        report(Concat("its MinLevel, ", MinLevel, ", is higher than its MaxLevel, ", MaxLevel));
    }
    if (std::ranges::count(CompletedRequiredSequences, SequenceType)) {
        report("it waits for itself in CompletedRequiredSequences");
    }
    for (auto other : CompletedRequiredSequences) {
        if (std::ranges::count(UncompletedRequiredSequences, other)) {
            report(Concat(EnumName(other), " must be completed, and must not be"));
        }
    }
}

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
    return int(GameMode) & int(current);
}

const FtueConfiguration::Sequence* FtueConfiguration::GetSequenceOfType(FtueSequences type) const {
    auto found = std::ranges::find_if(
        Sequences, [type](auto& entry) { return !entry.Disabled && entry.SequenceType == type; });
    return found == Sequences.end() ? nullptr : &*found;
}

FtueStepEvent FtueModel::EventAt(int step, bool isComplete) const {
    FtueStepEvent event;
    event.SequenceType = Entry.SequenceType;
    event.SequenceTrigger = Entry.EnterTrigger;
    event.Step = step;
    event.IsComplete = isComplete;
    if (step >= 0 && step < std::ssize(Script->Steps)) {
        event.FtueStep = Make<FtueScriptStep>(Script->Steps[size_t(step)]);
    }
    return event;
}

}
