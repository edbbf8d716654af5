// What a request looks like to the function that answers it.
#pragma once
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/error_row.h"
#include "server/core/database.h"
#include "server/core/packing.h"
#include "server/core/push.h"

namespace Lexaro::Server {

inline std::string serverUrl;  // known once the server listens
inline std::filesystem::path uploads;  // the folder of the pictures that players have sent

class Router;

struct Call {
    Router& router;
    Database& database;
    Push& push;
    int userId = 0;                // 0: nobody is signed in
    std::vector<Text> names;       // what stands in place of each {} of the route
    OrderedMap<Text, Text> query;
    ByteView body;
    bool isBatched = false;

    template <class R>
    Ref<R> Body() const { return Unpack<R>(body); }
};

// Most answer only somebody who is signed in.
struct Route {
    using Answer = Ref<Response> (*)(Call& call);  // null: nothing yet; the request waits, unless it is one of a batch, and is run again

    template <class Body, class Data>
    Route(const Endpoint<Body, Data>& endpoint, Answer answer, bool everybody = false) : endpoint(endpoint), answer(answer), everybody(everybody) {
        if constexpr (std::derived_from<Body, Record>) body = &Body::record;
    }

    EndpointBase endpoint;
    Answer answer;
    bool everybody;
    const RecordType* body = nullptr;  // none: nothing is sent, or no single record
};
using Routes = std::vector<Route>;

Routes AccountRoutes();
Routes PlayerRoutes();
Routes FriendRoutes();
Routes InviteRoutes();
Routes LeaderboardRoutes();
Routes ContactRoutes();
Routes BlockRoutes();
Routes ChatRoutes();
Routes GameRoomRoutes();
Routes TournamentRoutes();
Routes ContentRoutes();
Routes DefinitionRoutes();
Routes GameRoutes();
Routes ExpressRoutes();
Routes DuelRoutes();
Routes GauntletRoutes();
Routes PuzzleRoutes();
Routes ShowdownRoutes();
Routes ArenaRoutes();
Routes AdventureRoutes();
Routes InventoryRoutes();
Routes StoreRoutes();
Routes PrizeBoxRoutes();
Routes CollectionRoutes();
Routes InboxRoutes();
Routes LevelRoutes();
Routes MetagameRoutes();
Routes LooksRoutes();
Routes CharmRoutes();
Routes CoachingRoutes();
Routes RatingRoutes();
Routes LiveOpsRoutes();
Routes QuestRoutes();
Routes LiveMatchRoutes();
Routes ResidentRoutes();
Routes PushRoutes();

}
