#include "metagame/progression/level_up_service.h"

#include "app/popups/api/interruptions.h"
#include "app/startup/api/auth_service.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/achievements.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/progression/packaged_manifests.h"
#include "metagame/rewards/level_up_popup.h"
#include "modes/api/blitz_clocks.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/api/records/achievements.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

using Manifest = AchievementManifestResponseV2;

static constexpr float ClaimTimeoutSeconds = 15;

static Text ErrorOf(const Ref<Response>& answer) {
    return HarbixResponse<>(answer).ToString();
}

LevelUpService::LevelUpService() {
    _lasting += DomainEvents::RegisterDomainEventHandler<AuthenticationCompleteEvent>([this](auto&) {
        _isAuthenticated = true;
        CheckLevelup();
    });
    _lasting +=
        DomainEvents::RegisterDomainEventHandler<ClearCacheEvent>([this](auto&) { _areLevelsReady = false; });
}

// ---- The list of levels ----

void LevelUpService::ApplyManifest(const Manifest& manifest) {
    _levels.clear();
    for (auto& achievement : manifest.Achievements) {
        if (achievement->Type == AchievementType::Level) {
            const int level = int(_levels.size()) + 2;  // the list begins with level 2
            _levels.push_back({achievement->Id, level, achievement->MetricQuantity});
        }
    }
}

void LevelUpService::LoadManifest(Answer<bool> callback) {
    auto savedManifest = Service<DiskBasedCache>()->Get<Ref<Manifest>>(LevelsManifestKey());
    if (savedManifest) {
        ApplyManifest(*savedManifest);
        callback(true);
    }
    auto request = Api::GetLevels((savedManifest ? savedManifest->Version : Text()).OrIfEmpty("none"));
    if (savedManifest) request.Priority = NetworkRequestPriority::Background;
    auto onAnswer = [self = Weak(this), callback = std::move(callback)](
                        const Ref<ResponseOf<Manifest>>& answer) {
        if (!answer->IsSuccess) Log::Error("GetLevelManifest FAILED", {{"error_message", ErrorOf(answer)}});
        // An empty list means that the saved one is up to date.
        if (self && answer->IsSuccess && answer->Data && !answer->Data->Achievements.empty()) {
            self->ApplyManifest(*answer->Data);
            Service<DiskBasedCache>()->Set(LevelsManifestKey(), answer->Data);
        }
        callback(answer->IsSuccess);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), std::move(onAnswer));
}

int LevelUpService::GetLevelByXp(int xp) const {
    auto firstUnreached = std::ranges::find_if(_levels, [&](auto& level) { return level.Experience > xp; });
    const int reached = int(firstUnreached - _levels.begin()) + 1;  // _levels begins with level 2
    return std::max(_claimedLevel, reached);
}

ILevelUpService::XpRange LevelUpService::GetMinMaxXP(int level) const {
    XpRange range;
    for (auto& entry : _levels) {
        range.Max = entry.Experience;
        if (entry.Level > level) break;
        range.Min = entry.Experience;
    }
    return range;
}

// ---- Levels that the player has claimed ----

bool LevelUpService::CheckLevelup() {
    if (_isAuthenticated && !_areLevelsReady && !_levelsRequest) FetchClaimedLevels();
    return _areLevelsReady;
}

int LevelUpService::CountUnclaimedLevels() const {
    return _areLevelsReady ? GetLevelByXp(_profile->Self()->Xp) - _claimedLevel : 0;
}

void LevelUpService::FetchClaimedLevels() {
    _levelsRequest = Make<PendingRequest>();
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListClaimedLevels(), [this, request = Weak<PendingRequest>(_levelsRequest)](auto answer) {
            if (!request) return;
            _levelsRequest = nullptr;
            if (!answer->IsSuccess || !answer->Data) {
                return Log().WithDimension("error_message", ErrorOf(answer)).Error("GetLevels FAILED");
            }
            _claimedLevel = 1;
            for (auto& level : _levels) {
                if (std::ranges::count(answer->Data->CompletedAchievements, level.Id) > 0) {
                    _claimedLevel = level.Level;
                }
            }
            _areLevelsReady = true;
        });
}

// ---- Claiming ----

bool LevelUpService::ShowLevelup(Answer<LevelUpResult> callback) {
    Service<ILivePVPService> live;
    const bool isPlayingLive = live->IsConnected() || live->IsSessionStarting() ||
        live->IsSearchingForMatch() || live->IsNavigatingToBoard();
    const bool mayClaim =
        CheckLevelup() && !_claimRequest && !isPlayingLive && !Service<IBlitzService>()->IsFastClockRunning();
    const int reached = mayClaim ? GetLevelByXp(_profile->Self()->Xp) : 0;
    if (reached <= _claimedLevel) {
        callback(LevelUpResult::NOLEVEL);
        return false;
    }

    auto request = Make<AchievementCompleteRequest>();
    for (auto& level : _levels) {
        if (level.Level > _claimedLevel && level.Level <= reached) request->Ids.push_back(level.Id);
    }
    _claimRequest = Make<PendingRequest>();
    _claimRequest->Callback = std::move(callback);
    _claimRequest->Timeout = TickerTimeout(
        ClaimTimeoutSeconds, [this] { GiveUpClaim("Timeout for CompleteLevel request triggered."); });
    auto onAnswer = [self = Weak(this), reached, claim = Weak<PendingRequest>(_claimRequest),
                        userId = _profile->Self()->UserId, mayOpen = MakeOpenCheck()](
                        const Ref<ResponseOf<CompleteAchievementsResponse>>& answer) mutable {
        if (!self) return;
        const bool hasData = answer->IsSuccess && answer->Data;
        if (!claim) {
            // The claim has been given up. The client may also have restarted for another player.
            if (hasData && self->_profile->Self()->UserId == userId) self->CreditLateCharms(*answer->Data);
            return;
        }
        if (!hasData) return self->GiveUpClaim(ErrorOf(answer));
        if (answer->Data->RewardsReceived.empty()) {
            return self->GiveUpClaim("List of rewards is empty. XP may be out of sync: refreshing profile");
        }
        claim->Timeout.Dispose();
        self->_routines.Start(self->OnClaimed(reached, answer->Data, std::move(mayOpen)));
    };
    Service<INetworkRequestService>()->SendNetworkRequest(Api::ClaimLevels(request), std::move(onAnswer));
    return true;
}

// The server may have granted the levels nevertheless, or may have counted less experience than this device.
// So this asks the server again for the claimed levels and for the inventory.
void LevelUpService::GiveUpClaim(const Text& why) {
    Log().WithDimension("error", why).Warn("CompleteLevel request failed");
    auto claim = std::exchange(_claimRequest, nullptr);
    _areLevelsReady = false;
    CheckLevelup();
    _profile->RefreshInventory();
    claim->Callback(LevelUpResult::NOLEVEL);
}

// Handles an answer that arrives after its claim was given up. The next inventory from the server contains
// all rewards except charms ("InboxTokens"), so only charms have to be reported here.
void LevelUpService::CreditLateCharms(const CompleteAchievementsResponse& response) {
    LocalInventoryEvent charms;
    for (auto& reward : HarbixRewardModel::CreateRewards(response.RewardsReceived)) {
        if (reward->CategoryKey == "InboxTokens") {
            charms.Credits.push_back(reward->ToPurchaseCommodityModel());
        }
    }
    if (!charms.Credits.empty()) DomainEvents::Raise(charms);
}

// In streamline mode, a new level has no popup. Only its chests are shown.
static void CreditWithoutPopup(const LeveledUpEvent& event, Answer<LevelUpResult> callback) {
    std::vector<Ref<HarbixRewardModel>> chests;
    LocalInventoryEvent credits;
    for (auto& line : event.Rewards) {
        auto rewards =
            HarbixRewardModel::Parse(line->CommodityKey, line->Quantity, line->CommodityInstanceIds);
        for (auto& reward : rewards) {
            if (reward->IsChest() && !reward->PrizeBoxId.Empty()) chests.push_back(reward);
            credits.Credits.push_back(reward->ToPurchaseCommodityModel());
        }
    }
    DomainEvents::Raise(credits);
    if (chests.empty()) return callback(LevelUpResult::SUCCESS_EXIT);
    Service<IPrizeBoxService>()->Show(PrizeBoxPlace::LEVEL_UP, chests,
        [callback = std::move(callback)](auto) { callback(LevelUpResult::SUCCESS_EXIT); });
}

Routine LevelUpService::OnClaimed(
    int level, Ref<CompleteAchievementsResponse> response, Function<bool()> mayOpen) {
    // If the player has begun a match since the claim was sent, the level is shown after the match.
    const bool isLate = !mayOpen();
    if (isLate) co_await Until(std::move(mayOpen));
    auto callback = std::move(std::exchange(_claimRequest, nullptr)->Callback);
    auto highestGranted = std::ranges::find_if(_levels.rbegin(), _levels.rend(),
        [&](auto& entry) { return std::ranges::count(response->CompletedAchievements, entry.Id) > 0; });
    // The server grants fewer levels than requested if it has counted less experience.
    const int newLevel = highestGranted == _levels.rend() ? level : highestGranted->Level;
    const int levelBefore = std::exchange(_claimedLevel, newLevel);

    LeveledUpEvent event;
    event.Level = _claimedLevel;
    event.LevelBefore = levelBefore;
    event.Rewards = response->RewardsReceived;
    event.BoostedRewards = response->LevelRewardedAdRewards;
    event.LevelRewardedAdAchievementId = response->LevelRewardedAdAchievementId;
    LocalInventoryEvent credits;
    for (auto& reward : HarbixRewardModel::CreateRewards(event.Rewards)) {
        credits.Credits.push_back(reward->ToPurchaseCommodityModel());
    }

    // The rewards are credited now, whatever happens to the popup. The header's counters stay unchanged until
    // the popup has shown the rewards.
    if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
        CreditWithoutPopup(event, std::move(callback));
    } else {
        auto config = Make<LevelUpPopupContent::Config>(event, std::move(callback));
        auto hold = Service<IRewardService>()->HoldCounters();
        DomainEvents::Raise(credits);
        // The callback keeps the hold until the popup has its own, or can't be opened.
        Service<IPopupsService>()->OpenPopup(
            config, /*forceNew=*/true, [hold = std::move(hold)](PopupContent*) {}, /*ignorePause=*/true);
    }
    DomainEvents::Raise(event);
    // If an inventory has arrived while this routine was waiting, it contained the rewards already, and now
    // they have been added a second time.
    if (isLate) _profile->RefreshInventory();
}

void LevelUpService::BoostRewards(
    int levelRewardedAdAchievementId, Answer<std::vector<Ref<GrantedRewardDto>>> callback) {
    Service<INetworkRequestService>()->SendNetworkRequest(Api::ClaimLevelVideo(levelRewardedAdAchievementId),
        [callback = std::move(callback)](const auto& answer) {
            if (answer->IsSuccess && answer->Data) return callback(answer->Data->Rewards);
            Log::Error("BoostRewards FAILED", {{"error_message", ErrorOf(answer)}});
            callback({});
        });
}

}
