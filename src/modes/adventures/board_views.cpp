/*
 * Moves nodes from a square of the board to the header or the rack. FlyFromSquare holds the shared
 * movement, and two coroutines wrap it, one for the finish flag and one for golden tiles. Both
 * pass on the result only after the flight, the flag by changing the header's model and the tile
 * through its callback, so the display doesn't run ahead of the animation.
 */
#include "modes/adventures/board_views.h"

#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/motion.h"
#include "modes/adventures/adventures_service.h"
#include "rules/play/api/records/game_state.h"

namespace Lexaro {

namespace {

// Lets a node grow on a square of the board, and then fly to the place of another node.
Routine FlyFromSquare(Weak<Node> flyer, int square, Weak<Transform> goal, float goalScale) {
    // Without a square or a goal the coroutine ends before it activates the node. The callers then
    // carry on as if the flight had landed: the flag still counts and the tile's callback still
    // runs.
    auto* cell = TileDropManager::GetDropTarget(TileLayer::BOARD, square);
    if (!cell || !goal) co_return;
    auto& parent = flyer->Parent()->Place();
    // Both ends are converted to the parent's space, because placeFlyer writes a local position.
    // They are measured once, so a goal that moves during the flight isn't followed.
    const Vec2 from = parent.ToLocal(cell->Middle()).Flat();
    const Vec2 to = parent.ToLocal(goal->WorldPosition().Flat()).Flat();
    auto placeFlyer = [&](Vec2 place, float scale) {
        flyer->Place().position = Vec3(place.x, place.y, 0);
        flyer->Place().scale = Vec3(scale, scale, 1);
    };
    constexpr float RaisedScale = 1.15f;
    flyer->SetActive(true);
    LexaroAudioConfig::PlaySound(LexaroAudioType::ScatterPickup);
    // BackEaseOut overshoots before it settles, so the node briefly swells beyond 1.15. The second
    // step starts from the settled scale, which avoids a jump.
    co_await AnimateProgress(
        0.35f, EquationEnum::BackEaseOut, [&](float done) { placeFlyer(from, RaisedScale * done); });
    co_await AnimateProgress(0.45f, EquationEnum::CubicEaseInOut,
        [&](float done) { placeFlyer(Lerp(from, to, done), Lerp(RaisedScale, goalScale, done)); });
}

// The adventure's landscape, behind the board.
class AdventuresSceneryVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _background); }
    void OnEnabled() override { _background.Set(GetAdventuresService()->Climb.Background()); }

    Observable<Ref<AssetConfig>> _background;
};

// The goals of a level, in the header.
class AdventuresHeaderExtraDataVM final
    : public ViewModel<AdventuresHeaderExtraDataModel, AdventuresHeaderExtraDataController> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, AdventuresHeaderExtraDataVM, _flyingFlag, _flag); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _hasFinishLineGoal, _isFinishLineOnly, _isFinishLineGoalCompleted);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _finishLineConnection =
            Model()->FinishLineReached.Connect([this](int square) { Start(FlyFlagToHeader(square)); });
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _hasFinishLineGoal.Set(Model()->HasFinishLineGoal);
        _isFinishLineOnly.Set(Model()->HasFinishLineGoal && !Model()->HasScoreGoal);
        _isFinishLineGoalCompleted.Set(Model()->IsFinishGoalLineCompleted);
    }
    Routine FlyFlagToHeader(int square) {
        auto goals = Model();
        co_await FlyFromSquare(_flyingFlag, square, _flag, 0.6f);
        _flyingFlag->SetActive(false);
        goals->IsFinishGoalLineCompleted = true;
        // Leads back to OnModelUpdate, which copies the completed state to the screen. The flag
        // must be marked as completed before this.
        goals->RaiseChange();
    }

    Weak<Node> _flyingFlag;
    Weak<Transform> _flag;
    Observable<bool> _hasFinishLineGoal, _isFinishLineOnly, _isFinishLineGoalCompleted;
    Connection _finishLineConnection;
};

}

void FlyingTilesVM::Describe(PartFields& f) {
    PART_FIELDS(f, FlyingTilesVM, _tile);
}

void FlyingTilesVM::Show(const std::vector<FlyingGoldenTileModel>& flights) {
    for (auto& flight : flights) Start(FlyTile(flight));
}

// The flight is taken by value, since the coroutine outlives the loop in Show and perhaps the
// caller's vector too.
Routine FlyingTilesVM::FlyTile(FlyingGoldenTileModel flight) {
    co_await Seconds(flight.Delay);
    Weak<Node> tile = &_tile->Instantiate(node);
    auto* slot = TileDropManager::GetDropTarget(TileLayer::RACK, flight.RackSlot);
    co_await FlyFromSquare(tile, flight.GoldenTile->SourceBoardIndex, slot ? slot->Place() : nullptr, 1);
    // Runs before the flying copy is destroyed, so that the copy still covers the slot during the
    // fade.
    flight.Callback(flight.GoldenTile);
    // Meanwhile, the rack's own tile fades in.
    co_await Seconds(0.15);
    tile->Destroy();
}

void RegisterAdventuresBoardViews() {
    REGISTER_PARTS(AdventuresHeaderExtraDataVM, AdventuresSceneryVM, FlyingTilesVM);
}

}
