// For tests of what opens only at a higher level.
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

struct Pupil : Match {
    Pupil() { settings["inventory-adjust-may-credit"] = "true"; }

    template <class R>
    Ref<ResponseOf<R>> Post(const Text& route, Ref<Record> request) {
        Ref<ResponseOf<R>> answer;
        const auto post = NetworkRequestConfig::Post(route, request);
        Service<INetworkRequestService>()->SendNetworkRequest<R>(post, [&](auto response) { answer = response; });
        Until([&] { return answer != nullptr; });
        return answer;
    }
    void Credit(const Text& commodity, int quantity) {
        auto credit = Make<CommodityCreditRequest>();
        credit->CommodityKey = commodity;
        credit->Quantity = quantity;
        Post<InventoryTransactionResponse>("inventory/adjust", credit);
    }
    // He has had his celebrations on an earlier day.
    void StartAtLevel(int level, int stars) {
        Start();
        Credit("Stars", stars);
        auto levels = Make<AchievementCompleteRequest>();
        for (int next = 2; next <= level; ++next) levels->Ids.push_back(next);
        Post<CompleteAchievementsResponse>("achievement/complete", levels);
        Service<ILexaroProfileService>()->SetDirty(OwnUserId());
        Quit();
        Start();
        Until([&] { return !Sees("Loading") && Service<ILexaroProfileService>()->Self()->Level == level; });
    }
    void Look(std::string_view name) {
        if (!std::getenv("LEXARO_SHOTS")) return;
        Wait(0.8);
        Shot(name);
    }
};

}
