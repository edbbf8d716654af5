// Decides which cards a list shows, in which order, and how many games, arenas and multiplayer games at most.
#pragma once
#include "app/games/api/game_card.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

// Each number is the SortIndex of one kind of card: the smallest comes first, and a number below 1 hides the
// kind. Members that end with _MAXIMUM limit the number of cards instead.
struct GameCardSortConfig : DynamicConfigModel {
    GameCardContext CONTEXT = GameCardContext::EMPTY;
    int PVP_LIVEPVP_INVITED, TOURNAMENT_PLAY, TOURNAMENT_WAITING, TOURNAMENT_RESULTS;
    int PVP_RESULTS, PVP_CHALLENGE, PVP_PLAY, PVP_NUDGE, PVP_WAITING, PVP_MAXIMUM, PVP_UPDATE, PVP_INVITED;
    int ARENA_ACTIVE, ARENA_REWARDS, ARENA_MAXIMUM;
    int DUELS, PRACTICEBOT, BACK_TO_LOBBY, MATCHHISTORY, FACEBOOK, MOTD, NEWGAME, NEWGAME_CLASSIC, PUSH,
        FB_INVITE, NATIVE_INVITE;
    int ADDRESS_BOOK, DAILY_PUZZLE, MATCH_ME, SHOWDOWN, GAUNTLET, ADVENTURES, EDUCATION, LOCKED_DUELS,
        LOCKED_ARENAS;
    int MULTIPLAYER_FEATURE = 700, MULTIPLAYER_RESULTS = 701, MULTIPLAYER_CHALLENGE = 702,
        MULTIPLAYER_PLAY = 703;
    int MULTIPLAYER_NUDGE = 704, MULTIPLAYER_WAITING = 705, MULTIPLAYER_UPDATE = 706,
        MULTIPLAYER_MAXIMUM = 707;
    int MATCH_ME_LIVE;

    GameCardSortConfig();  // sets the defaults for all that the server doesn't send
    static Ref<GameCardSortConfig> Default(GameCardContext context);
    static Ref<GameCardSortConfig> HomeLobby();  // shows all kinds, because the lobby's sections choose

    bool ShowArena() const { return ARENA_MAXIMUM >= 1 && std::max(ARENA_ACTIVE, ARENA_REWARDS) >= 1; }
    bool ShowPVP() const {
        return PVP_MAXIMUM >= 1 && std::max({PVP_RESULTS, PVP_CHALLENGE, PVP_PLAY, PVP_WAITING}) >= 1;
    }
    bool ShouldShowMultiplayer() const {
        const int highest =
            std::max({MULTIPLAYER_RESULTS, MULTIPLAYER_CHALLENGE, MULTIPLAYER_PLAY, MULTIPLAYER_WAITING});
        return MULTIPLAYER_MAXIMUM >= 1 && highest >= 1;
    }
    bool Shows(GameCardTemplates kind) const;  // only for kinds of which a list has a single card

    void Sort(const GameCards& cards) const;  // sets each card's SortIndex, but leaves their order alone
    void Filter(GameCards& cards) const;  // drops hidden cards, and the first ones of too many

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
