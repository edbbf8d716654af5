// What the client does in each game mode. Each table answers one question and has one column for each mode.
//
//   if (GameModeExtensions::IsPvP(game->GameMode)) …
//
// Answers that depend on the kind of rules are in rules_types.h, those that the server needs, too, in
// rules/board/mode_rules.h. No other code compares a GameMode. A new mode needs a column in every table;
// without it, nothing compiles.
#pragma once
#include "framework/shell/api/navigation_views.h"
#include "match/core/api/enums/squares.h"
#include "match/core/api/rules_types.h"
#include "rules/board/mode_rules.h"
#include "sdk/ads/api/enums/ads.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

struct HeaderAsset {
    const char* Name = nullptr;
    const char* Bundle = nullptr;
};

enum class RoundExtensionKind { NONE, ARENA, GAUNTLET };

namespace GameModeExtensions {

// clang-format off: each letter in a table stands below its column's heading

// The columns, each with its letter in capitals: ? unknown, Classic, Modern, Tournament, Sit-n-go, Express,
// Duel, daily Puzzle, Gauntlet, Adventure, sHowdown, Blitz, Web (LEXARO_DOT_COM), Lesson (EDUCATION),
// modern pVe.

// ---- What kind of match it is ----

//                                      ?CMTSEDPGAHBWLV
inline constexpr Modes IsSinglePlayer {"----x---x------"};
inline constexpr Modes IsRealTime     {"----x-x--------"};
inline constexpr Modes IsPvP          {"-xx--x-----x---"};
inline constexpr Modes IsPersistentPvP{"-xx--x-----x-x-"};
inline constexpr Modes IsAdventures   {"---------x-----"};
inline constexpr Modes IsDuel         {"------x--------"};
using ModeRules::IsStreamline;
inline constexpr Modes IsModern       {"--x------------"};  // the standard mode
// A coach comments on the player's moves.
inline constexpr Modes IsCoached      {"-------------x-"};
// The mode is offered only while its event runs. The event also sets the number of turns.
inline constexpr Modes NeedsExpressKey{"-----x---------"};
// The player goes on to the next board without leaving the match.
inline constexpr Modes ChangesBoards  {"--------x------"};

// The kind of rules in a match with a turn limit, and how many players share that limit.
inline constexpr ByMode<LexaroRulesType> LimitedRules{"----sed-ga-----", {
    {'-', LexaroRulesType::REGULAR},
    {'s', LexaroRulesType::ONE_PLAYER_TIMED},
    {'e', LexaroRulesType::TWO_PLAYER_TURNBASED},
    {'d', LexaroRulesType::TWO_PLAYER_TIMED},
    {'g', LexaroRulesType::ONE_PLAYER_TURNBASED},
    {'a', LexaroRulesType::ONE_PLAYER_SCORE},
}};
inline constexpr ByMode<int> TurnsSharedBy{"-----22--------", {{'-', 1}, {'2', 2}}};

// ---- Outside the match ----

//                                       ?CMTSEDPGAHBWLV
// A toast tells the player that the opponent has played.
inline constexpr Modes ShowsTurnToasts {"xxxxxx-xxxxxxxx"};
inline constexpr Modes IsListedWhenOver{"xxxxxx--xx-xxxx"};
inline constexpr Modes IsInHistory     {"xxxxxx-xx-x-xxx"};
inline constexpr Modes HasNextGame     {"-xx------------"};

inline constexpr ByMode<NavigationViews> View{"-ll-al--g-hl-l-", {
    {'-', NavigationViews::NONE},
    {'l', NavigationViews::GAME_LEXARO},
    {'a', NavigationViews::GAME_ARENA_LEXARO},
    {'g', NavigationViews::GAME_GAUNTLET},
    {'h', NavigationViews::POPUP_SHOWDOWN_EVENT_LOBBY},
}};
inline constexpr ByMode<NavigationViews> LeadsBackTo{
    "--------g------", {{'-', NavigationViews::LOBBY_HOME}, {'g', NavigationViews::POPUP_LOBBY_GAUNTLET}}};
inline constexpr ByMode<const char*> AnalyticsFamily{
    "-ll-ald-g------", {{'-', ""}, {'l', "lexaro"}, {'a', "arenas"}, {'d', "duels"}, {'g', "gauntlet"}}};

// ---- Before the match ----

//                                                      ?CMTSEDPGAHBWLV
inline constexpr Modes ShouldAutoEnterMatch           {"-------------x-"};
inline constexpr Modes CanDeclineMatch                {"xxxxxxxxxxxxx-x"};
inline constexpr Modes ShouldShowMatchStartCloseButton{"xxxxxxxxxxxxx-x"};
inline constexpr Modes CanNavigateToOpponentProfile   {"xxxxxxxxxxxxx-x"};
inline constexpr Modes IsInstantRoundStart            {"--------x------"};
inline constexpr Modes ShouldDefaultRoundStart        {"-xx--x--x--x-x-"};

// ---- On the board ----

//                                                 ?CMTSEDPGAHBWLV
inline constexpr Modes ShouldChangeOvertimeHeader{"--------x------"};
inline constexpr Modes CanShowLedgeHeader        {"xxxx-x-x-xxxxxx"};
inline constexpr Modes CanShowBoostInfo          {"xxxxxx-xxxxxxxx"};
inline constexpr Modes ShowPowerMeter            {"--x--------x---"};
inline constexpr Modes CanZoom                   {"---------x-----"};
inline constexpr Modes ShouldReshuffle           {"---------x-----"};
inline constexpr Modes ShouldInstantUpdateTiles  {"--------x------"};
inline constexpr Modes ShouldRegenerateSquares   {"xxxxxxxxx-xxxxx"};
inline constexpr Modes ShouldDisableToasts       {"----x-x-x------"};
inline constexpr Modes ShouldShowEOTT            {"xxxxxxxxxxxxx-x"};

inline constexpr ByMode<HeaderAsset> CustomHeader{"----r---ga-----", {
    {'-', {}},  // the standard header
    {'r', {"Rush_Header", "gamemodes/lexaro/prefabs.ab"}},
    {'g', {"Gauntlet_header", "gamemodes/lexaro/prefabs.ab"}},
    {'a', {"Adventures_header", "gamemodes/adventures/prefabs.ab"}},
}};
inline constexpr ByMode<SquareTemplate> DefaultSquare{
    "---------a-----", {{'-', SquareTemplate::Default}, {'a', SquareTemplate::AdventuresDefault}}};
inline constexpr ByMode<SquareTemplate> PremiumSquare{
    "---------a-----", {{'-', SquareTemplate::Premium}, {'a', SquareTemplate::AdventuresPremium}}};

// ---- Adverts ----

inline constexpr ByMode<const char*> BoosterPlacementId{"-----e--g------", {
    {'-', AdsPlacement::BOOSTER_REWARDED},
    {'e', AdsPlacement::EXPRESS_BOOSTER_REWARDED},
    {'g', AdsPlacement::GAUNTLET_BOOSTER_REWARDED},
}};
// The advert that may follow a turn, and the counter that decides how many turns lie between two adverts.
inline constexpr ByMode<const char*> TurnAdvert{"-cc--e--ga-b-l-", {
    {'-', nullptr},
    {'c', AdsPlacement::CLASSIC_TURN_INTERSTITIAL},
    {'e', AdsPlacement::EXPRESS_TURN_INTERSTITIAL},
    {'g', AdsPlacement::GAUNTLET_CHANGE_BOARD_INTERSTITIAL},
    {'a', AdsPlacement::ADVENTURES_TURN_INTERSTITIAL},
    {'b', AdsPlacement::BLITZ_TURN_INTERSTITIAL},
    {'l', AdsPlacement::EDUCATION_INTERSITIAL},
}};
inline constexpr ByMode<AdsOpportunityId> TurnOpportunity{"-cc--e--ga-b-l-", {
    {'-', AdsOpportunityId::NONE},
    {'c', AdsOpportunityId::CLASSIC_TURN},
    {'e', AdsOpportunityId::EXPRESS_TURN},
    {'g', AdsOpportunityId::GAUNTLET_CHANGE_BOARD},
    {'a', AdsOpportunityId::ADVENTURES_TURN},
    {'b', AdsOpportunityId::BLITZ_TURN},
    {'l', AdsOpportunityId::EDUCATION_TURN},
}};

// ---- Without a connection ----

//                                                                 ?CMTSEDPGAHBWLV
// Turns are stored on the device until the server can be reached.
inline constexpr Modes IsPlayedOffline                           {"xxxxxx-xxxxxxxx"};
// The board tells the player when the connection is lost.
inline constexpr Modes NeedsServer                               {"--x------x-x---"};
// The players' clients tell each other when a turn has ended the match.
inline constexpr Modes NotifiesPeers                             {"-xx--x---------"};
inline constexpr Modes ShouldRefreshBoardWhenComingFromBackground{"xxxxxxxxx-xxxxx"};

// ---- The end of the match ----

//                                 ?CMTSEDPGAHBWLV
inline constexpr Modes CanForfeit{"xxxx-xxxxxxxxxx"};
inline constexpr Modes CanCancel {"xxxxxxxxxxx-xxx"};

// The kind of round that the player can extend by buying more turns.
inline constexpr ByMode<RoundExtensionKind> Extension{"----a---g------", {
    {'-', RoundExtensionKind::NONE},
    {'a', RoundExtensionKind::ARENA},
    {'g', RoundExtensionKind::GAUNTLET},
}};

// clang-format on

}

}
