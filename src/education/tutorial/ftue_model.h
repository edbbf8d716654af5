// The data of the tutorials (content/archives/ftue/data): which there are, when they begin, and their steps.
#pragma once
#include "education/api/ftue_step.h"
#include "engine/clip.h"
#include "engine/template.h"
#include "framework/assets/api/asset_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/auto_scroll.h"
#include "framework/mvvm/model_base.h"
#include "metagame/api/feature_locks.h"

namespace Lexaro {

ENUM_NAMES(FtueStepType, CHARACTER, BUBBLE, DELAY, BLOCKING, CLEAR, ANIMATION_WAIT, LEXARO_DISABLE,
    BLOCKING_TILE_MOVE, POINTER, DYNAMIC_CONTENT, LEXARO_MOVE, HIGHLIGHT, SORT_ORDER, OVERLAY, LEXARO_GAME,
    POPUP, SCROLL_TO_ITEM, CAROUSEL_SCROLL_TO_ITEM, PAUSE_CAROUSEL_LOADING, UNPAUSE_CAROUSEL_LOADING,
    LOAD_POOLING_LIST_ELEMENTS, RETURN_IF_OBJECT_NOT_FOUND)
ENUM_NAMES(FtueAnimType, INTRO, IDLE, OUTRO)
ENUM_NAMES(FtueGameStepType, SETUP, PLAY, FREEPLAY)

enum class GameModeFlag : int32_t { Modern = 1, Streamline = 2, Both = 3 };
ENUM_NAMES(GameModeFlag, Modern, Streamline, Both)
enum class FtueHighlightShape : int32_t { CIRCLE, RECTANGLE };
ENUM_NAMES(FtueHighlightShape, CIRCLE, RECTANGLE)
enum class CharacterType : int32_t { FLOATING, FULLSCREEN };
ENUM_NAMES(CharacterType, FLOATING, FULLSCREEN)
enum class BubbleType : int32_t { Small, SmallVertical, Ledger };
ENUM_NAMES(BubbleType, Small, SmallVertical, Ledger)
enum class BubbleTailPosition : int32_t { Left, Right, Top, Bottom, None };
ENUM_NAMES(BubbleTailPosition, Left, Right, Top, Bottom, None)
enum class BubbleFontSize : int32_t { Normal, Small };
ENUM_NAMES(BubbleFontSize, Normal, Small)
// The corner of the pointer at which its tip is.
enum class PointerType : int32_t { TopLeft, TopRight, BottomLeft, BottomRight };
ENUM_NAMES(PointerType, TopLeft, TopRight, BottomLeft, BottomRight)
enum class FloatingCharacterPosition : int32_t { Left, Right, None };
ENUM_NAMES(FloatingCharacterPosition, Left, Right, None)

// A complete step. Each type of step uses only some of these fields.
struct FtueScriptStep : FtueStep {
    FtueScriptStep() : FtueStep(FtueStepType::CHARACTER) {}
    static void Describe(PartFields& f);

    // What the step shows
    Ref<Engine::Clip> Clip;
    LocalizableString Text;
    CharacterType TemplateView{};
    Ref<Template> CharacterTemplate;  // replaces the default character
    Lexaro::FloatingCharacterPosition FloatingCharacterPosition{};
    BubbleType Type{};
    Lexaro::BubbleTailPosition BubbleTailPosition = Lexaro::BubbleTailPosition::None;
    Lexaro::BubbleFontSize BubbleFontSize{};
    Lexaro::PointerType PointerType{};
    bool ShowButtons = false;
    bool OverrideSorting = false;
    int SortingOrder = 0;

    // Where it is shown
    Base::Text LookupObject;  // such as "Footer|Bar|Playing|Play"; empty: the whole screen
    Vec2 Anchor{0.5f, 0.5f};  // a point on the object, from {0, 0} in its lower left corner to {1, 1}
    Vec2 Position;  // the distance from the anchor
    bool Beside = false;  // replaces Anchor and Position by a free place near the object
    int HighlightNumber = 0;
    FtueHighlightShape HighlightShape{};
    float Diameter = 0;
    Vec2 HighlightSize;  // zero: a little more than the object's size

    bool ClearCharacters = false, ClearBubbles = false, ClearPointers = false, OverlayVisible = false;

    // How the tutorial goes on
    bool KillFtue = false;  // the step stays on the screen, but the tutorial no longer counts as running
    Base::Text TriggerToContinue;
    std::vector<Base::Text> TriggersToContinue;  // replace TriggerToContinue
    Base::Text DynamicTrigger, Popup;

    float ScrollTime = 0;  // seconds
    EquationEnum EasingType = EquationEnum::ExpoEaseOut;
    Vec2 ScrollOffset;
    AutoScrollAnchorPoint AnchorPoint = AutoScrollAnchorPoint::MIDDLE;

    bool IsReleasedBy(const Base::Text& trigger) const;
};

// Explains one object: the object gets a frame, and beside it the guide says a few words.
struct FtueExplanation {
    Base::Text Object;  // empty: there are only the words
    LocalizableString Text;
    Base::Text Beside;  // a larger object that the guide must not cover
    static void Describe(PartFields& f);
};

// The steps of a tutorial.
struct FtueSequence final : Asset {
    Text Version;  // if it is a number, analytics get it as the tutorial's id
    // The player can still use the screen below. A tap or a typed letter there leads to the next step. If the
    // current step explains an object, it ends the tutorial, unless the tap was on an explained object.
    bool IsTip = false;
    std::vector<FtueScriptStep> Steps;
    static void Describe(PartFields& f);
    // Makes the steps of a tutorial that consists of explanations.
    static Ref<FtueSequence> FromExplanations(const std::vector<FtueExplanation>& explanations);
};

// All tutorials, and when they begin.
struct FtueConfiguration final : Asset {
    struct Sequence {
        FtueSequences SequenceType = FtueSequences::NONE;
        AssetConfig Config;  // the asset with the FtueSequence
        std::vector<FtueExplanation> Explains;  // used instead of Config by simple tutorials
        Text EnterTrigger;  // in capital letters; empty: the tutorial's name
        bool OverPopups = false;  // can begin while a popup is open, and usually explains that popup
        bool Disabled = false;
        bool IsGameSequence = false;  // it plays a game of its own, which the server doesn't know
        std::vector<FtueSequences> CompletedRequiredSequences, UncompletedRequiredSequences;
        std::vector<FeatureLocks> UnlockedRequiredFeatures;
        int MinLevel = 0, MaxLevel = 0;  // 0: any
        GameModeFlag GameMode = GameModeFlag::Modern;

        static void Describe(PartFields& f);
        bool IsGameModeCompatible(bool isStreamline) const;
        // The trigger that starts the tutorial.
        Text StartTrigger() const { return EnterTrigger.OrIfEmpty(EnumName(SequenceType)); }
        bool CanPlayAt(int level) const { return level >= MinLevel && (MaxLevel == 0 || level <= MaxLevel); }
    };

    std::vector<Sequence> Sequences;
    static void Describe(PartFields& f) { f.Field("_sequences", &FtueConfiguration::Sequences); }
    const Sequence* GetSequenceOfType(FtueSequences type) const;  // the first that isn't disabled, or null
};

// A tutorial whose steps are loaded.
struct FtueModel : ModelBase {
    FtueConfiguration::Sequence Entry;
    Ref<FtueSequence> Script;
    bool IsStarted = false;
    bool Killed = false;  // a step with KillFtue was reached

    FtueModel(FtueConfiguration::Sequence entry, Ref<FtueSequence> script)
        : Entry(std::move(entry)), Script(std::move(script)) {}
    bool Running() const { return IsStarted && !Killed; }
    FtueStepEvent EventAt(int step, bool isComplete) const;  // with a copy of the step, if it exists
};

}
