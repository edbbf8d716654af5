/*
 * Draws the trail of a gauntlet and moves the player along it. GauntletMapVM::Show picks a
 * template for each stage by its number of levels, and the stage then fills itself with levels and
 * safe zones in Build. From there on one number, the shown level, drives the picture: ShowPlayerAt
 * hands it down from the map to the stages and from them to their levels, which compare it with
 * their own numbers. Show has to succeed before the routines that scroll and move, because they
 * look up their nodes in the stages that it has built.
 */
#include "modes/ladders/gauntlet/gauntlet_map.h"

#include "framework/shell/api/popups_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/reward_popups.h"
#include "modes/ladders/gauntlet/gauntlet_popups.h"
#include "modes/ladders/ladder_screen.h"
#include "modes/shared/motion.h"

namespace Lexaro {

// ---- Levels and safe zones ----

void GauntletMapLevelVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _levelNumber, _levelStates, _rewardModel, _isHardLevel, _isClickable, _levelClick);
    ViewModel::Fields(binder);
}

void GauntletMapLevelVM::OnModelBind() {
    ViewModel::OnModelBind();
    node->name = Concat("Level_", Model()->LevelNumber);
    _levelNumber.Set(Model()->LevelNumber);
    _isHardLevel.Set(Model()->IsHard);
    _rewardModel.Set(Model()->HeaderReward());
}

void GauntletMapLevelVM::ShowPlayerAt(int level, bool isStageCompleted) {
    using enum LevelStates;
    // With the player at 7, level 5 counts as reached, but its reward as not collected until the
    // whole stage is completed. Level 7 is the current one, and level 8 isn't reached.
    if (level > _levelNumber) {
        _levelStates.Set(isStageCompleted ? LEVEL_REACHED : LEVEL_REACHED_NOT_COLLECTED);
    } else if (level == _levelNumber) {
        _levelStates.Set(_isHardLevel ? CURRENT_LEVEL_HARD : CURRENT_LEVEL);
    } else {
        _levelStates.Set(_isHardLevel ? LEVEL_NOT_REACHED_HARD : LEVEL_NOT_REACHED);
    }
    // The current level and those ahead can be tapped to see their reward. Passed levels and
    // levels without a reward don't react.
    _isClickable.Set(level <= _levelNumber && _rewardModel.Value());
}

void GauntletMapLevelVM::OnLevelClick() {
    if (!_isClickable) return;
    // ShowPlayerAt sets _isClickable only if there is a reward, so the pointer can be used here.
    // Card packs have their own disclosure in the prize box.
    if (_rewardModel.Value()->IsCardPack()) return Service<IPrizeBoxService>()->ShowDisclosure(_rewardModel);
    Service<IPopupsService>()->OpenPopup(
        RewardPopups::Disclosure(_rewardModel, "GAUNTLET_REACH_LEVEL_REWARD"_text.Localize()));
}

void GauntletMapSafeZoneVM::Fields(ObservableBinder& binder) {
    binder.Field("_safeZoneStatus", Status);
    SCREEN_FIELDS(binder, _safeZoneClick);
}

void GauntletMapSafeZoneVM::OnSafeZoneClick() {
    Service<IPopupsService>()->OpenPopup(Make<GauntletSafeZoneConfig>(Status));
}

// ---- A stage ----

void GauntletStageVM::Describe(PartFields& f) {
    PART_FIELDS(
        f, GauntletStageVM, _safeZoneInTransform, _safeZoneOutTransform, _levelTransforms, _progressBars);
}

void GauntletStageVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, StageStatus, StageNumber);
}

void GauntletStageVM::Build(
    const GauntletStageModel& stage, const Template& level, const Template& safeZone) {
    node->name = Concat("Stage_", stage.StageNumber);
    StageNumber.Set(stage.StageNumber);
    _firstLevel = stage.FirstLevel();
    // Only the first stage has a safe zone at its entrance. It isn't kept in _safeZone, so
    // ShowPlayerAt never changes it and it stays REACHED.
    if (stage.StageNumber == 1) {
        safeZone.Instantiate(_safeZoneInTransform.Get())
            .Get<GauntletMapSafeZoneVM>()
            ->Status.Set(GauntletMapSafeZoneVM::SafeZoneStatus::REACHED);
    }
    _safeZone = safeZone.Instantiate(_safeZoneOutTransform.Get()).Get<GauntletMapSafeZoneVM>();
    for (auto& model : stage.Levels) {
        // The number of levels built so far is the index of the next free place. The template
        // needs a place for each level, or at() throws; Show sees to that by choosing the template
        // by the level count.
        Node* parent = _levelTransforms.at(_levels.size()).Get();
        auto* view = level.Instantiate(parent).Get<GauntletMapLevelVM>();
        _levels.emplace_back(view)->Bind(model);
    }
}

void GauntletStageVM::ShowPlayerAt(int level, bool isLastStage) {
    using enum GauntletStageStatus;
    using enum GauntletMapSafeZoneVM::SafeZoneStatus;
    // A stage with the levels 5 to 8 is completed from position 9 on, since 5 + 4 = 9 is the
    // number that stands for its safe zone.
    const bool isCompleted = level >= _firstLevel + int(_levels.size());
    for (auto& view : _levels) view->ShowPlayerAt(level, isCompleted);
    // The bars belong to consecutive numbers from the first level on. If that is 5 and the player
    // is at 6, the bars to 5 and 6 are full and the others empty.
    int barLevel = _firstLevel;
    for (auto& bar : _progressBars) {
        bar->Fill.Set(level >= barLevel ? 1 : 0);
        ++barLevel;
    }
    // This case comes first, because the last stage keeps its final look wherever the player is.
    if (isLastStage) {
        StageStatus.Set(FINAL);
        _safeZone->Status.Set(FINAL_SAFEZONE);
    } else if (isCompleted) {
        StageStatus.Set(COMPLETED);
        _safeZone->Status.Set(REACHED);
    } else if (level >= _firstLevel) {
        StageStatus.Set(CURRENT);
        _safeZone->Status.Set(NEXT_SAFEZONE);
    } else {
        StageStatus.Set(NUMBER);
        _safeZone->Status.Set(NOT_REACHED);
    }
}

void GauntletStageMapper::Entry::Describe(PartFields& f) {
    PART_FIELDS(f, Entry, Levels, Stage);
}

void GauntletStageMapper::Describe(PartFields& f) {
    PART_FIELDS(f, GauntletStageMapper, Map);
}

// ---- The map ----

void GauntletMapVM::Describe(PartFields& f) {
    PART_FIELDS(f, GauntletMapVM, _scrollRect, _stagesNodeTransform, _nodeLevel, _nodeSafeZone,
        _stageMapperConfig, _defaultSnapTime);
}

bool GauntletMapVM::Show(Ref<GauntletModel> gauntlet) {
    // For the same tree only the model is exchanged. The shown level stays as it is, so
    // MoveToCurrentLevel can animate the way from there to the new position.
    const bool isBuilt = _gauntlet && _gauntlet->TreeId == gauntlet->TreeId;
    _gauntlet = std::move(gauntlet);
    if (isBuilt) return true;
    for (auto& stage : std::exchange(_stages, {})) stage->node->DestroyNow();
    for (auto& stage : _gauntlet->Stages) {
        auto entry = std::ranges::find(
            _stageMapperConfig->Map, int(stage->Levels.size()), &GauntletStageMapper::Entry::Levels);
        if (entry == _stageMapperConfig->Map.end()) {
            Log::Error("Stage AssetConfig for size not found", {{"size", int(stage->Levels.size())}});
            return false;
        }
        Node& stageNode = entry->Stage->Instantiate(_stagesNodeTransform.Get());
        // Each stage is put in front of its siblings, so the nodes run from the last stage to the
        // first. The list _stages keeps the order of the stage numbers, on which StageOf relies.
        stageNode.SetSiblingIndex(0);
        _stages.emplace_back(stageNode.Get<GauntletStageVM>())->Build(*stage, *_nodeLevel, *_nodeSafeZone);
    }
    // The number after the last level stands for the last safe zone, so higher positions are cut
    // off there. With 20 levels, 21 is the highest number shown.
    ShowPlayerAt(std::min(_gauntlet->PreviousPosition, _gauntlet->LevelCount + 1));
    return true;
}

GauntletStageVM& GauntletMapVM::StageOf(int level) const {
    // Stage numbers start at 1 and indexes at 0. The level must belong to a stage of the current
    // gauntlet, because the result of the search is used without a check.
    return *_stages.at(size_t(_gauntlet->FindStageByLevelNumber(level)->StageNumber - 1));
}
Node& GauntletMapVM::NodeOf(int level) const {
    return level > _gauntlet->LevelCount ? StageOf(level).SafeZoneNode() : StageOf(level).LevelNode(level);
}

void GauntletMapVM::ShowPlayerAt(int level) {
    _shownLevel = level;
    for (auto& stage : _stages) stage->ShowPlayerAt(level, stage == _stages.back());
}

Routine GauntletMapVM::ScrollToPlayer() {
    co_await EndOfFrame();  // by then the stages are laid out
    co_await ScrollToMiddle(_scrollRect, &NodeOf(_shownLevel), 0);
}

Routine GauntletMapVM::FillPath(GauntletMapProgressBarVM* bar, float fill) {
    // With fill 1 the bar runs from 0 to 1, with fill 0 from 1 to 0. A quarter of the way, it is
    // at 0.25 or 0.75. The bar has to outlive the animation.
    return Animate(_defaultSnapTime, EquationEnum::SineEaseInOut,
        [bar, fill](float progress) { bar->Fill.Set(std::lerp(1 - fill, fill, progress)); });
}

Routine GauntletMapVM::MoveToCurrentLevel() {
    // The target is read again in each round, so a position that changes during the animation is
    // still reached, upwards or downwards.
    while (_shownLevel != std::min(_gauntlet->Position, _gauntlet->LevelCount + 1)) {
        const int oldLevel = _shownLevel;
        const bool isClimbing = oldLevel < _gauntlet->Position;
        const int newLevel = isClimbing ? oldLevel + 1 : oldLevel - 1;
        // A step uses the path that ends at the higher of the two levels, whatever the direction:
        // both 5 to 6 and 6 to 5 use the path to 6.
        const int upperLevel = std::max(oldLevel, newLevel);
        auto& below = StageOf(upperLevel - 1);
        auto& above = StageOf(upperLevel);
        // Not awaited, so the map scrolls while the path fills.
        Start(ScrollToMiddle(_scrollRect, &NodeOf(newLevel), 2 * _defaultSnapTime));
        // On the way up to another stage, the player passes a safe zone.
        if (isClimbing && &below != &above) {
            // Between two stages there are two paths. If the lower stage ends with level 4, its
            // bar for 5 leads to the safe zone, and the bar for 5 in the upper stage leads from
            // there to level 5. On the way down only the upper one is animated; ShowPlayerAt
            // empties the other at once.
            co_await FillPath(&below.BarTo(upperLevel), 1);
            // Only the lower stage is updated yet, so that its safe zone is shown as reached
            // before the player enters the next stage.
            below.ShowPlayerAt(newLevel, /*isLastStage=*/false);
            PlayNamedSound("scatterpickup");
            co_await Bump(&below.SafeZoneNode());
        }
        co_await FillPath(&above.BarTo(upperLevel), isClimbing ? 1 : 0);
        ShowPlayerAt(newLevel);
        if (isClimbing) PlayNamedSound("scatterpickup");
        co_await Bump(&NodeOf(newLevel), isClimbing ? 0.25f : -0.15f);
    }
}

}
