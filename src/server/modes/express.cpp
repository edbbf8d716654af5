// Express games have a small board and few turns. content/server/express.json lists their events.
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/clock.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/api/store_front_contexts.h"
#include "server/core/content.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/modes/calendar.h"

namespace Lexaro::Server {

namespace {

// Holds the express content and turns it into an offer and into games. PrepareExpress checks the
// loaded file, MakeExpressOffer combines it with the calendar's current round, and both the event
// list and CreateExpressGame start from that offer, so they describe events in the same way. The
// ExpressGames mode at the end connects game creation to the board game host.
struct ExpressFile : Record {
    int DefaultBoardLayoutSize = 0;
    Ref<Server::Calendar> Calendar;
    std::vector<Ref<LexaroExpressEventDto>> Events;  // the dates come from the calendar

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

RECORD(ExpressFile, DefaultBoardLayoutSize = 1, Calendar = 2, Events = 3);

}

// For example, size 11 gives rules/boards/express_11.txt in the content folder.
static std::filesystem::path BoardFileFor(int size) {
    return ContentFolder() / Concat("rules/boards/express_", size, ".txt");
}

// Checks the default size and the size of every event, so that a missing board file is reported
// here and not when a player creates a game. With a default of 11 and events of 11 and 9, it looks
// for 11, 11 and 9; a duplicate only repeats the check.
static void PrepareExpress(ExpressFile& file) {
    CheckCalendar(file);
    std::vector sizes{file.DefaultBoardLayoutSize};
    for (auto& event : file.Events) sizes.push_back(event->BoardLayoutSize);
    for (int size : sizes) {
        if (!std::filesystem::exists(BoardFileFor(size))) {
            throw FormatError(Concat("content/rules/boards has no express_", size, ".txt"));
        }
    }
    TakeTurns("express", *file.Calendar, file.Events, &LexaroExpressEventDto::Key);
}

static const Content<ExpressFile> expressFile{"express.json", PrepareExpress};

// Builds a new offer on each call, with exactly one event: the one that the current round picks.
static Ref<LexaroExpressResponse> MakeExpressOffer() {
    auto offer = Make<LexaroExpressResponse>();
    offer->DefaultBoardLayoutSize = expressFile->DefaultBoardLayoutSize;
    const Round round = expressFile->Calendar->Current();
    // The copy is needed because the round's number and dates are written into the event below,
    // while expressFile is shared by all requests.
    auto event = DeepCopy(round.PickFrom(expressFile->Events));
    event->Id = round.Number;
    event->StartDate = round.Start;
    event->EndDate = round.End;
    event->GracePeriod = TimeSpan::FromMinutes(10);  // for players who are just starting a game
    event->Active = true;
    offer->Events = {event};
    return offer;
}

// The default turn limit comes from the settings, although the default board size comes from
// express.json.
static int DefaultTurnLimit() {
    return Settings::ExpressRules()->TurnLimit;
}

static Ref<Response> ListExpressEvents(Call&) {
    return Response::Success<LexaroExpressResponse>(MakeExpressOffer());
}

// Only boosts that take no time, at the same prices as in modern games.
static void AddQuickBoosts(GameDetailDto& game) {
    using enum BoostType;
    AddBoosts(game, FreeBoosts,
        {{QuickWordBoost, 2}, {SwapTileBoost, 2}, {BlankTileBoost, 1}, {WordHintBoost, 2},
            {ScholarBoost, 1}});
    // The context names MODERN although the game itself is EXPRESS, which keeps the modern prices.
    // GetParcelOrFail needs the boosts parcel, so this stays after AddBoosts.
    GetParcelOrFail<BoostsDataParcel>(game.Data)->BoostStorefrontContext =
        StoreFrontContexts::GameBoosts(GameType::LEXARO, GameMode::MODERN);
}

// Uses the board and the turns of the event that the request names, if it is running, or else the defaults.
static Ref<Response> CreateExpressGame(Call& call, const LexaroGameCreateRequest& request) {
    const auto players = FindPlayers(call, request, 2);
    auto offer = MakeExpressOffer();
    auto event = std::ranges::find_if(offer->Events, [&](auto& each) {
        return each->Key == request.ExpressKey && each->Active && Now() < each->EndDate + each->GracePeriod;
    });
    // A key that matches no running event is not an error: the game then gets the default board
    // and turn limit.
    const bool usesDefaults = event == offer->Events.end();
    const int size = usesDefaults ? offer->DefaultBoardLayoutSize : (*event)->BoardLayoutSize;
    auto game =
        NewClassicGame(NewGameId(), players, ReadBoard(BoardFileFor(size), request.Locale), request.Locale);

    auto limit = Make<TurnLimitDataParcel>();
    limit->TurnLimit = usesDefaults ? DefaultTurnLimit() : (*event)->Turns;
    // Using up the turns counts as a regular finish here, whereas a gauntlet level sets Lost.
    limit->StatusOnExpire = GameStatus::Won;
    game->Data.push_back(limit);
    auto express = Make<LexaroExpressDataParcel>();
    // Without an event, the parcel is still added, but its key stays unset.
    if (!usesDefaults) express->ExpressKey = (*event)->Key;
    game->Data.push_back(express);
    game->Config->Modules.insert(game->Config->Modules.end(), {"ExpressGameModule", "TurnLimitGameModule"});
    game->GameMode = GameMode::EXPRESS;
    AddQuickBoosts(*game);
    CopyRequestDetails(*game, request);
    // The parcels, modules, mode and boosts must be in place before the game begins, and saving
    // comes last so that the stored game includes the start.
    BeginGame(call, game);
    return SaveNewGame(call, game);
}

const Mode ExpressGames{
    .GameMode = GameMode::EXPRESS,
    .Host = BoardGames,
    .LockKey = nullptr,
    .Create = CreateExpressGame,
    .AdmitAction = AdmitBoardAction<Posted::WithBoosts>,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = DoNothing,
    .PayPlayers = PayForTurnsAndWin,
};

Routes ExpressRoutes() {
    return {{Api::ListExpressEvents, ListExpressEvents}};
}

}
