/*
 * Decides which style and colours a tile gets in each visual state. The state first picks one of
 * three styles. ColorsOf then looks for an entry for that state in the chosen style, and falls
 * back on the global asset if there is none. Apart from that, BoardTileConfigBinder copies an
 * observed style to an Image and publishes its two effects to whatever is bound to them.
 */
#include "match/board/tiles/tile_config.h"

#include "engine/font.h"
#include "engine/parts.h"
#include "engine/template.h"

namespace Lexaro {

void TileAnimatorColorData::Describe(PartFields& f) {
    PART_FIELDS(f, TileAnimatorColorData, VisualState, LabelColor, MeshColor);
}

void BoardTileConfig::Describe(PartFields& f) {
    f.Field("_body", &BoardTileConfig::Body);
    f.Field("_topper", &BoardTileConfig::Topper);
    f.Field("_font", &BoardTileConfig::Font);
    f.Field("_fontMaterial", &BoardTileConfig::FontMaterial);
    f.Field("_inkColor", &BoardTileConfig::InkColor);
    f.Field("_letterSize", &BoardTileConfig::LetterSize);
    f.Field("_scoreSize", &BoardTileConfig::ScoreSize);
    f.Field("_letterOffset", &BoardTileConfig::LetterOffset);
    f.Field("_scoreOffset", &BoardTileConfig::ScoreOffset);
    f.Field("_behindFX", &BoardTileConfig::BehindFX);
    f.Field("_frontFX", &BoardTileConfig::FrontFX);
    f.Field("_boardDisplayColorData", &BoardTileConfig::BoardDisplayColorData);
    f.Check(&BoardTileConfig::CheckFont);
}

// The lookup's result is dropped, as only the check matters here. An empty name is skipped because
// TileVM::Paint then uses the global font.
void BoardTileConfig::CheckFont() const {
    if (::Engine::Font::mustBeInstalled && !Font.Empty()) ::Engine::Font::Named(Font);
}

// The pointer leads into BoardDisplayColorData, so it is valid only as long as that list isn't
// changed.
const TileAnimatorColorData* BoardTileConfig::GetBoardDisplayColorData(TileVisualState state) const {
    auto found = std::ranges::find(BoardDisplayColorData, state, &TileAnimatorColorData::VisualState);
    return found == BoardDisplayColorData.end() ? nullptr : &*found;
}

void GlobalTilesData::Describe(PartFields& f) {
    BoardTileConfig::Describe(f);
    f.Field("_globalTile", &GlobalTilesData::GlobalTile);
    f.Field("_stampedFace", &GlobalTilesData::StampedFace);
    f.Field("_sparks", &GlobalTilesData::Sparks);
    f.Field("_scoreFlight", &GlobalTilesData::ScoreFlight);
}

// GlobalTilesData is declared first and so is loaded before the other two copy its reference. All
// three then share one asset.
LexaroTileConfig::LexaroTileConfig()
    : GlobalTilesData(Assets::Load<::Lexaro::GlobalTilesData>("gamemodes/lexaro/tile/GlobalTilesData")),
      SelfTile(GlobalTilesData),
      OpponentTile(GlobalTilesData) {}

const BoardTileConfig& LexaroTileConfig::StyleOf(TileVisualState state) const {
    using enum TileVisualState;
    switch (state) {
        case DEFAULT_BOARD:
        case RECENTLY_PLAYED:
        case RECENTLY_USED:
        case INVALID:
        case DANCE:
        case BLANK_TILE: return *GlobalTilesData;
        case DEFAULT_UI:
        case OPPONENT_BOARD: return *OpponentTile;
        // PLACING ends up here too, so a word that is still waiting to dance keeps the look of the
        // player's own style.
        default: return *SelfTile;
    }
}

TileAnimatorColorData LexaroTileConfig::ColorsOf(TileVisualState state) const {
    auto& style = StyleOf(state);
    if (auto* ownColors = style.GetBoardDisplayColorData(state)) return *ownColors;
    auto* global = GlobalTilesData->GetBoardDisplayColorData(state);
    // The global asset needs at least one entry, because at(0) throws on an empty list.
    auto colors = global ? *global : GlobalTilesData->BoardDisplayColorData.at(0);
    // Ink replaces only the letter colour of this copy. With opaque ink and no entry of its own, a
    // style gets its ink for the letter and the global MeshColor for the body.
    if (style.InkColor.a > 0) colors.LabelColor = style.InkColor;
    return colors;
}

void BoardTileConfigBinder::Describe(PartFields& f) {
    PART_FIELDS(f, BoardTileConfigBinder, _boardTileConfig, _topper);
}

void BoardTileConfigBinder::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _behindFX, _frontFX);
}

void BoardTileConfigBinder::OnStarted() {
    _boardTileConfig.Bind<Ref<BoardTileConfig>>([this](auto& style) {
        // A null style leaves the last picture and effects as they are.
        if (!style) return;
        node->GetOrAdd<Image>().sprite = style->Body;
        if (_topper) {
            _topper->sprite = style->Topper;
            _topper->enabled = style->Topper != nullptr;
        }
        _behindFX.Set(style->BehindFX);
        _frontFX.Set(style->FrontFX);
    });
}

}
