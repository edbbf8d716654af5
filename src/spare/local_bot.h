// A bot at a board and a bag, without the rules of a game.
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

    // One turn from that rack, which keeps empty slots where a word has taken its tiles. At the end of a game it learns.
    TurnActionType Play(std::vector<Ref<Tile>>& rack, const DictionaryManager& words, const WinProb& winProb,
        int scoreDifference);

private:
    BaseBot& _bot;
    const Ref<BoardLayout> _layout;
    const Ref<BoardState> _state;
    const Ref<TileBagState> _bag;
};

// ---- Words that a bot puts together by itself ----

struct WordBuilder {
    std::vector<Ref<Tile>> Tiles;
    bool IsHorizontal = true;

    std::vector<int> GetOffsets(const BoardLayout& layout) const;  // the tiles' columns, or rows
};

// The tiles of a rack that spell these letters; a letter that it lacks is left out.
std::vector<Ref<Tile>> GetSelectedTiles(Rack rack, GameLocale locale, std::string_view lettersRequired);

// How and where a word lies when all places are equally good.
inline bool FirstWordIsHorizontal(IRandom& random = ThreadSafeRandom::Random()) {
    return random.NextDouble() <= 0.5;
}
inline int SelectWordStartIndex(const std::vector<int>& all, IRandom& random = ThreadSafeRandom::Random()) {
    return all.at(size_t(random.Next(int(all.size()))));
}

}
