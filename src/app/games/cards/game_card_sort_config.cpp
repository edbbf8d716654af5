/*
 * Decides which cards a list shows and which SortIndex each gets. A config starts from a column of
 * the built-in table, chosen by context or for the home lobby. Sort writes a SortIndex to each
 * card, taken from the config field that fits the card's kind and, for games, its state. Filter
 * then reads these indices, so it must run after Sort: it drops hidden cards and those beyond the
 * maximum for their kind. Shows answers the same question for a kind before any card exists.
 */
#include "app/games/api/game_card_sort_config.h"

namespace Lexaro {

namespace {

using Config = GameCardSortConfig;

// ---- Built-in configs ----

// The columns of this table. Those of the four contexts follow each other in the order of GameCardContext.
constexpr size_t BASE = 0, FIRST_CONTEXT = 1, HOME_LOBBY = 5;

// Each row names a field and its value in every column. A value below 1 hides the card, except in
// the MAXIMUM rows, which hold the number of cards allowed. PVP_PLAY, for example, is 118 in the
// lobby and 102 when creating a game. A field without a row, such as MULTIPLAYER_PLAY, isn't
// touched by FillWithBuiltIn and keeps the value it had.
constexpr struct {
    int Config::* field;
    int values[6];
} BuiltInConfigs[] = {
    // clang-format off
    //                               base lobby  game create  edu  home
    {&Config::PVP_LIVEPVP_INVITED,  {  50,    0,    0,   50,    0,   10}},
    {&Config::TOURNAMENT_PLAY,      {  70,  117,  119,   70,  119,   10}},
    {&Config::TOURNAMENT_WAITING,   {  71,  189,   -1,   71,   -1,   10}},
    {&Config::TOURNAMENT_RESULTS,   {  72,   99,   99,   72,   99,   10}},
    {&Config::PVP_RESULTS,          { 100,  100,  100,  100,  100,   10}},
    {&Config::PVP_CHALLENGE,        { 101,  120,  125,  101,  125,   10}},
    {&Config::PVP_PLAY,             { 102,  118,  120,  102,  120,   10}},
    {&Config::PVP_NUDGE,            { 106,  123,   -1,  106,   -1,   10}},
    {&Config::PVP_WAITING,          { 106,  190,   -1,  106,   -1,   10}},
    {&Config::PVP_MAXIMUM,          {  12,  200,  100,   -1,  100,   99}},
    {&Config::PVP_UPDATE,           {  -1,   -1,   -1,   -1,   -1,   10}},
    {&Config::PVP_INVITED,          {  99,  199,   98,   99,   98,   10}},
    {&Config::ARENA_ACTIVE,         { 300,   -1,  160,  300,  160,   10}},
    {&Config::ARENA_REWARDS,        { 301,   -1,   -1,   -1,   -1,   10}},
    {&Config::ARENA_MAXIMUM,        {   1,    1,    1,    3,    1,   99}},
    {&Config::DUELS,                {  -1,   -1,   -1,  498,   -1,   10}},
    {&Config::PRACTICEBOT,          {  -1,   -1,   -1,  499,   -1,   10}},
    {&Config::BACK_TO_LOBBY,        {  -1,   -1,  210,   -1,  210,   10}},
    {&Config::MATCHHISTORY,         { 500,  124,  190,   -1,  190,   10}},
    {&Config::FACEBOOK,             { 501,  130,  170,   -1,  170,   10}},
    {&Config::MOTD,                 { 200,  121,  130,   -1,  130,   10}},
    {&Config::NEWGAME,              { 201,  125,  140,   -1,  140,   10}},
    {&Config::NEWGAME_CLASSIC,      {  -1,   -1,   -1,   -1,   -1,   10}},
    {&Config::PUSH,                 { 502,  150,  170,   -1,  170,   10}},
    {&Config::FB_INVITE,            { 510,   -1,   -1,   -1,   -1,   10}},
    {&Config::NATIVE_INVITE,        { 509,  131,  165,  509,  165,   10}},
    {&Config::ADDRESS_BOOK,         { 508,  132,  175,  508,  175,   10}},
    {&Config::DAILY_PUZZLE,         {  -1,  129,  155,   -1,  155,   10}},
    {&Config::MATCH_ME,             {  -1,  122,  135,   -1,  135,   10}},
    {&Config::SHOWDOWN,             { 206,  127,  146,  206,  146,   10}},
    {&Config::GAUNTLET,             { 204,  128,  150,  204,  150,   10}},
    {&Config::ADVENTURES,           { 205,  126,  145,   -1,  145,   10}},
    {&Config::EDUCATION,            { 120,  120,  130,  120,   -1,   10}},
    {&Config::LOCKED_DUELS,         { 600,   -1,   -1,  500,   -1,   10}},
    {&Config::LOCKED_ARENAS,        { 601,   -1,   -1,  501,   -1,   10}},
    {&Config::MATCH_ME_LIVE,        {  -1,  133,  222,   -1,  222,   10}},
    // clang-format on
};

// Overwrites every field that has a row, so of several calls the last one wins.
void FillWithBuiltIn(Config& config, size_t column) {
    for (auto& row : BuiltInConfigs) config.*row.field = row.values[column];
}

// ---- The SortIndex of a card ----

int Config::* SortIndexField(GameCardTemplates kind) {
    using enum GameCardTemplates;
    // Only kinds whose index doesn't depend on the state of a game are listed here. PVP, BLITZ,
    // MULTIPLAYER and ARENA give nullptr, as do unknown kinds, so callers must check before using
    // the result.
    switch (kind) {
        case MOTD: return &Config::MOTD;
        case MATCH_HISTORY: return &Config::MATCHHISTORY;
        case FACEBOOK: return &Config::FACEBOOK;
        case NEWGAME: return &Config::NEWGAME;
        case PUSH: return &Config::PUSH;
        case FB_INVITE: return &Config::FB_INVITE;
        case DUELS: return &Config::DUELS;
        case PRACTICEBOT: return &Config::PRACTICEBOT;
        case NATIVE_INVITE: return &Config::NATIVE_INVITE;
        case LOCKED_ARENAS: return &Config::LOCKED_ARENAS;
        case BACK_TO_LOBBY: return &Config::BACK_TO_LOBBY;
        case NEWGAME_CLASSIC: return &Config::NEWGAME_CLASSIC;
        case ADDRESS_BOOK: return &Config::ADDRESS_BOOK;
        case GAUNTLET: return &Config::GAUNTLET;
        case DAILY_PUZZLE: return &Config::DAILY_PUZZLE;
        // Both kinds share one field, so they are shown or hidden together.
        case MATCH_ME:
        case MATCH_ME_BLITZ: return &Config::MATCH_ME;
        case ADVENTURES: return &Config::ADVENTURES;
        case SHOWDOWN: return &Config::SHOWDOWN;
        case MATCH_ME_LIVE: return &Config::MATCH_ME_LIVE;
        case MULTIPLAYER_FEATURE: return &Config::MULTIPLAYER_FEATURE;
        case EDUCATION: return &Config::EDUCATION;
        default: return nullptr;
    }
}

constexpr int NOWHERE = -1;  // hides the card

int SortIndexOfPvp(const Config& config, const PvPGameCard& card) {
    using enum GameCardState;
    // Only these three states have fields of their own for BLITZ. In any other state, such as
    // NUDGE, a BLITZ card goes on to the rules for PVP below.
    if (card.Template == GameCardTemplates::BLITZ) {
        if (card.GameState() == RESULTS) return config.TOURNAMENT_RESULTS;
        if (card.GameState() == WAITING) return config.TOURNAMENT_WAITING;
        if (card.GameState() == PLAY) return config.TOURNAMENT_PLAY;
    }
    // Comes before the switch, so a live game gets this index whatever its state.
    if (card.IsLivePVP) return config.PVP_LIVEPVP_INVITED;
    switch (card.GameState()) {
        // In the lobby a new game from a social invite gets 199, other games to play get 118.
        case PLAY: return card.IsNewSocialInviteGame ? config.PVP_INVITED : config.PVP_PLAY;
        case WAITING: return config.PVP_WAITING;
        case RESULTS: return config.PVP_RESULTS;
        case CHALLENGE:
        case AUTO_INVITE: return config.PVP_CHALLENGE;
        case UPDATE: return config.PVP_UPDATE;
        case NUDGE: return config.PVP_NUDGE;
        default: return NOWHERE;
    }
}

// Follows the states of SortIndexOfPvp, without the special cases for live games and social
// invites.
int SortIndexOfMultiplayer(const Config& config, const MultiplayerGameCard& card) {
    using enum GameCardState;
    switch (card.GameState()) {
        case PLAY: return config.MULTIPLAYER_PLAY;
        case WAITING: return config.MULTIPLAYER_WAITING;
        case RESULTS: return config.MULTIPLAYER_RESULTS;
        case CHALLENGE:
        case AUTO_INVITE: return config.MULTIPLAYER_CHALLENGE;
        case UPDATE: return config.MULTIPLAYER_UPDATE;
        case NUDGE: return config.MULTIPLAYER_NUDGE;
        default: return NOWHERE;
    }
}

int SortIndexOfArena(const Config& config, const ArenaGameCard& card) {
    using enum ArenaGameStates;
    // Any state not named here counts as active. Rewards have a positive index only in the base
    // and home columns, so in the four contexts a card with INACTIVE_REWARDS is hidden by default.
    switch (card.GameState) {
        case INACTIVE_REWARDS: return config.ARENA_REWARDS;
        case DEFAULT:
        case INACTIVE_UPCOMING:
        case INACTIVE_EXPIRED: return NOWHERE;
        default: return config.ARENA_ACTIVE;
    }
}

// The casts are to references and throw std::bad_cast if the card's class doesn't match its
// Template. Whoever makes a card must keep the two in step.
int SortIndexOf(const Config& config, const GameCardModelBase& card) {
    using enum GameCardTemplates;
    if (card.Template == PVP || card.Template == BLITZ) {
        return SortIndexOfPvp(config, dynamic_cast<const PvPGameCard&>(card));
    }
    if (card.Template == MULTIPLAYER) {
        return SortIndexOfMultiplayer(config, dynamic_cast<const MultiplayerGameCard&>(card));
    }
    if (card.Template == ARENA) return SortIndexOfArena(config, dynamic_cast<const ArenaGameCard&>(card));
    // A locked card has an index of its own: when creating a game, DUELS gets 500 if locked and
    // 498 if not.
    if (card.Template == DUELS && card.Locked) return config.LOCKED_DUELS;
    auto field = SortIndexField(card.Template);
    // A kind without a field keeps the SortIndex the card already has, so its maker can choose it.
    return field ? config.*field : card.SortIndex;
}

// Cards of these kinds stay even if their SortIndex is below 1. Their providers have checked already whether
// the config shows them.
bool IsAlwaysShown(GameCardTemplates kind) {
    using enum GameCardTemplates;
    static constexpr GameCardTemplates kinds[] = {
        NA, NATIVE_INVITE, BACK_TO_LOBBY, NEWGAME_CLASSIC, ADDRESS_BOOK, DAILY_PUZZLE, MATCH_ME_LIVE};
    // A number that names no member of the enum counts as always shown too.
    return std::ranges::count(kinds, kind) || !EnumDefined(kind);
}

}

// A config made without a context has the base values. Default also passes through here before it
// fills in its own column.
GameCardSortConfig::GameCardSortConfig() {
    FillWithBuiltIn(*this, BASE);
}

Ref<GameCardSortConfig> GameCardSortConfig::Default(GameCardContext context) {
    auto config = Make<Config>();
    config->CONTEXT = context;
    // The context's number is added to the first context column: CREATE_GAME, third of the four,
    // has number 2 and so reads column 3. The enum and the table must keep the same order, and a
    // context needs a column before it can be used here.
    FillWithBuiltIn(*config, FIRST_CONTEXT + size_t(context));
    return config;
}

// Starts from LOBBY so that CONTEXT is set; the second fill then replaces all values from the
// table. Here each kind has 10, so none is hidden by default, and both maximums are 99.
Ref<GameCardSortConfig> GameCardSortConfig::HomeLobby() {
    auto config = Default(GameCardContext::LOBBY);
    FillWithBuiltIn(*config, HOME_LOBBY);
    return config;
}

// False for kinds without a single field, such as PVP, whose index depends on the card. DUELS is
// judged by its unlocked field even if the card will be locked. With the default values
// DAILY_PUZZLE is shown in the lobby (129) but not when creating a game (-1).
bool GameCardSortConfig::Shows(GameCardTemplates kind) const {
    return SortIndexField(kind) && this->*SortIndexField(kind) > 0;
}

// Only assigns the indices; the order of the vector stays as it is. The cards are shared through
// Ref, so other holders see the new SortIndex as well.
void GameCardSortConfig::Sort(const GameCards& cards) const {
    for (auto& card : cards) card->SortIndex = SortIndexOf(*this, *card);
}

void GameCardSortConfig::Filter(GameCards& cards) const {
    int pvpCount = 0;
    int arenaCount = 0;
    int multiplayerCount = 0;
    // Counts from the back, so when there are too many cards those nearest the front go. With a
    // maximum of 12 and 15 PVP cards, the first three are dropped.
    for (auto& card : cards | std::views::reverse) {
        bool stays = true;
        if (card->SortIndex < 1) {
            // Decided before any counting, so hidden cards don't use up a place in the maximum.
            stays = IsAlwaysShown(card->Template);
        } else if (card->Template == GameCardTemplates::PVP || card->Template == GameCardTemplates::BLITZ) {
            // PVP and BLITZ share one count. A maximum of -1, the default when creating a game,
            // drops them all, even those with a positive index.
            stays = ++pvpCount <= PVP_MAXIMUM;
        } else if (card->Template == GameCardTemplates::ARENA) {
            stays = ++arenaCount <= ARENA_MAXIMUM;
        } else if (card->Template == GameCardTemplates::MULTIPLAYER) {
            stays = ++multiplayerCount <= MULTIPLAYER_MAXIMUM;
        }
        // Only marked here, because erasing would disturb the loop. The marked cards are removed
        // together afterwards, and the others keep their order.
        if (!stays) card = nullptr;
    }
    std::erase(cards, nullptr);
}

// The numbers belong to the record and are independent of the table above: the MULTIPLAYER fields
// have numbers here but no row there. Each number must stay unique.
const RecordType Config::record = RecordType::Of<Config>("GameCardSortConfig",
    {RECORD_FIELDS(Config, CONTEXT = 1, PVP_LIVEPVP_INVITED = 2, TOURNAMENT_PLAY = 3, TOURNAMENT_WAITING = 4,
        TOURNAMENT_RESULTS = 5, PVP_RESULTS = 6, PVP_CHALLENGE = 7, PVP_PLAY = 8, PVP_NUDGE = 9,
        PVP_WAITING = 10, PVP_MAXIMUM = 11, PVP_UPDATE = 12, PVP_INVITED = 13, ARENA_ACTIVE = 14,
        ARENA_REWARDS = 15, ARENA_MAXIMUM = 16, DUELS = 17, PRACTICEBOT = 18, BACK_TO_LOBBY = 19,
        MATCHHISTORY = 20, FACEBOOK = 21, MOTD = 22, NEWGAME = 23, NEWGAME_CLASSIC = 24, PUSH = 25,
        FB_INVITE = 26, NATIVE_INVITE = 27, ADDRESS_BOOK = 28, DAILY_PUZZLE = 29, MATCH_ME = 30,
        SHOWDOWN = 31, GAUNTLET = 32, ADVENTURES = 33, EDUCATION = 34, LOCKED_DUELS = 35, LOCKED_ARENAS = 36,
        MULTIPLAYER_FEATURE = 37, MULTIPLAYER_RESULTS = 38, MULTIPLAYER_CHALLENGE = 39, MULTIPLAYER_PLAY = 40,
        MULTIPLAYER_NUDGE = 41, MULTIPLAYER_WAITING = 42, MULTIPLAYER_UPDATE = 43, MULTIPLAYER_MAXIMUM = 44,
        MATCH_ME_LIVE = 45)});

}
