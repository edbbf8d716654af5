// A mode of the game: all that the server asks about it. Each is exported by the mode's own file and entered in the list of
// games.cpp, and a new one has to answer every question. Nobody else compares a GameMode.
#pragma once
#include "rules/play/api/enums/game.h"
#include "server/core/call.h"

namespace Lexaro {
class HxGameProgressManager;
struct ActionBase;
struct GameDetailDto;
struct LexaroGameCreateRequest;
}

namespace Lexaro::Server {

// Where games are kept, and how turns are taken there.
struct Keeper {
    Ref<GameDetailDto> (*Find)(Call& call, const Text& id);  // null when it is none of the caller's

    // The games he plays that have another version than he knows. Takes all that there are out of `known`.
    std::vector<Ref<GameDetailDto>> (*News)(Call& call, OrderedMap<Text, int>& known);

    Ref<Response> (*Take)(Call& call, const Ref<GameDetailDto>& game);  // what the request posts
    // he has seen how it ended, if it is one of these
    void (*Leave)(Call& call, const Text& id);
};
extern const Keeper BoardGames;  // most: server/games/game_store.h

struct Mode {
    ::Lexaro::GameMode GameMode;
    const Keeper& KeptBy;
    const char* Lock;  // the one that keeps beginners out (content/server/metagame.json), or null

    // Who may play, and how a game is made: it has begun, and is kept. Throws CommonException with the reason against it.
    Ref<Response> (*Create)(Call& call, const LexaroGameCreateRequest& request);

    // What may be posted: null when the player could have done this now. If it has a price, he pays it here.
    Ref<Error> (*WhyRefused)(Call& call, GameDetailDto& game, const Ref<ActionBase>& action);

    // the player on turn has no time any more (GameStore::Deadline)
    void (*RunOut)(HxGameProgressManager& manager);
    void (*Follow)(Call& call, GameDetailDto& game);  // what follows when something has happened
    void (*Pay)(Call& call, GameDetailDto& game);  // and what it pays
};

extern const Mode ClassicGames, ModernGames, ExpressGames, BlitzGames, CoachedGames, ChallengeGames;
extern const Mode Duels, Gauntlets, Adventures, ArenaGames, DailyPuzzles, Showdowns;

}
