// How tiles look. One asset describes the tiles on the board, and each style that a player can own has an
// asset of its own.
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
    Color MeshColor;  // is multiplied with the tile's picture
};

// A tile style. What it leaves out is taken from GlobalTilesData.
class BoardTileConfig : public Asset {
public:
    static void Describe(PartFields& f);

    Ref<Sprite> Body;
    Ref<Sprite> Topper;  // an ornament that may reach beyond the body; null if the style has none
    Text Font;
    Ref<Material> FontMaterial;  // optional: gives the letters an outline or a shadow
    // Used for all states that have no colours of their own in this style. Transparent if not set.
    Color InkColor{0, 0, 0, 0};
    float LetterSize = 0, ScoreSize = 0;
    Vec2 LetterOffset, ScoreOffset;  // from the usual places
    Ref<Template> BehindFX, FrontFX;  // shown unless the player has turned effects off
    std::vector<TileAnimatorColorData> BoardDisplayColorData;

    // The first entry for this state, or null.
    const TileAnimatorColorData* GetBoardDisplayColorData(TileVisualState state) const;

private:
    void CheckFont() const;
};

// The asset for tiles on the board. It is also the default style.
class GlobalTilesData final : public BoardTileConfig {
public:
    static void Describe(PartFields& f);

    Ref<Template> GlobalTile;  // the view of every tile
    Ref<Sprite> StampedFace;  // replaces the body of a played tile
    Ref<Template> Sparks;  // shown where a tile has been played
    Ref<Template> ScoreFlight;  // carries a tile's points to the player's score
};

// The styles of the match on the screen. None of them is ever null.
struct LexaroTileConfig {
    LexaroTileConfig();  // both players begin with the default style

    Ref<::Lexaro::GlobalTilesData> GlobalTilesData;
    Ref<BoardTileConfig> SelfTile, OpponentTile;
    bool SettingsFXAreEnabled = false;

    // The style for this state. On the board all tiles look alike.
    const BoardTileConfig& StyleOf(TileVisualState state) const;
    TileAnimatorColorData ColorsOf(TileVisualState state) const;
};

// Shows a tile style on its node's Image, for example in the preview of a style.
class BoardTileConfigBinder final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f);

private:
    void Fields(ObservableBinder& binder) override;
    void OnStarted() override;

    ObserverOf<Ref<BoardTileConfig>> _boardTileConfig;
    Weak<Image> _topper;  // optional
    Observable<Ref<Template>> _behindFX, _frontFX;
};

}
