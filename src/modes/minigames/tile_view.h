// The view of a tile in the minigames: a letter, its premium, and a coloured light over both.
#pragma once
#include "engine/component.h"
#include "engine/math.h"
#include "modes/shared/motion.h"

namespace Engine {
class Image;
class Label;
class Particles;
}

namespace Lexaro {

struct PremiumTile;

class MinigameTileView final : public Component {
public:
    static constexpr float Size = 100;  // the same as in the tile's screen file
    static void Describe(PartFields& f);

    void Show(const PremiumTile& tile, const Text& letter);
    // Must be called in each frame. The light fades in with the colour, and out without one.
    void UpdateLight(std::optional<Color> color);
    // For a new tile, on which the light of the previous one must not fade out.
    void SwitchOffLight();
    void EmitSparks(Color color);
    // Shows the tile's new premium. If several tiles get one, `order` sets the delay and the note of each.
    Routine ShowUpgrade(Ref<PremiumTile> tile, int order);

private:
    void ShowPremium(const PremiumTile& tile);

    Weak<Label> _letter, _score, _premiumLabel;
    Weak<Node> _premium;
    std::vector<Weak<Image>> _premiumColored;
    Weak<Image> _light;
    Weak<Particles> _sparks;
    Spring _glow;
};

constexpr float CellSize = MinigameTileView::Size;
constexpr float Pi = std::numbers::pi_v<float>;

void PlayScaleNote(size_t step);  // from 1 to 7; higher steps sound like 7

}
