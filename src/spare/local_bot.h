// Lets a computer player play on a board with a bag of tiles, but without the rules of a game.
#pragma once
#include "platform/foundation/random.h"
#include "rules/play/dictionary_manager.h"
#include "rules/words/bots/base_bot.h"
#include "rules/words/bots/win_prob.h"

namespace Lexaro {

class LocalBot {
public:
    LocalBot(BaseBot& bot, Ref<BoardLayout> layout, Ref<BoardState> state, Ref<TileBagState> bag)
        : _bot(bot), _layout(std::move(layout)), _state(std::move(state)), _bag(std::move(bag)) {}

    // Plays one turn. The tiles that the bot lays are replaced with null in `rack`. `scoreDifference` is the
    // bot's points minus the opponent's. If the bag is empty and the bot has no move, the game is over and
    // the bot learns from its result.
    TurnActionType Play(std::vector<Ref<Tile>>& rack, const DictionaryManager& words, const WinProb& winProb,
        int scoreDifference);

private:
    BaseBot& _bot;
    const Ref<BoardLayout> _layout;
    const Ref<BoardState> _state;
    const Ref<TileBagState> _bag;
};

// ---- Helpers for bots that form words themselves ----

struct WordBuilder {
    std::vector<Ref<Tile>> Tiles;
    bool IsHorizontal = true;

    std::vector<int> GetOffsets(const BoardLayout& layout) const;  // the tiles' columns, or rows if vertical
};

// The rack's tiles with the required letters, without blanks. Letters that the rack lacks are left out.
std::vector<Ref<Tile>> GetSelectedTiles(Rack rack, GameLocale locale, std::string_view lettersRequired);

// Random choices for the direction and the place of a word, if all are equally good.
inline bool FirstWordIsHorizontal(IRandom& random = ThreadSafeRandom::Random()) {
    return random.NextDouble() <= 0.5;
}
inline int SelectWordStartIndex(const std::vector<int>& all, IRandom& random = ThreadSafeRandom::Random()) {
    return all.at(size_t(random.Next(int(all.size()))));
}

}
