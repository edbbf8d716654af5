/*
 * Trades coins for tiles by asking the server and passing its answers on. In both controllers
 * Load() must succeed before a draw can be sent. Each draw or pick goes through SharedRequests, so
 * callers who ask while a request is running share its answer; a coroutine then sends it, hands
 * the inventory change to the profile service and answers the callers last. Master coins take two
 * requests: a draw fills DrawModel with a choice, and a pick empties it.
 */
#include "metagame/collections/gachas.h"

#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/collection_routes.h"
#include "metagame/collections/albums_controller.h"
#include "metagame/collections/requests.h"
#include "platform/network/api/network_events.h"
#include "rules/board/api/constants/commodity_keys.h"

namespace Lexaro {

// ---- Themed coins ----

Routine CardCollectionsGachaController::Load() {
    const auto answer = co_await SendRequest(Api::ListDraws());
    if (!LogIfFailed(answer, "Collections Gacha response error")) _events = answer->Data->Events;
}

static bool IsMasterCoin(const Ref<LineItemAdjustmentDto>& line) {
    return line->CommodityKey == CommodityKeys::CollectionsMasterCoin;
}

Awaited<GachaPrize> CardCollectionsGachaController::ClaimThemedCoinGatcha(const AlbumModel& album) {
    // The gacha's key also identifies the request, so draws for different gachas can run side by
    // side while a second call for the same one joins the first.
    return _draws.JoinOrStart(album.Dto->GachaKey, [&](Answer<GachaPrize> done) {
        if (const auto event = _events.Get(album.Dto->GachaKey)) {
            for (auto& draw : event->DrawConfigs) {
                // Skips draws that cost nothing but master coins, and those with an empty cost,
                // for which all_of is true. With the costs {master coin} and {album coin}, the
                // second draw is sent.
                if (std::ranges::all_of(draw->Cost, IsMasterCoin)) continue;
                _routines.Start(SendDraw(Api::DrawTile(event->Key, draw->Key), std::move(done)));
                return;
            }
        }
        Log::Error("Missing themed coin gacha key in the list of events! Config issue?",
            {{"album GachaKey", album.Dto->GachaKey}});
        // Nothing has been sent, so the callers must be answered here or they would go on waiting.
        done(GachaPrize());
    });
}

Routine CardCollectionsGachaController::SendDraw(
    TypedRequest<GachaResultDto> request, Answer<GachaPrize> callback) {
    const auto answer = co_await SendRequest(std::move(request));
    Service<ILexaroProfileService> profile;
    GachaPrize prize;
    // The server may have taken the coins before the failure, hence the fresh inventory. The prize
    // goes back with its defaults: the empty Tile marks the failure, while IsNew is still true.
    if (LogIfFailed(answer, "Error claiming themed coin gacha")) {
        profile->RefreshInventory();
        co_return callback(prize);
    }
    profile->ProcessInventoryTransactionResponse(answer->Data->Inventory);
    for (auto& line : answer->Data->Results) {
        if (IsMasterCoin(line)) {
            prize.MasterCoins = line->Quantity;
        } else {
            prize.Tile = line->CommodityKey;
            // A tile that the player has already comes with quantity 0. The lines {tile, 0} and
            // {master coin, 5} give that tile, IsNew = false and MasterCoins = 5.
            prize.IsNew = line->Quantity > 0;
        }
    }
    callback(prize);
}

// ---- Master coins ----

static bool IsChoicePopupOpen(const IPopupsService& popups) {
    for (int i = 0; i < popups.PopupCount(); ++i) {
        if (popups.GetOpenPopupNameByIndex(i) == "LexaroCoinGachaSelectATile") return true;
    }
    return false;
}

// Without a connection the player can't choose a tile, so all popups are closed. The server keeps the choice.
MasterCoinsCollectionGachaController::MasterCoinsCollectionGachaController() {
    _connectivityChanges =
        DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([](auto& change) {
            Service<IPopupsService> popups;
            if (change.IsOnline || !IsChoicePopupOpen(*popups.Get())) return;
            // Must come before OpenPopup(), or the notice about the connection would be destroyed
            // as well.
            popups->DestroyAllPopups();
            popups->OpenPopup(Make<NetworkDisconnectPopupContent::Config>());
        });
}

void MasterCoinDrawModel::Update(Text gachaId, std::vector<Text> options, int reRollNumber, bool canReRoll) {
    GachaId = std::move(gachaId);
    LootResultOptions = std::move(options);
    ReRollNumber = reRollNumber;
    CanReRoll = canReRoll;
    RaiseChange();
}

Routine MasterCoinsCollectionGachaController::Load(AlbumsController* albums) {
    const auto answer = co_await SendRequest(Api::GetMasterDraw());
    if (LogIfFailed(answer, "Master Coins Gacha response error")) co_return;
    // Must be set before the pending choice is loaded: its popup also shows what other tiles cost.
    _dto = answer->Data;
    // Awaited so that the lobby is notified only after the request for a pending choice has ended.
    // If that request fails, loading goes on all the same.
    co_await LoadPendingChoice();
    albums->GachaExtraTiles = _dto->ExtraTiles;
    albums->Model->MasterCoins->ProgressGoal = _dto->Cost->Quantity;
    albums->Model->MasterCoins->RaiseChange();
    albums->NotifyLobby();
}

Routine MasterCoinsCollectionGachaController::LoadPendingChoice() {
    const auto answer = co_await SendRequest(Api::GetPendingMasterDraw());
    if (LogIfFailed(answer, "Master Coins Pending response error")) co_return;
    auto& pending = *answer->Data;
    DrawModel->Update(pending.EventId, pending.LootResultOptions, pending.ReRollNumber, pending.CanReRoll);
}

Ref<HarbixCostModel> MasterCoinsCollectionGachaController::GetRerollCost() const {
    const auto cost = _dto->ReRollCostAfter(DrawModel->ReRollNumber);
    return Make<HarbixCostModel>(cost->CommodityKey, cost->Quantity);
}

Awaited<bool> MasterCoinsCollectionGachaController::DrawTiles() {
    // All calls use one key, so at most one draw is on its way.
    return _draws.JoinOrStart("", [this](Answer<bool> done) { _routines.Start(SendDraw(std::move(done))); });
}

Awaited<Text> MasterCoinsCollectionGachaController::SelectTile(const Text& commodityKey) {
    return _picks.JoinOrStart(
        "", [&](Answer<Text> done) { _routines.Start(SendPick(commodityKey, std::move(done))); });
}

// After a failure, only the server knows whether it has drawn, so the coins and the choice are loaded again.
Routine MasterCoinsCollectionGachaController::SendDraw(Answer<bool> done) {
    if (!_dto) co_return done(false);
    // Decides the cost, number and id below. A first draw sends number 0 and the plain cost; with
    // a choice at ReRollNumber 1, the request carries number 2 and ReRollCostAfter(1).
    const bool isReRoll = DrawModel->HasData();
    auto request = Make<MasterGachaDrawRequest>();
    request->ExpectedCost = isReRoll ? _dto->ReRollCostAfter(DrawModel->ReRollNumber) : _dto->Cost;
    request->ReRollNumber = isReRoll ? DrawModel->ReRollNumber + 1 : 0;
    const auto answer =
        co_await SendRequest(Api::DrawMasterTiles(request, isReRoll ? DrawModel->GachaId : _dto->Id));
    if (LogIfFailed(answer, "Error claiming master coin gacha")) {
        Service<ILexaroProfileService>()->RefreshInventory();
        // Not awaited, so callers may get their answer before DrawModel is up to date.
        _routines.Start(LoadPendingChoice());
        co_return done(false);
    }
    auto& draw = *answer->Data;
    Service<ILexaroProfileService>()->ProcessInventoryTransactionResponse(draw.Inventory);
    DrawModel->Update(draw.GachaId, draw.LootResultOptions, draw.CurrentReRollNumber, draw.CanReRoll);
    done(true);
}

// Takes the key by value, since the caller's reference may be gone when the answer arrives.
Routine MasterCoinsCollectionGachaController::SendPick(Text commodityKey, Answer<Text> done) {
    auto request = Make<MasterGachaPickRequest>();
    request->PickedCommodityKey = commodityKey;
    const auto answer = co_await SendRequest(Api::PickMasterTile(request, DrawModel->GachaId));
    if (LogIfFailed(answer, "Error selecting tile")) {
        _routines.Start(LoadPendingChoice());
        co_return done(nullptr);
    }
    Service<ILexaroProfileService>()->ProcessInventoryTransactionResponse(answer->Data);
    // Without a GachaId, HasData() is false, so the next DrawTiles() is a first draw again and not
    // a re-roll.
    DrawModel->Update(/*gachaId=*/nullptr, /*options=*/{}, /*reRollNumber=*/0, /*canReRoll=*/false);
    done(commodityKey);
}

}
