// The lists in which game cards are shown, and the kinds and states of these cards.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class GameCardContext : int32_t {
    EMPTY = -1,
    LOBBY = 0,
    GAME = 1,               // the tray that opens after a turn
    CREATE_GAME = 2,        // the popup for new games
    EDUCATION_SUMMARY = 3,  // the results of a coached game
};
ENUM_NAMES(GameCardContext, EMPTY, LOBBY, GAME, CREATE_GAME, EDUCATION_SUMMARY)

// The kind of a card. It decides how the card is sorted and what a tap on it does.
enum class GameCardTemplates : int32_t {
    NA = 0,
    UPDATE_NEEDED = 1,
    PVP = 2,
    ARENA = 3,
    MOTD = 4,
    MATCH_HISTORY = 5,
    FACEBOOK = 6,
    NEWGAME = 7,
    PUSH = 8,
    FB_INVITE = 9,
    DUELS = 10,
    PRACTICEBOT = 11,
    NATIVE_INVITE = 12,
    LOCKED_ARENAS = 13,
    BACK_TO_LOBBY = 14,
    NEWGAME_CLASSIC = 15,
    ADDRESS_BOOK = 16,
    GAUNTLET = 17,
    DAILY_PUZZLE = 18,
    MATCH_ME = 19,
    ADVENTURES = 20,
    SHOWDOWN = 21,
    BLITZ = 22,
    MATCH_ME_LIVE = 23,
    MATCH_ME_BLITZ = 24,
    MULTIPLAYER = 31,
    MULTIPLAYER_FEATURE = 32,
    EDUCATION = 33,
};
ENUM_NAMES(GameCardTemplates, NA, UPDATE_NEEDED, PVP, ARENA, MOTD, MATCH_HISTORY, FACEBOOK, NEWGAME, PUSH,
    FB_INVITE, DUELS, PRACTICEBOT, NATIVE_INVITE, LOCKED_ARENAS, BACK_TO_LOBBY, NEWGAME_CLASSIC, ADDRESS_BOOK,
    GAUNTLET, DAILY_PUZZLE, MATCH_ME, ADVENTURES, SHOWDOWN, BLITZ, MATCH_ME_LIVE, MATCH_ME_BLITZ, MULTIPLAYER,
    MULTIPLAYER_FEATURE, EDUCATION)

// Decides in which section of the home lobby a card is shown.
enum class HomeLobbyCards : int32_t {
    PVP_RESULTS = 0,
    PVP_CHALLENGE = 1,
    PVP_PLAY = 2,
    PVP_WAITING = 3,
    PVP_UPDATE = 4,
    PVP_NUDGE = 5,
    PVP_INVITED = 6,
    PVP_FRIEND_INVITE = 15,  // a player to invite, not a game
    PVP_ALL = 19,
    ARENA = 20,
    LOCKED_ARENAS = 23,
    MATCHHISTORY = 30,
    FACEBOOK = 31,
    MOTD = 32,
    NEWGAME = 33,
    NEWGAME_CLASSIC = 34,
    PUSH = 35,
    PRACTICEBOT = 37,
    BACK_TO_LOBBY = 38,
    ADDRESS_BOOK = 39,
    MATCH_ME = 40,
    NATIVE_INVITE = 41,
    DAILY_PUZZLE = 100,
    GAUNTLET = 110,
    SHOWDOWN = 120,
    ADVENTURES = 130,
    GAME_ROOMS = 140,
    EDUCATION = 150,
    DUELS = 160,
    LOCKED_DUELS = 161,
    MULTIPLAYER_FEATURE = 170,
    MULTIPLAYER_RESULTS = 171,
    MULTIPLAYER_CHALLENGE = 172,
    MULTIPLAYER_PLAY = 173,
    MULTIPLAYER_WAITING = 174,
    MULTIPLAYER_UPDATE = 175,
    MULTIPLAYER_NUDGE = 176,
    MULTIPLAYER_INVITED = 177,
    MULTIPLAYER_ALL = 189,
    BLITZ = 190,
    MATCH_ME_BLITZ = 191,
    MATCH_ME_LIVE = 192,
};
ENUM_NAMES(HomeLobbyCards, PVP_RESULTS, PVP_CHALLENGE, PVP_PLAY, PVP_WAITING, PVP_UPDATE, PVP_NUDGE,
    PVP_INVITED, PVP_FRIEND_INVITE, PVP_ALL, ARENA, LOCKED_ARENAS, MATCHHISTORY, FACEBOOK, MOTD, NEWGAME,
    NEWGAME_CLASSIC, PUSH, PRACTICEBOT, BACK_TO_LOBBY, ADDRESS_BOOK, MATCH_ME, NATIVE_INVITE, DAILY_PUZZLE,
    GAUNTLET, SHOWDOWN, ADVENTURES, GAME_ROOMS, EDUCATION, DUELS, LOCKED_DUELS, MULTIPLAYER_FEATURE,
    MULTIPLAYER_RESULTS, MULTIPLAYER_CHALLENGE, MULTIPLAYER_PLAY, MULTIPLAYER_WAITING, MULTIPLAYER_UPDATE,
    MULTIPLAYER_NUDGE, MULTIPLAYER_INVITED, MULTIPLAYER_ALL, BLITZ, MATCH_ME_BLITZ, MATCH_ME_LIVE)

// The state of a game from the player's point of view.
enum class GameCardState : int32_t {
    PLAY = 0,
    WAITING = 1,
    RESULTS = 2,
    CHALLENGE = 3,
    EXPIRED = 4,  // the game is over, and the player has seen the results
    UPDATE = 5,
    NUDGE = 6,  // like WAITING, but the player may remind the opponent now
    AUTO_INVITE = 7,
};
ENUM_NAMES(GameCardState, PLAY, WAITING, RESULTS, CHALLENGE, EXPIRED, UPDATE, NUDGE, AUTO_INVITE)

enum class ArenaGameStates : int32_t {
    DEFAULT = 0,
    ACTIVE = 1,
    HIDDEN = 2,
    INACTIVE_REWARDS = 21,
    INACTIVE_UPCOMING = 22,
    INACTIVE_EXPIRED = 23,
    INACTIVE_FINALIZED = 24,
};
ENUM_NAMES(ArenaGameStates, DEFAULT, ACTIVE, HIDDEN, INACTIVE_REWARDS, INACTIVE_UPCOMING, INACTIVE_EXPIRED,
    INACTIVE_FINALIZED)

}
