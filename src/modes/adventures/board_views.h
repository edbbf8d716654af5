// The views that adventures add to the match screen: the goals in the header, and flying tiles.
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
    bool IsFinishGoalLineCompleted = false;  // set by the header once it has shown that
    Signal<int> FinishLineReached;           // lets a flag fly from this square to the header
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

// Lets golden tiles fly from the board to the rack.
class FlyingTilesVM final : public Component {
public:
    static AssetConfig Asset() { return {"FlyingGoldenTiles", "gamemodes/adventures/prefabs.ab"}; }
    static void Describe(PartFields& f);

    void Show(const std::vector<FlyingGoldenTileModel>& flights);

private:
    Routine FlyTile(FlyingGoldenTileModel flight);

    Ref<Template> _tile;
};

void RegisterAdventuresBoardViews();
void RegisterAdventuresBoard();  // the board manager and the special squares

}
