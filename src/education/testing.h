// For tests of the coach and the exercises, which open only at a higher level.
#pragma once
#include <gtest/gtest.h>

#include "match/board/match_testing.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/achievements.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/games/game_queries.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

// The server lets the client give itself anything, such as the experience for a higher level.
struct Pupil : Match {
    Pupil() { settings["inventory-adjust-may-credit"] = "true"; }

    template <class R>
    Ref<ResponseOf<R>> Post(const Text& route, Ref<Record> request) {
        Ref<ResponseOf<R>> answer;
        TypedRequest<R> post{NetworkRequestConfig::Post(route, request)};
        Service<INetworkRequestService>()->SendNetworkRequest(
            std::move(post), [&](auto response) { answer = response; });
        WaitUntil([&] { return answer != nullptr; });
        return answer;
    }
};

}
