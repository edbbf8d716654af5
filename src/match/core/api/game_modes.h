// What the client offers in each mode of the game. One row a mode, and each answers every question, or it does not
// compile; nothing else compares a GameMode:
//
//   if (ModeOf(game->GameMode).IsPvP) …
//
// What the server asks, too, stands in rules/board/mode_rules.h.
#pragma once
#include "match/core/api/enums/squares.h"
#include "match/core/api/rules_types.h"
#include "rules/board/mode_rules.h"

namespace Harbix {
enum class NavigationViews : int32_t;
}

namespace Lexaro {

enum class AdsOpportunityId : int32_t;

struct HeaderAsset {
    const char* Name = nullptr;
    const char* Bundle = nullptr;
};

struct ModeRow {
    // ---- What kind of match it is ----
    bool IsSinglePlayer, IsRealTime, IsPvP, IsPersistentPvP;
    bool IsAdventures, IsDuel;
    bool IsStreamline;                // the plain game
    bool IsModern;                    // the usual one
    bool IsCoached;                   // a coach comments on the moves
    bool NeedsExpressKey;             // is offered only while its event runs, which sets the number of turns
    bool ChangesBoards;               // the next board follows without leaving the match
    LexaroRulesType LimitedRules;     // how a limit of turns is meant,
    int TurnsSharedBy;                // and how many players share it
    const char* AnalyticsFamily;

    // ---- Outside the match ----
    NavigationViews View, LeadsBackTo;
    bool TellsNews;                   // a note says that the opponent has played
    bool IsListedWhenOver, IsInHistory, HasNextGame;

    // ---- Before it starts ----
    bool ShouldAutoEnterMatch, CanDeclineMatch, ShouldShowMatchStartCloseButton, CanNavigateToOpponentProfile;
    bool IsInstantRoundStart, ShouldDefaultRoundStart;

    // ---- On the board ----
    HeaderAsset CustomHeader;         // or none: the usual one
    const char* HelpTrigger;
    std::string_view BoosterPlacementId;
    SquareTemplate DefaultSquare, PremiumSquare;
    bool ShouldChangeOvertimeHeader, CanShowLedgeHeader, CanShowBoostInfo, ShowPowerMeter, CanZoom;
    bool ShouldReshuffle, ShouldInstantUpdateTiles, ShouldRegenerateSquares;
    bool ShouldDisableToasts, ShouldShowEOTT;
    const char* TurnAdvert;           // which may come after a turn; null: none
    AdsOpportunityId TurnOpportunity; // what counts the turns between two of them

    // ---- Without a connection ----
    bool IsPlayedOffline;             // turns are kept until the server can be reached
    bool NeedsServer;                 // a lost connection is told on the board
    bool TellsPeers;                  // the players' clients talk to each other
    bool ShouldRefreshBoardWhenComingFromBackground;

    // ---- Its end ----
    bool CanForfeit, CanCancel;
    enum { NO_EXTENSION, ARENA_EXTENSION, GAUNTLET_EXTENSION } Extension;  // what more turns are sold for
};

const ModeRow& ModeOf(GameMode mode);

}
