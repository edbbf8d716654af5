#include "education/tutorial/ftue_model.h"

#include "base/unicode.h"

namespace Lexaro {

void FtueScriptStep::Describe(PartFields& f) {
    f.Field("StepType", &FtueScriptStep::StepType);
    f.Field("AnimationType", &FtueScriptStep::AnimationType);
    f.Field("StepName", &FtueScriptStep::StepName);
    f.Field("InstrumentStep", &FtueScriptStep::InstrumentStep);
    f.Field("Delay", &FtueScriptStep::Delay);
    f.Field("ClickToContinue", &FtueScriptStep::ClickToContinue);
    f.Field("DisableTiles", &FtueScriptStep::DisableTiles);
    f.Field("DisableHamburger", &FtueScriptStep::DisableHamburger);
    f.Field("DisableChat", &FtueScriptStep::DisableChat);
    f.Field("DisableGameLedger", &FtueScriptStep::DisableGameLedger);
    f.Field("DisableShuffleRecall", &FtueScriptStep::DisableShuffleRecall);
    f.Field("DisableBackButton", &FtueScriptStep::DisableBackButton);
    f.Field("DisableProfiles", &FtueScriptStep::DisableProfiles);
    f.Field("DisableSubmit", &FtueScriptStep::DisableSubmit);
    f.Field("DisableEOTT", &FtueScriptStep::DisableEOTT);
    f.Field("GameStepType", &FtueScriptStep::GameStepType);
    f.Field("GameStepPlayer", &FtueScriptStep::GameStepPlayer);
    f.Field("Clip", &FtueScriptStep::Clip);
    f.Field("Text", &FtueScriptStep::Text);
    f.Field("TemplateView", &FtueScriptStep::TemplateView);
    f.Field("CharacterTemplate", &FtueScriptStep::CharacterTemplate);
    f.Field("FloatingCharacterPosition", &FtueScriptStep::FloatingCharacterPosition);
    f.Field("Type", &FtueScriptStep::Type);
    f.Field("BubbleTailPosition", &FtueScriptStep::BubbleTailPosition);
    f.Field("BubbleFontSize", &FtueScriptStep::BubbleFontSize);
    f.Field("PointerType", &FtueScriptStep::PointerType);
    f.Field("ShowButtons", &FtueScriptStep::ShowButtons);
    f.Field("OverrideSorting", &FtueScriptStep::OverrideSorting);
    f.Field("SortingOrder", &FtueScriptStep::SortingOrder);
    f.Field("LookupObject", &FtueScriptStep::LookupObject);
    f.Field("Anchor", &FtueScriptStep::Anchor);
    f.Field("Position", &FtueScriptStep::Position);
    f.Field("HighlightNumber", &FtueScriptStep::HighlightNumber);
    f.Field("HighlightShape", &FtueScriptStep::HighlightShape);
    f.Field("Diameter", &FtueScriptStep::Diameter);
    f.Field("HighlightSize", &FtueScriptStep::HighlightSize);
    f.Field("ClearCharacters", &FtueScriptStep::ClearCharacters);
    f.Field("ClearBubbles", &FtueScriptStep::ClearBubbles);
    f.Field("ClearPointers", &FtueScriptStep::ClearPointers);
    f.Field("OverlayVisible", &FtueScriptStep::OverlayVisible);
    f.Field("KillFtue", &FtueScriptStep::KillFtue);
    f.Field("TriggerToContinue", &FtueScriptStep::TriggerToContinue);
    f.Field("TriggersToContinue", &FtueScriptStep::TriggersToContinue);
    f.Field("DynamicTrigger", &FtueScriptStep::DynamicTrigger);
    f.Field("Popup", &FtueScriptStep::Popup);
    f.Field("ScrollTime", &FtueScriptStep::ScrollTime);
    f.Field("EasingType", &FtueScriptStep::EasingType);
    f.Field("ScrollOffset", &FtueScriptStep::ScrollOffset);
    f.Field("AnchorPoint", &FtueScriptStep::AnchorPoint);
}

void FtueSequence::Describe(PartFields& f) {
    f.Field("Version", &FtueSequence::Version);
    f.Field("Steps", &FtueSequence::Steps);
}

void FtueConfiguration::Sequence::Describe(PartFields& f) {
    f.Field("SequenceType", &Sequence::SequenceType);
    f.Field("Config", &Sequence::Config);
    f.Field("EnterTrigger", &Sequence::EnterTrigger);
    f.Field("Disabled", &Sequence::Disabled);
    f.Field("IsGameSequence", &Sequence::IsGameSequence);
    f.Field("CompletedRequiredSequences", &Sequence::CompletedRequiredSequences);
    f.Field("UncompletedRequiredSequences", &Sequence::UncompletedRequiredSequences);
    f.Field("UnlockedRequiredFeatures", &Sequence::UnlockedRequiredFeatures);
    f.Field("MinLevel", &Sequence::MinLevel);
    f.Field("MaxLevel", &Sequence::MaxLevel);
    f.Field("GameMode", &Sequence::GameMode);
}

bool FtueScriptStep::IsReleasedBy(const Base::Text& trigger) const {
    auto isIt = [&](const Base::Text& awaited) { return !awaited.Empty() && EqualIgnoreCase(awaited, trigger); };
    if (StepType != FtueStepType::BLOCKING) return false;
    return TriggersToContinue.empty() ? isIt(TriggerToContinue) : std::ranges::any_of(TriggersToContinue, isIt);
}

bool FtueConfiguration::Sequence::IsGameModeCompatible(bool isStreamline) const {
    return int(GameMode) & int(isStreamline ? GameModeFlag::Streamline : GameModeFlag::Modern);
}

const FtueConfiguration::Sequence* FtueConfiguration::GetSequenceOfType(FtueSequences type) const {
    auto found = std::ranges::find_if(Sequences, [type](auto& entry) { return !entry.Disabled && entry.SequenceType == type; });
    return found == Sequences.end() ? nullptr : &*found;
}

FtueStepEvent FtueModel::EventAt(int step, bool isComplete) const {
    FtueStepEvent event;
    event.SequenceType = Entry.SequenceType;
    event.SequenceTrigger = Entry.EnterTrigger;
    event.Step = step;
    event.IsComplete = isComplete;
    if (step >= 0 && step < std::ssize(Script->Steps)) event.FtueStep = Make<FtueScriptStep>(Script->Steps[size_t(step)]);
    return event;
}

}
