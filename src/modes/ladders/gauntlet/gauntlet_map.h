// The gauntlet's map: a trail that leads upwards, with levels, paths between them, and a safe zone at the end
// of each stage.
#pragma once
#include "engine/scroll_rect.h"
#include "engine/template.h"
#include "modes/api/gauntlet_models.h"

namespace Lexaro {

class GauntletMapLevelVM final : public ViewModel<GauntletLevelModel> {
public:
    enum class LevelStates : int32_t {
        UNKNOWN = 0,
        LEVEL_REACHED = 1,
        LEVEL_REACHED_NOT_COLLECTED = 2,
        CURRENT_LEVEL = 3,
        CURRENT_LEVEL_HARD = 4,
        LEVEL_NOT_REACHED = 5,
        LEVEL_NOT_REACHED_HARD = 6,
    };
    // `level` is the player's position on the map.
    void ShowPlayerAt(int level, bool isStageCompleted);

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;
    void OnLevelClick();

    Observable<int> _levelNumber;
    Observable<LevelStates> _levelStates{LevelStates::LEVEL_NOT_REACHED};
    Observable<Ref<HarbixRewardModel>> _rewardModel;
    Observable<bool> _isHardLevel, _isClickable;
    Observable<Action<>> _levelClick{{this, &GauntletMapLevelVM::OnLevelClick}};
};
ENUM_NAMES(GauntletMapLevelVM::LevelStates, UNKNOWN, LEVEL_REACHED, LEVEL_REACHED_NOT_COLLECTED,
    CURRENT_LEVEL, CURRENT_LEVEL_HARD, LEVEL_NOT_REACHED, LEVEL_NOT_REACHED_HARD)

class GauntletMapProgressBarVM final : public ObservableBehaviour {
public:
    Observable<float> Fill;

private:
    void Fields(ObservableBinder& binder) override { binder.Field("_fill", Fill); }
};

class GauntletMapSafeZoneVM final : public ObservableBehaviour {
public:
    enum class SafeZoneStatus : int32_t {
        NOT_REACHED = 0,
        NEXT_SAFEZONE = 1,
        REACHED = 2,
        FINAL_SAFEZONE = 3
    };
    Observable<SafeZoneStatus> Status;

private:
    void Fields(ObservableBinder& binder) override;
    void OnSafeZoneClick();

    Observable<Action<>> _safeZoneClick{{this, &GauntletMapSafeZoneVM::OnSafeZoneClick}};
};
ENUM_NAMES(GauntletMapSafeZoneVM::SafeZoneStatus, NOT_REACHED, NEXT_SAFEZONE, REACHED, FINAL_SAFEZONE)

enum class GauntletStageStatus : int32_t { COMPLETED = 0, CURRENT = 1, NUMBER = 2, FINAL = 3 };
ENUM_NAMES(GauntletStageStatus, COMPLETED, CURRENT, NUMBER, FINAL)

// A part of the trail. Each template of a stage has places for a fixed number of levels. The trail enters at
// its lower edge and leaves at its upper edge, so that stages can be stacked.
class GauntletStageVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);
    void Build(const GauntletStageModel& stage, const Template& level, const Template& safeZone);
    void ShowPlayerAt(int level, bool isLastStage);

    // The path that leads to the level. The number after the stage's last level stands for its safe zone.
    GauntletMapProgressBarVM& BarTo(int level) const {
        return *_progressBars.at(size_t(level - _firstLevel));
    }
    Node& LevelNode(int level) const { return *_levels.at(size_t(level - _firstLevel))->node; }
    Node& SafeZoneNode() const { return *_safeZone->node; }

private:
    void Fields(ObservableBinder& binder) override;

    Observable<GauntletStageStatus> StageStatus{GauntletStageStatus::NUMBER};
    Observable<int> StageNumber;
    Weak<Node> _safeZoneInTransform, _safeZoneOutTransform;
    std::vector<Weak<Node>> _levelTransforms;
    std::vector<Weak<GauntletMapProgressBarVM>> _progressBars;

    int _firstLevel = 0;
    std::vector<Weak<GauntletMapLevelVM>> _levels;
    Weak<GauntletMapSafeZoneVM> _safeZone;
};

// The templates of the stages, one for each number of levels.
struct GauntletStageMapper final : Asset {
    struct Entry {
        int Levels = 0;
        Ref<Template> Stage;
        static void Describe(PartFields& f);
    };
    std::vector<Entry> Map;
    static void Describe(PartFields& f);
};

class GauntletMapVM final : public Component {
public:
    static void Describe(PartFields& f);

    // Builds the map, with the player at the position that was shown last. Returns false if there is no
    // template for a stage.
    bool Show(Ref<GauntletModel> gauntlet);
    Routine ScrollToPlayer();  // scrolls to the player at once
    Routine MoveToCurrentLevel();  // moves the player level by level to the current position
    Node& NodeOf(int level) const;  // the last safe zone for numbers above the last level

private:
    GauntletStageVM& StageOf(int level) const;
    void ShowPlayerAt(int level);
    Routine FillPath(GauntletMapProgressBarVM* bar, float fill);  // fills the path (1) or empties it (0)

    Weak<ScrollRect> _scrollRect;
    Weak<Node> _stagesNodeTransform;
    Ref<Template> _nodeLevel, _nodeSafeZone;
    Ref<GauntletStageMapper> _stageMapperConfig;
    float _defaultSnapTime = 0.5f;

    Ref<GauntletModel> _gauntlet;
    std::vector<Weak<GauntletStageVM>> _stages;  // by their numbers
    int _shownLevel = 0;
};

}
