/*
 * Fills the parts of one minigame tile and animates its effects. Show writes the letter and score
 * and then calls ShowPremium, which ShowUpgrade calls again when the premium of a tile changes
 * later. The light has a state of its own: _glow carries its brightness from one UpdateLight to
 * the next, and SwitchOffLight resets it together with the image.
 */
#include "modes/minigames/tile_view.h"

#include "engine/image.h"
#include "engine/label.h"
#include "engine/particles.h"
#include "framework/assets/api/localizable_string.h"
#include "rules/modes/word_puzzle.h"

namespace Lexaro {

void PlayScaleNote(size_t step) {
    PlayNamedSound(Concat("wheel_", std::clamp<size_t>(step, 1, 7)));
}

void MinigameTileView::Describe(PartFields& f) {
    PART_FIELDS(
        f, MinigameTileView, _letter, _score, _premium, _premiumLabel, _premiumColored, _light, _sparks);
}

void MinigameTileView::Show(const PremiumTile& tile, const Text& letter) {
    _letter->text = letter;
    _score->text = tile.Score > 0 ? Concat(tile.Score) : "";
    ShowPremium(tile);
}

void MinigameTileView::ShowPremium(const PremiumTile& tile) {
    // By PremiumTileType, from DOUBLE_LETTER on.
    static constexpr const char* Colors[] = {"letter2", "word2", "letter3", "word3"};
    static constexpr const char* TextColors[] = {"pineDeep", "tileInk", "white", "white"};
    _premium->SetActive(IsPremium(tile.Type));
    if (!IsPremium(tile.Type)) return;
    // DOUBLE_LETTER becomes index 0 in both tables. The return above keeps types without a premium
    // from reaching this subtraction.
    const size_t premium = size_t(tile.Type) - size_t(PremiumTileType::DOUBLE_LETTER);
    // The premiums have the same texts as on the board of a match.
    _premiumLabel->text = LocalizableString{Concat("SQUARE_", EnumName(tile.Type)), ""}.Localize();
    _premiumLabel->color = ThemeColor(TextColors[premium]);
    for (auto& image : _premiumColored) image->color = ThemeColor(Colors[premium]);
}

void MinigameTileView::UpdateLight(std::optional<Color> color) {
    const float targetGlow = color ? color->a : 0;
    const float glow =
        std::clamp(_glow.StepTowards(targetGlow, /*stiffness=*/2500, /*damping=*/100), 0.f, 1.f);
    // Without a colour, the light keeps its last one while its alpha falls to 0.
    _light->color = color.value_or(*_light->color).WithAlpha(glow);
    _light->enabled = glow > 0;
}

void MinigameTileView::SwitchOffLight() {
    _glow = {};
    _light->enabled = false;
}

void MinigameTileView::EmitSparks(Color color) {
    _sparks->startColor = color;
    _sparks->Emit(7);
}

Routine MinigameTileView::ShowUpgrade(Ref<PremiumTile> tile, int order) {
    static constexpr float UPGRADE_TWEEN_DELAY = 0.16f, UPGRADE_TWEEN_TIME = 0.29f;
    if (order > 0) co_await Seconds(UPGRADE_TWEEN_DELAY * float(order));
    ShowPremium(*tile);
    EmitSparks(ThemeColor("white"));
    // Orders 0 to 4 play notes 3 to 7, and order 5 begins at 3 again.
    PlayScaleNote(size_t(3 + order % 5));
    Start(Animate(UPGRADE_TWEEN_TIME, EquationEnum::BackEaseOut, [this](float t) {
        // The scale falls from 1.8 at t = 0 to 1 at t = 1.
        SetScale(*_premium, 1.8f - 0.8f * t);
        SetOpacity(*_premium, t);
    }));
    co_await Seconds(UPGRADE_TWEEN_TIME);
}

}
