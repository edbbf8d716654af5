/*
 * Holds the list of bots in memory and answers questions about users and games by scanning it.
 * Init takes the list from the disk cache if it can and refreshes it at low priority; otherwise
 * the start waits for the first answer to Refresh. Refresh replaces the list and its saved copy
 * together. Until a list has arrived, no user counts as a bot.
 */
#include "metagame/progression/bot_service.h"

#include "framework/mvvm/measured_step.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"

namespace Lexaro {

static CacheKey BotCacheKey() {
    return {"BotCacheKey", 2};
}

void BotService::Init() {
    Answer<> done = Measured("BotService.Init", std::move(OnInitCallback));
    auto savedBots = Service<DiskBasedCache>()->Get<Ref<BotGetResponse>>(BotCacheKey());
    if (!savedBots) {
        // `done` travels with the request here and is called even if that fails, so the start goes
        // on with an empty list.
        return Refresh(Measured("BotService.FirstRefresh", std::move(done)), NetworkRequestPriority::High);
    }
    _bots = savedBots->Bots;
    Refresh(nullptr, NetworkRequestPriority::Low);
    done();
}

void BotService::Refresh(Answer<> callback, NetworkRequestPriority priority) {
    // The answer may come after the service is gone. Then the list is left alone, but the callback
    // is still called.
    auto onAnswer = [self = Weak(this), callback = std::move(callback)](
                        const Ref<ResponseOf<BotGetResponse>>& answer) {
        // A failed or empty answer keeps the previous list, both in memory and on disk.
        if (self && answer->IsSuccess && answer->Data && !answer->Data->Bots.empty()) {
            self->_bots = answer->Data->Bots;
            Service<DiskBasedCache>()->Set(BotCacheKey(), answer->Data);
        }
        callback();
    };
    Service<INetworkRequestService>()->SendNetworkRequest(Api::ListBots().At(priority), std::move(onAnswer));
}

bool BotService::IsPracticeBot(int userId) const {
    return std::ranges::any_of(
        _bots, [&](auto& bot) { return bot->UserId == userId && bot->Identity == BotIdentity::PRACTICE; });
}

bool BotService::IsComputer(int userId) const {
    return std::ranges::any_of(_bots, [&](auto& bot) { return bot->UserId == userId; });
}

bool BotService::IsAnyBotGameActive() const {
    return std::ranges::any_of(Service<IGameDataService>()->Games(), [&](auto& game) {
        return !game->IsGameOver() &&
            std::ranges::any_of(game->Players, [&](auto& player) { return IsPracticeBot(player->UserId); });
    });
}

std::vector<Ref<TransportBot>> BotService::GetManyBotsByIdentity(BotIdentity identity) const {
    // Filters a copy, so that `_bots` keeps the bots of the other identities.
    auto bots = _bots;
    std::erase_if(bots, [&](auto& bot) { return bot->Identity != identity; });
    return bots;
}

Ref<TransportBot> BotService::GetSingleBotByIdentity(BotIdentity identity, bool returnFirst) const {
    auto bots = GetManyBotsByIdentity(identity);
    return returnFirst && !bots.empty() ? bots[0] : PickRandom(bots);
}

}
