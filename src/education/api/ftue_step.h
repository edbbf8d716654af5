// The part of a tutorial's step that other screens react to. FtueScriptStep has the rest.
#pragma once
#include "education/api/enums/ftue_sequences.h"
#include "framework/mvvm/singleton_event.h"
#include "match/core/api/enums/turns.h"

namespace Lexaro {

enum class FtueStepType : int32_t {
    CHARACTER,
    BUBBLE,
    DELAY,
    BLOCKING,
    CLEAR,
    ANIMATION_WAIT,
    LEXARO_DISABLE,
    BLOCKING_TILE_MOVE,
    POINTER,
    DYNAMIC_CONTENT,
    LEXARO_MOVE,
    HIGHLIGHT,
    SORT_ORDER,
    OVERLAY,
    LEXARO_GAME,
    POPUP,
    SCROLL_TO_ITEM,
    CAROUSEL_SCROLL_TO_ITEM,
    PAUSE_CAROUSEL_LOADING,
    UNPAUSE_CAROUSEL_LOADING,
    LOAD_POOLING_LIST_ELEMENTS,
    RETURN_IF_OBJECT_NOT_FOUND,
};
enum class FtueAnimType : int32_t { INTRO, IDLE, OUTRO };
enum class FtueGameStepType : int32_t { SETUP, PLAY, FREEPLAY };

struct FtueStep : Object {
    explicit FtueStep(FtueStepType type) : StepType(type) {}

    FtueStepType StepType;
    FtueAnimType AnimationType{};
    Text StepName;
    bool InstrumentStep = false;  // the step is reported to analytics
    float Delay = 0;
    bool ClickToContinue = false;

    // What the player can't use on the board meanwhile.
    bool DisableTiles = false, DisableHamburger = false, DisableChat = false, DisableGameLedger = false,
         DisableShuffleRecall = false, DisableBackButton = false, DisableProfiles = false,
         DisableSubmit = false, DisableEOTT = false;
    FtueGameStepType GameStepType{};
    CurrentPlayer GameStepPlayer{};
};

// Raised before a step is shown. Handlers may still change the step.
struct FtueStepEvent : SingletonEvent<FtueStepEvent> {
    Ref<::Lexaro::FtueStep> FtueStep;
    FtueSequences SequenceType = FtueSequences::NONE;
    // The tutorial's EnterTrigger, even if it is empty. Completed tutorials are stored under it.
    Text SequenceTrigger{};
    int Step = 0;  // −1 if CompleteSequence has ended the tutorial
    bool IsComplete = false;
    int FteId = 101;
};

}
