// Which cards a list shows, in which order, and how many of those that come in numbers.
#pragma once
#include "app/games/api/game_card.h"
#include "metagame/api/dynamic_configs.h"

namespace Lexaro {

// Each number is the SortIndex of a kind of card: the smallest comes first, one below 1 hides it. A …_MAXIMUM is a count.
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

    GameCardSortConfig();  // with what holds where the server's says nothing
    static Ref<GameCardSortConfig> Default(GameCardContext context);
    static Ref<GameCardSortConfig> HomeLobby();  // shows everything: its sections choose

    bool ShowArena() const { return ARENA_MAXIMUM >= 1 && std::max(ARENA_ACTIVE, ARENA_REWARDS) >= 1; }
    bool ShowPVP() const {
        return PVP_MAXIMUM >= 1 && std::max({PVP_RESULTS, PVP_CHALLENGE, PVP_PLAY, PVP_WAITING}) >= 1;
    }
    bool ShouldShowMultiplayer() const {
        return MULTIPLAYER_MAXIMUM >= 1 &&
            std::max({MULTIPLAYER_RESULTS, MULTIPLAYER_CHALLENGE, MULTIPLAYER_PLAY, MULTIPLAYER_WAITING}) >=
            1;
    }
    bool Shows(GameCardTemplates kind) const;  // of the kinds with one card

    void Sort(const GameCards& cards) const;  // gives each its SortIndex; they stay where they are
    void Filter(GameCards& cards) const;  // of too many, those nearest the end stay

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
