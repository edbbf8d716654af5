// A letter of a minigame as it looks: wood, its premium, and a light over both.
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
    static constexpr float Size = 100;  // as its file has it
    static void Describe(PartFields& f);

    void Show(const PremiumTile& tile, const Text& letter);
    void Light(std::optional<Color> color);  // in each frame: it comes and goes softly
    void Sparkle(Color color);
    Routine Upgrade(Ref<PremiumTile> tile, int order);  // one after the other, up the scale

private:
    void ShowPremium(const PremiumTile& tile);

    Weak<Label> _letter, _score, _premiumLabel;
    Weak<Node> _premium;
    std::vector<Weak<Image>> _premiumColored;
    Weak<Image> _light;
    Weak<Particles> _sparks;
    Spring _glow;
};

constexpr float Cell = MinigameTileView::Size, Pi = std::numbers::pi_v<float>;

void PlayScaleNote(size_t step);  // from 1

}
