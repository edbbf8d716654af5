// Everything that the server asks about a game mode. Each mode is defined in a file of its own and listed in
// games.cpp. Other code uses these answers instead of comparing GameMode values.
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

// Stores the games of some modes, and takes the turns in them.
struct GameHost {
    Ref<GameDetailDto> (*Find)(Call& call, const Text& id);  // null if the caller has no such game here

    // The games in the caller's list whose version differs from the one in `knownVersions`. Removes all
    // games in the list from `knownVersions`.
    std::vector<Ref<GameDetailDto>> (*FindChanged)(Call& call, OrderedMap<Text, int>& knownVersions);

    // Applies the actions that the request has posted.
    Ref<Response> (*TakeTurn)(Call& call, const Ref<GameDetailDto>& game);
    // The caller has seen the game's results. Does nothing if the game isn't stored here.
    void (*DismissFinished)(Call& call, const Text& id);
};
extern const GameHost BoardGames;  // for most modes, see server/games/game_store.h

struct Mode {
    ::Lexaro::GameMode GameMode;
    const GameHost& Host;
    const char* LockKey;  // the key of the lock for beginners in content/server/metagame.json, or null

    // Creates a game, starts and saves it. Throws CommonException if the caller can't play it.
    Ref<Response> (*Create)(Call& call, const LexaroGameCreateRequest& request);

    // Returns why the caller can't take this action now, or null. Also takes the price of the action, if it
    // has one.
    Ref<Error> (*AdmitAction)(Call& call, GameDetailDto& game, const Ref<ActionBase>& action);

    // Called when the player on turn has run out of time (GameStore::FindDeadline).
    void (*HandleTimeout)(HxGameProgressManager& manager);
    // These two are called after every change of a game, in this order. Then the game is saved.
    void (*UpdateProgress)(
        Call& call, GameDetailDto& game);  // updates what depends on the game, such as a ladder
    void (*PayPlayers)(Call& call, GameDetailDto& game);  // counts statistics and pays rewards
};

extern const Mode ClassicGames, ModernGames, ExpressGames, BlitzGames, CoachedGames, ChallengeGames;
extern const Mode Duels, Gauntlets, Adventures, ArenaGames, DailyPuzzles, Showdowns;

}
