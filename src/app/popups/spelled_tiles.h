// The tiles below a node show a word of the player's language, with what that language's letters are worth:
//
//   "SpelledTiles": {"_letters": ["TILES_BINGO"]}, "children": [{"template": "ui/common/Tile"}, ...]
#pragma once
#include "engine/component.h"
#include "framework/assets/api/localizable_string.h"

namespace Lexaro {

class SpelledTiles final : public Component {
public:
    static void Describe(PartFields& f);

private:
    void OnStarted() override;
    void Update();

    LocalizableString _letters;  // one for each tile, as the rules spell them
    Connection _updated;
};

}
