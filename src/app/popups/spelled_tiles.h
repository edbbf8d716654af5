// Makes the tiles below a node show a word in the player's language, with the points of its letters:
//
//   "SpelledTiles": {"_letters": ["TILES_BINGO"]}, "children": [{"template": "ui/common/Tile"}, ...]
//
// Tiles without a letter are hidden. So the template popups/infohowtoplaylexaro/prefabs/SpelledWord.json
// shows a centred row for any word of up to six letters.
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

    LocalizableString _letters;  // one character for each tile, spelled as in the game's rules
    Connection _updated;
};

}
