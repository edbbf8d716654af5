// Tutorials as data: which there are and when they begin (content/archives/ftue/data), and the steps of each.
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
// where the pointer's tip is
enum class PointerType : int32_t { TopLeft, TopRight, BottomLeft, BottomRight };
ENUM_NAMES(PointerType, TopLeft, TopRight, BottomLeft, BottomRight)
enum class FloatingCharacterPosition : int32_t { Left, Right, None };
ENUM_NAMES(FloatingCharacterPosition, Left, Right, None)

// A step, whole: each kind reads a few of the fields.
struct FtueScriptStep : FtueStep {
    FtueScriptStep() : FtueStep(FtueStepType::CHARACTER) {}
    static void Describe(PartFields& f);

    // What it shows
    Ref<Engine::Clip> Clip;
    LocalizableString Text;
    CharacterType TemplateView{};
    Ref<Template> CharacterTemplate;  // in place of the usual one
    Lexaro::FloatingCharacterPosition FloatingCharacterPosition{};
    BubbleType Type{};
    Lexaro::BubbleTailPosition BubbleTailPosition = Lexaro::BubbleTailPosition::None;
    Lexaro::BubbleFontSize BubbleFontSize{};
    Lexaro::PointerType PointerType{};
    bool ShowButtons = false;
    bool OverrideSorting = false;
    int SortingOrder = 0;

    // Where
    Base::Text LookupObject;  // "Footer|Bar|Playing|Play"; none: the screen
    Vec2 Anchor{0.5f, 0.5f};  // in that, from its lower left corner
    Vec2 Position;  // from there
    bool Beside = false;  // instead: above or below the object, where there is room
    int HighlightNumber = 0;
    FtueHighlightShape HighlightShape{};
    float Diameter = 0;
    Vec2 HighlightSize;  // none: a little more than the object's

    bool ClearCharacters = false, ClearBubbles = false, ClearPointers = false, OverlayVisible = false;

    // How it goes on
    bool KillFtue = false;  // it stays on the screen, but the tutorial no longer counts as running
    Base::Text TriggerToContinue;
    std::vector<Base::Text> TriggersToContinue;  // these count instead
    Base::Text DynamicTrigger, Popup;

    float ScrollTime = 0;
    EquationEnum EasingType = EquationEnum::ExpoEaseOut;
    Vec2 ScrollOffset;
    AutoScrollAnchorPoint AnchorPoint = AutoScrollAnchorPoint::MIDDLE;

    bool IsReleasedBy(const Base::Text& trigger) const;
};

// One thing at a time: an object is framed, and beside it the guide says a few words.
struct FtueExplanation {
    Base::Text Object;  // none: the words stand by themselves
    LocalizableString Text;
    Base::Text Beside;  // what they leave free, if that is more than the object
    static void Describe(PartFields& f);
};

struct FtueSequence final : Asset {
    Text Version;  // as a number, what analytics call it
    // the page below stays lit and in use: a tap or a key counts there, and ends this; one on what is explained goes on
    bool IsTip = false;
    std::vector<FtueScriptStep> Steps;
    static void Describe(PartFields& f);
    static Ref<FtueSequence> Explaining(const std::vector<FtueExplanation>& things);
};

struct FtueConfiguration final : Asset {
    struct Sequence {
        FtueSequences SequenceType = FtueSequences::NONE;
        AssetConfig Config;  // its FtueSequence
        std::vector<FtueExplanation> Explains;  // or, where no more is to be said, this
        Text EnterTrigger;  // in capitals
        bool OverPopups = false;  // it also begins while one is open, which it mostly explains
        bool Disabled = false;
        bool IsGameSequence = false;  // it plays a game of its own, of which the server hears nothing
        std::vector<FtueSequences> CompletedRequiredSequences, UncompletedRequiredSequences;
        std::vector<FeatureLocks> UnlockedRequiredFeatures;
        int MinLevel = 0, MaxLevel = 0;  // 0: any
        GameModeFlag GameMode = GameModeFlag::Modern;

        static void Describe(PartFields& f);
        bool IsGameModeCompatible(bool isStreamline) const;
        Text Beginning() const { return EnterTrigger.OrIfEmpty(EnumName(SequenceType)); }  // the trigger
        bool CanPlayAt(int level) const { return level >= MinLevel && (MaxLevel == 0 || level <= MaxLevel); }
    };

    std::vector<Sequence> Sequences;
    static void Describe(PartFields& f) { f.Field("_sequences", &FtueConfiguration::Sequences); }
    const Sequence* GetSequenceOfType(FtueSequences type) const;  // the first that is not disabled
};

// One whose steps are loaded.
struct FtueModel : ModelBase {
    FtueConfiguration::Sequence Entry;
    Ref<FtueSequence> Script;
    bool Started = false, Killed = false;

    FtueModel(FtueConfiguration::Sequence entry, Ref<FtueSequence> script)
        : Entry(std::move(entry)), Script(std::move(script)) {}
    bool Running() const { return Started && !Killed; }
    FtueStepEvent EventAt(int step, bool isComplete) const;  // with a copy of that step, where there is one
};

}
