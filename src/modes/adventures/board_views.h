// What adventures add to the match screen.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "match/hud/header_model.h"
#include "match/core/board_tiles.h"

namespace Engine {
class Template;
}

namespace Lexaro {

struct AdventuresHeaderExtraDataModel : HeaderExtraDataModel {
    bool HasScoreGoal = false, HasFinishLineGoal = false;
    bool IsFinishGoalLineCompleted = false;  // as far as the header has shown it
    Signal<int> FinishLineReached;           // on this square; the header says when its flag has arrived
};

class AdventuresHeaderExtraDataController final : public HeaderExtraDataController {
public:
    const Ref<AdventuresHeaderExtraDataModel> Model = Make<AdventuresHeaderExtraDataModel>();

    Ref<::Harbix::ModelControllerPair<HeaderExtraDataModel, HeaderExtraDataController>> ModelControllerPair()
        override {
        return PairOf(Ref<HeaderExtraDataModel>(Model), static_cast<HeaderExtraDataController*>(this));
    }
    void Init() override {}
};

// Golden tiles on their way from the board to the rack.
class FlyingTilesVM final : public Component {
public:
    static AssetConfig Asset() { return {"FlyingGoldenTiles", "gamemodes/adventures/prefabs.ab"}; }
    static void Describe(PartFields& f);

    void Show(const std::vector<FlyingGoldenTileModel>& flights);

private:
    Routine Fly(FlyingGoldenTileModel flight);

    Ref<Template> _tile;
};

void RegisterAdventuresBoardViews();
void RegisterAdventuresBoard();  // its manager, and its squares

}
