// A mode of the game: all that the server asks about it. Each is exported by the mode's own file, and a new one has to answer
// every question. Nobody else compares a GameMode.
#pragma once
#include "rules/play/api/enums/game.h"
#include "server/core/call.h"

namespace Lexaro {
struct ActionBase;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

struct Mode {
    ::Lexaro::GameMode GameMode;

    // Who may play, and how a game is made: it has begun, and is kept. Throws CommonException with the reason against it.
    Ref<Response> (*Create)(Call& call, const LexaroGameCreateRequest& request);

    // What may be posted: null when the player could have done this now. If it has a price, he pays it here.
    Ref<Error> (*WhyRefused)(Call& call, GameDetailDto& game, const Ref<ActionBase>& action);

    void (*Follow)(Call& call, GameDetailDto& game);  // what follows when something has happened
    void (*Pay)(Call& call, GameDetailDto& game);     // and what it pays
};

extern const Mode ClassicGames, ModernGames, ExpressGames, BlitzGames, CoachedGames, ChallengeGames;
extern const Mode Duels, Gauntlets, Adventures, ArenaGames, DailyPuzzles;

}
