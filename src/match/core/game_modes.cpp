/*
 * Holds the traits of the game modes as constant rows and finds the row for a mode. Callers ask
 * ModeOf for a row and read its fields, instead of comparing modes themselves. The rows don't
 * build on each other: each one spells out its values, so a change to one leaves the others as
 * they are, and a new field needs a value in each. Designated initializers must keep the order in
 * which ModeRow declares its fields. A field left out would silently take its default.
 */
#include "match/core/api/game_modes.h"

#include "framework/shell/api/navigation_views.h"
#include "sdk/ads/api/enums/ads.h"
#include "sdk/ads/api/placement.h"

namespace Lexaro {

namespace ModeRows {

using enum LexaroRulesType;
using enum NavigationViews;
using enum SquareTemplate;

// Not played on this client's board, or a mode of later versions.
constexpr ModeRow elsewhere{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "",
    .View = NONE, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = false,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = nullptr, .TurnOpportunity = AdsOpportunityId::NONE,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// Unlike elsewhere, this row has a board view, round starts by default, turn adverts, and tells
// peers. It is the only row with IsStreamline, and shares HasNextGame with modern alone.
// TurnAdvert and TurnOpportunity belong together in all the rows: either both name something, as
// here, or they are nullptr and NONE. Setting just one of them would break that pairing.
constexpr ModeRow classic{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = true, .IsPersistentPvP = true, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = true, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "lexaro",
    .View = GAME_LEXARO, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = true,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = true,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = AdsPlacement::CLASSIC_TURN_INTERSTITIAL, .TurnOpportunity = AdsOpportunityId::CLASSIC_TURN,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = true, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// Differs from classic in five values: IsStreamline is off, while IsModern, ShowPowerMeter and
// NeedsServer are on, and the help trigger is its own. The turn adverts and the analytics family
// are those of classic, so figures grouped by them mix the two modes. NeedsServer and
// IsPlayedOffline are both true here, so they aren't opposites, and code must not work out one
// from the other.
constexpr ModeRow modern{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = true, .IsPersistentPvP = true, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = true, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "lexaro",
    .View = GAME_LEXARO, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = true,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = true,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_MODERN", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = true, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = AdsPlacement::CLASSIC_TURN_INTERSTITIAL, .TurnOpportunity = AdsOpportunityId::CLASSIC_TURN,
    .IsPlayedOffline = true, .NeedsServer = true, .TellsPeers = true, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// A timed mode for one player, with a view, a header and an extension of its own. This is the only
// row that forbids forfeiting, though cancelling stays possible. Like duel and gauntlet, it turns
// toasts off and shows no ledge header. The two strings of HeaderAsset name the header and the
// bundle that holds it, and must match the assets letter for letter, including the uneven use of
// capitals among the rows.
constexpr ModeRow sitNGo{
    .IsSinglePlayer = true, .IsRealTime = true, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false,
    .LimitedRules = ONE_PLAYER_TIMED, .TurnsSharedBy = 1, .AnalyticsFamily = "arenas",
    .View = GAME_ARENA_LEXARO, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = false,
    .CustomHeader = HeaderAsset{"Rush_Header", "gamemodes/lexaro/prefabs.ab"}, .HelpTrigger = "CLICK_BOARD_INFO_SIT_N_GO",
    .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED, .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false,
    .CanShowLedgeHeader = false, .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false,
    .ShouldInstantUpdateTiles = false, .ShouldRegenerateSquares = true, .ShouldDisableToasts = true,
    .ShouldShowEOTT = true,
    .TurnAdvert = nullptr, .TurnOpportunity = AdsOpportunityId::NONE,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = false, .CanCancel = true, .Extension = ModeRow::ARENA_EXTENSION,
};
// Close to classic, but this is the only row that needs an express key, and it has its own booster
// and turn placements. TurnsSharedBy is 2 in the rows with rules for two players, here and in
// duel, and 1 in the others, so LimitedRules and TurnsSharedBy have to change together.
// HasNextGame is off although the view and the analytics family are the same as for classic.
constexpr ModeRow express{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = true, .IsPersistentPvP = true, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = true, .ChangesBoards = false,
    .LimitedRules = TWO_PLAYER_TURNBASED, .TurnsSharedBy = 2, .AnalyticsFamily = "lexaro",
    .View = GAME_LEXARO, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = true,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_EXPRESS", .BoosterPlacementId = AdsPlacement::EXPRESS_BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = AdsPlacement::EXPRESS_TURN_INTERSTITIAL, .TurnOpportunity = AdsOpportunityId::EXPRESS_TURN,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = true, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// The only row that tells no news, isn't played offline and hides the boost info. Its matches
// appear neither in the history nor in the list once they are over, and with View at NONE there is
// no view to open for them. IsPvP is false although the rules are for two players, so code that
// looks for duels must ask IsDuel.
constexpr ModeRow duel{
    .IsSinglePlayer = false, .IsRealTime = true, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = false, .IsDuel = true,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false,
    .LimitedRules = TWO_PLAYER_TIMED, .TurnsSharedBy = 2, .AnalyticsFamily = "duels",
    .View = NONE, .LeadsBackTo = LOBBY_HOME, .TellsNews = false, .IsListedWhenOver = false, .IsInHistory = false, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = false,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = false,
    .CanShowBoostInfo = false, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = true, .ShouldShowEOTT = true,
    .TurnAdvert = nullptr, .TurnOpportunity = AdsOpportunityId::NONE,
    .IsPlayedOffline = false, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// Equals elsewhere except for IsListedWhenOver: a finished puzzle leaves the list but stays in the
// history. It still needs its own row, because elsewhere also serves other modes, whose finished
// games remain listed.
constexpr ModeRow dailyPuzzle{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "",
    .View = NONE, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = false, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = false,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = nullptr, .TurnOpportunity = AdsOpportunityId::NONE,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// The only row that changes boards, starts rounds instantly, updates tiles instantly and changes
// the overtime header. It is also the only one that doesn't lead back to LOBBY_HOME: the player
// returns to the gauntlet's own lobby popup. Its advert is therefore tied to the change of board,
// although the fields are named after turns. The header comes from the same bundle as that of
// sitNGo, so moving that bundle concerns both rows.
constexpr ModeRow gauntlet{
    .IsSinglePlayer = true, .IsRealTime = false, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = true,
    .LimitedRules = ONE_PLAYER_TURNBASED, .TurnsSharedBy = 1, .AnalyticsFamily = "gauntlet",
    .View = GAME_GAUNTLET, .LeadsBackTo = POPUP_LOBBY_GAUNTLET, .TellsNews = true,
    .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = true, .ShouldDefaultRoundStart = true,
    .CustomHeader = HeaderAsset{"Gauntlet_header", "gamemodes/lexaro/prefabs.ab"}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC",
    .BoosterPlacementId = AdsPlacement::GAUNTLET_BOOSTER_REWARDED, .DefaultSquare = Default, .PremiumSquare = Premium,
    .ShouldChangeOvertimeHeader = true, .CanShowLedgeHeader = false, .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false,
    .ShouldReshuffle = false, .ShouldInstantUpdateTiles = true, .ShouldRegenerateSquares = true, .ShouldDisableToasts = true,
    .ShouldShowEOTT = true,
    .TurnAdvert = AdsPlacement::GAUNTLET_CHANGE_BOARD_INTERSTITIAL, .TurnOpportunity = AdsOpportunityId::GAUNTLET_CHANGE_BOARD,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::GAUNTLET_EXTENSION,
};
// The board behaves differently here than in the other rows: it can zoom, reshuffles, has its own
// square templates, doesn't regenerate its squares, and isn't refreshed when the client comes back
// from the background. IsSinglePlayer is false although the rules are ONE_PLAYER_SCORE, so the two
// can't stand in for each other. Finished games stay listed but don't enter the history, the
// reverse of dailyPuzzle.
constexpr ModeRow adventure{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = true, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false,
    .LimitedRules = ONE_PLAYER_SCORE, .TurnsSharedBy = 1, .AnalyticsFamily = "",
    .View = NONE, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = false, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = false,
    .CustomHeader = HeaderAsset{"Adventures_header", "gamemodes/adventures/prefabs.ab"}, .HelpTrigger = "CLICK_BOARD_INFO_ADVENTURES",
    .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED, .DefaultSquare = AdventuresDefault, .PremiumSquare = AdventuresPremium,
    .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true, .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = true,
    .ShouldReshuffle = true, .ShouldInstantUpdateTiles = false, .ShouldRegenerateSquares = false, .ShouldDisableToasts = false,
    .ShouldShowEOTT = true,
    .TurnAdvert = AdsPlacement::ADVENTURES_TURN_INTERSTITIAL, .TurnOpportunity = AdsOpportunityId::ADVENTURES_TURN,
    .IsPlayedOffline = true, .NeedsServer = true, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = false,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// Differs from dailyPuzzle only in its view, which is the popup of the event's lobby and not a
// board.
constexpr ModeRow showdown{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = false, .IsPersistentPvP = false, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "",
    .View = POPUP_SHOWDOWN_EVENT_LOBBY, .LeadsBackTo = LOBBY_HOME, .TellsNews = true,
    .IsListedWhenOver = false, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = false,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = nullptr, .TurnOpportunity = AdsOpportunityId::NONE,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};
// Takes the power meter and the need for a server from modern, but has its own help and adverts,
// stays out of the history and tells no peers. It is the only row with CanCancel off, while
// forfeiting is allowed, so it is the counterpart of sitNGo, where just the cancelling is
// possible.
constexpr ModeRow blitz{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = true, .IsPersistentPvP = true, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = false, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "",
    .View = GAME_LEXARO, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = false, .HasNextGame = false,
    .ShouldAutoEnterMatch = false, .CanDeclineMatch = true, .ShouldShowMatchStartCloseButton = true, .CanNavigateToOpponentProfile = true,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = true,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_BLITZ", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = true, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = true,
    .TurnAdvert = AdsPlacement::BLITZ_TURN_INTERSTITIAL, .TurnOpportunity = AdsOpportunityId::BLITZ_TURN,
    .IsPlayedOffline = true, .NeedsServer = true, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = false, .Extension = ModeRow::NO_EXTENSION,
};
// The only row where IsPersistentPvP and IsPvP differ: it counts as persistent without being PvP,
// so a check of one doesn't cover the other. The match is entered automatically, and to go with
// that, the player can neither decline it nor close its start screen. The way to the opponent's
// profile is shut too, and EOTT isn't shown. No other row sets any of these five values this way.
constexpr ModeRow education{
    .IsSinglePlayer = false, .IsRealTime = false, .IsPvP = false, .IsPersistentPvP = true, .IsAdventures = false, .IsDuel = false,
    .IsStreamline = false, .IsModern = false, .IsCoached = true, .NeedsExpressKey = false, .ChangesBoards = false, .LimitedRules = REGULAR,
    .TurnsSharedBy = 1, .AnalyticsFamily = "",
    .View = GAME_LEXARO, .LeadsBackTo = LOBBY_HOME, .TellsNews = true, .IsListedWhenOver = true, .IsInHistory = true, .HasNextGame = false,
    .ShouldAutoEnterMatch = true, .CanDeclineMatch = false, .ShouldShowMatchStartCloseButton = false, .CanNavigateToOpponentProfile = false,
    .IsInstantRoundStart = false, .ShouldDefaultRoundStart = true,
    .CustomHeader = HeaderAsset{}, .HelpTrigger = "CLICK_BOARD_INFO_CLASSIC", .BoosterPlacementId = AdsPlacement::BOOSTER_REWARDED,
    .DefaultSquare = Default, .PremiumSquare = Premium, .ShouldChangeOvertimeHeader = false, .CanShowLedgeHeader = true,
    .CanShowBoostInfo = true, .ShowPowerMeter = false, .CanZoom = false, .ShouldReshuffle = false, .ShouldInstantUpdateTiles = false,
    .ShouldRegenerateSquares = true, .ShouldDisableToasts = false, .ShouldShowEOTT = false,
    .TurnAdvert = AdsPlacement::EDUCATION_INTERSITIAL, .TurnOpportunity = AdsOpportunityId::EDUCATION_TURN,
    .IsPlayedOffline = true, .NeedsServer = false, .TellsPeers = false, .ShouldRefreshBoardWhenComingFromBackground = true,
    .CanForfeit = true, .CanCancel = true, .Extension = ModeRow::NO_EXTENSION,
};

}

// The row is a constant that lives as long as the program, so callers may keep the reference and
// needn't check for a missing row. The enumerators brought in here hide equal names that come from
// ModeRows, where other enums are opened as well. Modes are written in capitals and rows in camel
// case, so CLASSIC is the mode and classic its row.
const ModeRow& ModeOf(GameMode mode) {
    using namespace ModeRows;
    using enum GameMode;
    // There is no default label, so a compiler that warns about unhandled enumerators can point
    // out a new mode without a case.
    switch (mode) {
    // These four modes share one row, so the row can't tell them apart. Code that needs the
    // difference must look at the mode itself.
    case UNKNOWN:
    case TOURNAMENT:
    case LEXARO_DOT_COM:
    case MODERN_PVE: return elsewhere;
    case CLASSIC: return classic;
    case MODERN: return modern;
    case SIT_N_GO: return sitNGo;
    case EXPRESS: return express;
    case DUEL: return duel;
    case DAILY_PUZZLE: return dailyPuzzle;
    case GAUNTLET: return gauntlet;
    case ADVENTURE: return adventure;
    case SHOWDOWN: return showdown;
    case BLITZ: return blitz;
    case EDUCATION: return education;
    }
    // A GameMode can hold a number that none of its enumerators has, for example after a cast.
    // Such a value skips all the cases and gets the same row as UNKNOWN.
    return elsewhere;
}

}
