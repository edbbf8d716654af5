/*
 * Fetches the player's adventures, picks the earliest eligible one and keeps the model, the
 * hearts, the timers and the art in step with it. Sync() sends the request, OnTreesReceived()
 * filters the answer, and ApplyTree() fills the model, either at once or after ResetLives() has
 * had its answer. The request number ties these steps together: a newer Sync() or an Unload()
 * makes the answers still under way outdated. Finished games go to the server first and then lead
 * to another Sync().
 */
#include "modes/adventures/tree_climb_controller.h"

#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/ladder_routes.h"
#include "platform/games/game_queries.h"
#include "platform/network/harbix_network_request_factory.h"
#include "rules/triggers/api/rules_hold.h"

namespace Lexaro {

namespace {

using Requests = Service<INetworkRequestService>;
using Trees = std::vector<Ref<LexaroTreeClimbAdventuresDto>>;

// Copes with a missing response and with a failed one that carries no error; the log then gets a
// null error.
bool CheckSuccess(const Ref<Response>& response, const char* failureMessage) {
    if (response && response->IsSuccess) return true;
    Log::Error(failureMessage, {{"error", response && response->Error ? response->Error->Message : nullptr}});
    return false;
}

// Adventures that haven't begun yet are kept, as only the end date is tested. One that started on
// Monday comes before one that starts on Friday, and equal start dates keep the server's order.
Trees SelectEligible(const Trees& trees) {
    Trees eligible;
    for (auto& tree : trees) {
        if (!tree) {
            Log::Error("Empty dto in Trees list of TreeClimbAdventureResponse");
        } else if (Now() < tree->EndDate && RulesHold(tree->EligibilityRules, OwnUserId())) {
            eligible.push_back(tree);
        }
    }
    std::ranges::stable_sort(eligible, {}, [](auto& tree) { return tree->StartDate; });
    return eligible;
}

}

void AdventuresDLCData::Describe(PartFields& f) {
    DLCDataCommon::Describe(f);
    PART_FIELDS(f, AdventuresDLCData, _backgroundPrefab);
}

Ref<AssetConfig> AdventuresTreeclimbController::Background() const {
    auto* background = _dlc.GetDynamicAsset(AdventuresDLCData::Assets::Background);
    return background && background->IsValid()
        ? Make<AssetConfig>(background->assetName, background->assetBundleName)
        : nullptr;
}

// ---- Fetching ----

void AdventuresTreeclimbController::Sync() {
    auto list = Api::ListAdventures().With("includeUpcoming", "true").At(NetworkRequestPriority::Alone);
    // If requests 1 and 2 are both under way, the answer to 1 is dropped, even when it arrives
    // last. The weak reference covers a controller that is destroyed in the meantime.
    Requests()->SendNetworkRequest(
        std::move(list), [self = Weak(this), request = ++_lastRequest](auto response) {
            if (self && self->_lastRequest == request) self->OnTreesReceived(response);
        });
}

void AdventuresTreeclimbController::LoadNext() {
    Model->SetUnloaded();
    Sync();
}

void AdventuresTreeclimbController::Unload() {
    // Makes pending answers outdated; otherwise a late one would fill the model again after
    // unloading.
    ++_lastRequest;
    _startTimer.Stop();
    _endTimer.Stop();
    EnabledTreeClimbs.clear();
    Model->IsLoaded = false;
}

void AdventuresTreeclimbController::OnTreesReceived(
    const Ref<ResponseOf<LexaroTreeClimbAdventureResponse>>& response) {
    if (!response->IsSuccess || !response->Data) {
        if (response->IsSuccess) {
            Log::Error("Adventures tree climb response has null Data (TreeClimbAdventuresResponse)");
        } else {
            Log::Error("Adventures tree climb response has an error",
                {{"error_code", response->Error ? response->Error->ErrorCode : 0}});
        }
        return Model->SetUnloaded();
    }
    PlayerPrefsProxy::PutDateTime("adventures-tree-climb-last-refresh-date", Now());
    ResponseReceived.Raise(*response->Data);
    EnabledTreeClimbs = SelectEligible(response->Data->Trees);
    // Comes before the check for an empty list, so the hearts are up to date even without an
    // adventure.
    _hearts.Load(response->Data->Energy);
    if (EnabledTreeClimbs.empty()) return Model->SetUnloaded();
    auto tree = EnabledTreeClimbs.front();
    // Only an adventure that is running and hasn't been played yet needs its hearts reset.
    if (tree->IsEventPlayed || Now() < tree->StartDate) {
        ApplyTree(*tree);
    } else {
        ResetLives(tree);
    }
    // Listeners can rely on EnabledTreeClimbs here, but not on the model: after ResetLives() it is
    // filled only when that answer arrives. The signal isn't raised when no adventure is eligible.
    TreesLoaded.Raise();
}

// At the beginning of an adventure, the player gets all hearts back.
void AdventuresTreeclimbController::ResetLives(Ref<LexaroTreeClimbAdventuresDto> tree) {
    auto reset = Make<AdventuresLivesResetRequest>();
    reset->TreeKey = tree->Key;
    // Uses the current request number without raising it, because the reset belongs to the same
    // Sync().
    Requests()->SendNetworkRequest(Api::ResetAdventureLives(reset),
        [self = Weak(this), tree, request = _lastRequest](const Ref<Response>& response) {
            if (!self) return;
            // The inventory is refreshed even if the answer is outdated, since the server has
            // changed it anyway. The adventure is applied even if the reset has failed, so a
            // failure doesn't keep the player out.
            if (response->IsSuccess) Service<ILexaroProfileService>()->RefreshInventory();
            if (self->_lastRequest == request) self->ApplyTree(*tree);
        });
}

void AdventuresTreeclimbController::ApplyTree(const LexaroTreeClimbAdventuresDto& tree) {
    // Must come first: the timers and the art request below read their times and asset from the
    // model.
    Model->UpdateTreeClimbModel(tree);
    Model->LogoModel = _dlc.InfoModel->LogoModel;
    _endTimer.Start(Model->ExpireTime());
    // The extra second makes sure that the start date has passed when the timer calls Sync(). For
    // a start at 12:00:00 it asks at 12:00:01, and the adventure no longer counts as upcoming.
    if (Model->IsUpcoming()) _startTimer.Start(Model->InitTime().AddSeconds(1));
    _artRequest = Service<IAssetService>()->LoadAsset<AdventuresDLCData>(
        Model->DlcConfig(), [this](const Ref<AdventuresDLCData>& art) {
            _dlc.LoadModel(Ref<DLCDataCommon>(art));
            ArtLoaded.Raise();
        });
    Model->RaiseChange();
}

// ---- Results, rewards and runs ----

void AdventuresTreeclimbController::EndGame(bool won) {
    if (won) {
        Requests()->SendNetworkRequest(Api::AcknowledgeAdventure(Model->TreeId),
            [](auto answer) { CheckSuccess(answer, "OnAdventuresAcknowledgedPosition() ERROR"); });
    } else {
        _hearts.LoseHeart();
    }
    // Sent without waiting for the acknowledgement, whose failure is only logged.
    Sync();
}

void AdventuresTreeclimbController::ClaimRewards(
    const AdventuresRewardsItemModel& step, Answer<Rewards> granted) {
    auto claim = Make<TreeClimbClaimMultipleRequest>();
    claim->TreeId = Model->TreeId;
    claim->TreeStage = step.Stage;
    claim->TreeLevel = step.Level;
    // One request claims all rewards that were merged into this step.
    claim->RewardKeys = step.RewardKeys;
    Requests()->SendNetworkRequest(
        Api::ClaimAdventurePrizes(claim, Model->TreeId), [granted = std::move(granted)](auto answer) {
            granted(TreeClimbHelper::OnTreeClimbRewardResponse(answer));
        });
}

void AdventuresTreeclimbController::CompleteRun(Answer<bool> completed) {
    // Doesn't reload anything, so the model stays as it is until the caller asks for a Sync() or
    // LoadNext(). A failed request answers false.
    Requests()->SendNetworkRequest(
        Api::CompleteAdventure(Model->TreeId), [completed = std::move(completed)](auto answer) {
            completed(CheckSuccess(answer, "OnRunCompleted() ERROR"));
        });
}

}
