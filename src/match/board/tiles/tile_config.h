// What tiles look like is data: one asset for all that lie on the board, and one for each style that a player may own.
#pragma once
#include "engine/image.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "framework/mvvm/observer.h"
#include "match/core/api/enums/tiles.h"

namespace Lexaro {

struct TileAnimatorColorData {
    static void Describe(PartFields& f);

    TileVisualState VisualState{};
    Color LabelColor{0, 0, 0, 1};
    Color MeshColor;  // multiplies the tile's picture
};

// A style. What it leaves out is taken from the global data.
class BoardTileConfig : public Asset {
public:
    static void Describe(PartFields& f);

    Ref<Sprite> Body;
    Ref<Sprite> Topper;  // an ornament that may reach beyond the body; none for a style that has none
    Text Font;
    Color InkColor{0, 0, 0, 0};  // if any: in every state for which it has no colours of its own
    float LetterSize = 0, ScoreSize = 0;
    Vec2 LetterOffset, ScoreOffset;  // from their usual places
    Ref<Template> BehindFX, FrontFX;  // for players who have not turned effects off
    std::vector<TileAnimatorColorData> BoardDisplayColorData;

    const TileAnimatorColorData* GetBoardDisplayColorData(TileVisualState state) const;  // the first; or null
};

class GlobalTilesData final : public BoardTileConfig {
public:
    static void Describe(PartFields& f);

    Ref<Template> GlobalTile;  // the view of every tile
    Ref<Sprite> StampedFace;  // of a played one, in place of its body
    Ref<Template> Sparks;  // where one lands for good
    Ref<Template> ScoreFlight;  // carries its points to the player's score
};

// The styles of the match on the screen. None is ever null.
struct LexaroTileConfig {
    LexaroTileConfig();  // as everybody has them at first

    Ref<::Lexaro::GlobalTilesData> GlobalTilesData;
    Ref<BoardTileConfig> SelfTile, OpponentTile;
    bool SettingsFXAreEnabled = false;

    const BoardTileConfig& StyleOf(TileVisualState state) const;  // on the board all tiles are alike
    TileAnimatorColorData ColorsOf(TileVisualState state) const;
};

// Shows a style on its node's Image, wherever styles are on offer.
class BoardTileConfigBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;

    ObserverOf<Ref<BoardTileConfig>> _boardTileConfig;
    Weak<Image> _topper;  // if it has room for one
    Observable<Ref<Template>> _behindFX, _frontFX;
};

}
