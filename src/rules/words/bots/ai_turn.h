// What the phase-based computer player knows in its turn, and what its strategies can find out. It sees both
// racks, but content/rules/ai_tunings.json lets it use the player's only when the bag is empty.
#pragma once
#include "rules/words/bots/ai_config.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

class AiTurn {
public:
    AiTurn(const BoardLayout& layout, const BoardState& state, Rack rack, Rack playersRack,
        const AiPhaseData& phase, int scoreDelta);

    const AiPhaseData& Phase;
    const int ScoreDelta;  // the computer player's points minus the player's
    const std::vector<Move> Moves;  // the computer player's moves, best first
    const RackLetters BotLetters, PlayersLetters;

    // The moves that the player could make now, best first. With two blanks there are very many of them, so
    // they are only searched for when a strategy needs them.
    const std::vector<Move>& Replies() const;
    bool HasReply(bool clearsRack = false) const;

    // The points of the tiles on a rack, or of those that a move lays. Blanks are worth nothing.
    int RackScore(const RackLetters& rack) const;
    int PlacedScore(const Move& move) const;
    bool HasHighScoreTile(const Move& move) const;
    bool HasHighScoreTile(const RackLetters& rack) const;

    bool IsBingoWord(const Move& move) const;  // whether moves that clear the rack may use the word
    bool IsRackClear(const Move& reply) const { return reply.rackLettersUsed == PlayersLetters.size(); }
    // The moves that occupy a square which the reply needs. They are indices in Moves, in ascending order.
    std::vector<int> GetBlockingMoves(const Move& reply) const;

    // These three look at the board as it would be after a move. `move` is an index in Moves.

    // The score of the player's best reply, or 0 if there is none. The search ends at the first reply that
    // has `sufficientScore` points.
    int BestReplyScore(int move, int sufficientScore) const;
    bool AllowsBingo(int move) const;
    int OpenPremiumValue(int move) const;  // rates how useful the premium squares would be to the player

private:
    struct PlacedTile {
        int square;
        uint8_t flags;  // the tile's flag byte, as in Tile
    };
    std::vector<PlacedTile> PlacedTiles(const Move& move) const;
    std::vector<uint8_t> BoardAfter(int move) const;
    int ScoreOfTile(uint8_t flags) const;  // the points of a tile

    const BoardLayout& _layout;
    const BoardState& _state;
    const std::vector<Ref<Tile>> _playersRack;
    mutable std::optional<std::vector<Move>> _replies;
    GameLocale _locale;
    std::vector<uint8_t> _tiles;  // the flag byte of the tile on each square, or 0
    std::vector<std::vector<int>> _movesBySquare;  // the indices of the moves that lay a tile there
};

}
