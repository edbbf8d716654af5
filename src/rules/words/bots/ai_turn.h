// What the phase-based opponent knows on its turn, and what it can work out. It sees both racks.
#pragma once
#include "rules/words/bots/ai_config.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

class AiTurn {
public:
    AiTurn(const BoardLayout& layout, const BoardState& state, Rack rack, Rack playersRack,
        const AiPhaseData& phase, int scoreDelta);

    const AiPhaseData& Phase;
    const int ScoreDelta;          // the opponent's points less the player's
    const std::vector<Move> Moves;    // the opponent's, best first; strategies name them by position
    const RackLetters Letters, PlayersLetters;

    // What the player could lay now, best first. With two blanks these are very many, so they are listed only for who needs them.
    const std::vector<Move>& Replies() const;
    bool HasReply(bool clearsRack = false) const;

    // What the tiles are worth that a rack holds, or that a move takes from it. Blanks are worth nothing.
    int RackScore(const RackLetters& rack) const;
    int PlacedScore(const Move& move) const;
    bool HasHighScoreTile(const Move& move) const;
    bool HasHighScoreTile(const RackLetters& rack) const;

    bool IsBingoWord(const Move& move) const;  // of the word list for moves that clear the rack
    bool IsRackClear(const Move& reply) const { return reply.rackLettersUsed == PlayersLetters.size(); }
    // own moves that take a square from it, ascending
    std::vector<int> GetBlockingMoves(const Move& reply) const;

    // If that move were laid.
    // 0 for none; the first that has `enough` ends the search
    int BestReplyScore(int move, int enough) const;
    bool AllowsBingo(int move) const;
    int OpenPremiumSquares(int move) const;  // what they are worth to the next player

private:
    struct Placed {
        int square;
        uint8_t flags;  // as the tile lies there
    };
    std::vector<Placed> PlacedTiles(const Move& move) const;
    std::vector<uint8_t> BoardAfter(int move) const;
    int Value(uint8_t flags) const {
        return flags & 0x80 ? 0 : CharacterMappings::CharacterScoreMap(_locale)[flags];
    }

    const BoardLayout& _layout;
    const BoardState& _state;
    const std::vector<Ref<Tile>> _playersRack;
    mutable std::optional<std::vector<Move>> _replies;
    GameLocale _locale;
    std::vector<uint8_t> _tiles;  // by square
    std::vector<std::vector<int>> _movesBySquare;
};

}
