/*
 * Keeps the list of pack kinds, and runs the popup that opens packs and moves their cards into the
 * albums. An opening goes from the request to showing the cards, then to one animation per album,
 * then to the completed books, and ends with the remaining packs or with Finished. Requests run in
 * the background of the collections service and outlive the popup; _requestedPacks and
 * _isFlowLocked tell them whether it is still waiting. Cards must be compared with the inventory
 * before the answer is credited to it. Packs left over at closing go to the inbox.
 */
#include "metagame/collections/card_packs.h"

#include "app/popups/api/interruptions.h"
#include "education/api/ftue_service.h"
#include "metagame/api/collections_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/card_configuration.h"
#include "metagame/api/records/collection_routes.h"
#include "metagame/api/records/inventory.h"
#include "metagame/collections/albums_controller.h"
#include "metagame/collections/collections_ftue.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/inventory_extra_data.h"
#include "sdk/ads/api/ads_service.h"
#include "social/api/inbox_service.h"

namespace Lexaro {

using enum CardPackVmState;

using AdsPlacement::COLLECTIONS_EXTRA_CARDS;
// Read in StoreOpenedCards, where each entry supplies the request id for one rewarded video.
static constexpr InventoryExtraDataKey<std::vector<Ref<AdRewardsResponseDto>>> AdRewardsResponse{
    "AdRewardsResponse"};

// ---- The kinds of packs ----

Routine CardPackController::Load(Ref<CollectionsModel> collections) {
    const auto answer = co_await SendRequest(Api::ListCardPacks());
    if (LogIfFailed(answer, "CardPacks response error")) co_return;
    // An empty list counts as a failure, so the packs from an earlier load stay in place.
    if (answer->Data->ItemPacks.empty()) co_return Log::Error("CardPacks response is empty");
    SetPacks(answer->Data->ItemPacks, *collections);
    // Raised after SetPacks, so that handlers already find the new packs.
    DomainEvents::Raise(CardPackControllerInitializedEvent{});
}

// The albums must be loaded first, because a pack whose album is unknown is dropped. This applies
// to wild packs too.
void CardPackController::SetPacks(
    const std::vector<Ref<CardItemPackDto>>& manifest, const CollectionsModel& collections) {
    _cardPacks.clear();
    for (auto& dto : manifest) {
        if (auto album = collections.GetAlbum(dto->CardAlbumId)) {
            _cardPacks.push_back(Make<CardPackModel>(dto, album));
        }
    }
}

Ref<CardPackModel> CardPackController::Find(Callee<bool(const CardItemPackDto&)> matches) const {
    auto found = std::ranges::find_if(_cardPacks, [&](auto& pack) { return matches(*pack->Dto); });
    return found == _cardPacks.end() ? nullptr : *found;
}

// Follows the replacement ids until it reaches a pack that isn't wild, or returns null if an id is
// unknown. With three packs, of which A and B are wild and point to each other, the steps go B, A,
// B, and the search gives up when steps is 3. A valid chain is shorter, since at least one of the
// packs in it isn't wild.
Ref<CardPackModel> CardPackController::ResolveWildPack(Ref<CardPackModel> pack) const {
    for (size_t steps = 0; pack && pack->Dto->IsWildPack; ++steps) {
        if (steps == _cardPacks.size()) return nullptr;  // a cycle of wild packs
        pack = Find([id = pack->Dto->OverwriteCardPackId](auto& dto) { return dto.ItemPackId == id; });
    }
    return pack;
}

// The pack returned can have another key than the one asked for, because a wild pack is replaced
// by its target.
Ref<CardPackModel> CardPackController::GetCardPackByCommodity(const Text& key) const {
    return ResolveWildPack(Find([&](auto& dto) { return dto.CommodityKey == key; }));
}

Ref<CardPackModel> CardPackController::GetCardPackById(const Text& id) const {
    return ResolveWildPack(Find([&](auto& dto) { return dto.ItemPackId == id; }));
}

// Wild packs are skipped here, not resolved. A null album matches no pack, so the result is null.
Ref<CardPackModel> CardPackController::FindCardPackByAlbum(const Ref<AlbumModel>& album) const {
    return Find([&](auto& dto) { return album && !dto.IsWildPack && dto.CardAlbumId == album->Dto->Id; });
}

Ref<CardItemPackTypeConfig> CardPackController::GetCardPackConfig(CardItemPackType type) {
    return Settings::CardPackRules()->ConfigOf(type);
}

// ---- Opening packs ----

bool CardPackResultModel::HasDuplicatedCards() const {
    return std::ranges::any_of(Cards, [](auto& card) { return card->IsDuplicate; });
}

static std::vector<CardItemPackType> TiersOf(const OwnedPacks& packs) {
    std::vector<CardItemPackType> tiers;
    for (auto& [id, pack] : packs) tiers.push_back(pack->Dto->Type);
    return tiers;
}

OpenCardPackController::OpenCardPackController(
    OwnedPacks packs, CardPackOpening opening, Ref<AlbumsController> albums)
    : _albums(std::move(albums)) {
    Model->IsFtue = opening == CardPackOpening::FIRST_PACK;
    // By choice, three packs wait for the player, while a single pack starts by itself. The other
    // kinds of opening start by themselves with any number of packs.
    Model->AutoStartClaimOne = opening != CardPackOpening::BY_CHOICE || packs.Count() == 1;
    // Moved last, because the count is read above.
    Model->Packs = std::move(packs);
}

// The ad offer is worked out again on each call, so a change to AdRewards shows only after the
// next call, even if the state stays the same.
void OpenCardPackController::UpdateState(CardPackVmState state) {
    Model->State = state;
    Model->IsAdBonusVisible = state == ShowCardsState && !Model->IsFtue && !Model->AdRewards.empty() &&
        Service<IAdsService>()->IsRewardedVideoEligible(COLLECTIONS_EXTRA_CARDS);
    Model->RaiseChange();
}

static Text DescribeAdReward(CardItemPackType type) {
    const auto tier = CardPackController::GetCardPackConfig(type);
    if (!tier) return "";
    std::vector<Text> options;
    for (auto& option : tier->AdRewardsOptionConfigs) {
        // minmax needs at least one value, so an option without quantities is left out.
        if (option->QuantityOptions.empty()) continue;
        const auto [minCount, maxCount] = std::ranges::minmax(
            option->QuantityOptions | std::views::transform([](auto& it) { return it->Quantity; }));
        // Quantities 1, 2 and 3 give "1–3", and a single quantity 2 gives just "2".
        const Text count = minCount < maxCount ? Concat(minCount, "–", maxCount) : Concat(minCount);
        options.push_back(Concat(count, " × ", GetRarityName(CardRarity(option->Rarity))));
    }
    return Join(options, " / ");
}

void OpenCardPackController::RequestOpening(CardPackVmState newState) {
    // Also stops a second click, because UpdateState below leaves the pending state before the
    // request is sent.
    if (Model->State != PendingToClaimState || Model->Packs.Empty()) return;
    // A copy, because the model keeps its packs until the server reports them as opened or the
    // popup closes.
    OwnedPacks packs = Model->Packs;
    auto claim = Api::OpenCardPacks();
    // The state chooses the request as well: this one opens only the first pack, and any other
    // state opens all of them.
    if (newState == OpenSingleState) {
        auto& [id, pack] = *Model->Packs.begin();
        packs = {{id, pack}};
        claim = Api::OpenCardPack(id);
    }
    if (!Model->AutoStartClaimOne) {
        _analytics.TrackOpenCardPacks(TiersOf(packs), newState == OpenSingleState ? "open_one" : "open_all");
    }
    // Must be filled before SendClaim starts. An empty list means that the popup has closed, and
    // the cards would be treated as late at once.
    _requestedPacks = packs;
    Model->AdReward = DescribeAdReward(packs.begin()->second->Dto->Type);
    UpdateState(newState);
    // Not started in _routines, because OnClosed stops those, and the cards must still be received
    // after closing. The reference keeps this controller alive until then.
    Collections().RunInBackground(SendClaim(RefTo(this), std::move(packs), std::move(claim)));
}

Routine OpenCardPackController::SendClaim(
    Ref<OpenCardPackController> alive, OwnedPacks packs, TypedRequest<InventoryTransactionResponse> claim) {
    const AwaitedCards answer = SendRequest(std::move(claim));
    // The wait also ends when the popup closes, because OnClosed clears the requested packs.
    co_await Until([this, answer] { return answer.Ready() || _requestedPacks.Empty(); }, RequestWaitSeconds);
    // Covers both a timeout and a closed popup. Even an answer that is ready takes this way if the
    // popup has closed, because a new popup has to show the cards.
    if (!answer.Ready() || _requestedPacks.Empty()) {
        co_return co_await ShowLateCards(alive, std::move(packs), answer);
    }
    // From here on OnClosed no longer treats these packs as being opened. After a failure they are
    // still in the model, so OnClosed sends them to the inbox.
    _requestedPacks.Clear();
    StoreOpenedCards(answer.Result());
    // No results means that the request failed or that it brought no known card.
    if (!Model->Results.empty()) co_return UpdateState(ShowCardsAnimationState);
    const Awaited<bool> messageClosed;
    CollectionsPopups::OpenServerError(messageClosed.Callback());
    co_await messageClosed;
    Finished.Raise();
}

// For an answer that comes late, or after the popup has closed. The cards are taken as soon as they arrive,
// because after the next update of the inventory they would all count as duplicates.
Routine OpenCardPackController::ShowLateCards(
    Ref<OpenCardPackController> alive, OwnedPacks packs, AwaitedCards answer) {
    // The requested packs are still there only after a timeout, when the popup is open and needs
    // an explanation. The message runs in _routines, so closing the popup ends it.
    if (!_requestedPacks.Empty()) _routines.Start(ShowDelayMessage());
    StoreOpenedCards(co_await answer);
    if (Model->Results.empty()) {
        std::vector<Text> ids;
        // The ids come from the routine's own copy, because OnClosed has removed these packs from
        // the model without sending them to the inbox.
        for (auto& [id, pack] : packs) ids.push_back(id);
        co_return SendPacksToInbox(std::move(ids));
    }
    co_await OpenPopupOnceQuiet(alive);
}

Routine OpenCardPackController::OpenPopupOnceQuiet(Ref<OpenCardPackController> alive) {
    co_await Until(&MayInterruptPlayer);
    // The state is set before the popup opens, so it begins with the cards and not with the choice
    // of packs.
    UpdateState(ShowCardsAnimationState);
    CollectionsPopups::OpenCardPacks(alive, nullptr);
}

Routine OpenCardPackController::ShowDelayMessage() {
    const Awaited<void> messageClosed;
    CollectionsPopups::OpenDelayMessage(messageClosed.Callback());
    co_await messageClosed;
    Finished.Raise();
}

// The server may have opened more packs than this popup knows, such as the free one. All cards are shown.
void OpenCardPackController::StoreOpenedCards(const Ref<ResponseOf<InventoryTransactionResponse>>& answer) {
    // Cleared before the check, because the callers recognize a failure by the empty results.
    Model->Results.clear();
    Model->CurrentResultIndex = 0;
    if (LogIfFailed(answer, "Error claiming CardPack. Response not successful or null Data")) return;
    Collections().Ftue->MarkFreePackUsed();
    for (auto& opened : Read(answer->Data->ExtraData, InventoryExtraDataKeys::CollectionsOpenedItemPacks)) {
        for (auto& id : opened->ItemIds) AddCard(&CollectionsItemDto::Id, id, /*isAdReward=*/false);
        // Only packs that the server reports as opened are removed. The others can be opened later
        // or go to the inbox.
        Model->Packs.Remove(opened->OwnedItemPackId);
    }
    Model->AdRewards.clear();
    for (auto& video : Read(answer->Data->ExtraData, AdRewardsResponse)) {
        Model->AdRewards.push_back(video->RequestId);
    }
    CreditAndClaimBooks(answer->Data);
    MoveDuplicateToFront();
}

// The tutorial about duplicates explains the first card. Until it has been shown, a duplicate comes first.
void OpenCardPackController::MoveDuplicateToFront() {
    const auto result = std::ranges::find_if(Model->Results, &CardPackResultModel::HasDuplicatedCards);
    if (result == Model->Results.end()) return;
    const bool isTutorialDue =
        Service<IFtueService>()->IsSequenceAvailable(FtueSequences::COLLECTIONS_DUPLICATED_CARD);
    if (!isTutorialDue) return;
    // The rotation moves one result to the front and keeps the order of the others, so A, B, C
    // becomes C, A, B.
    std::rotate(Model->Results.begin(), result, result + 1);
    auto& cards = Model->Results.front().Cards;
    const auto duplicate = std::ranges::find_if(cards, [](auto& card) { return card->IsDuplicate; });
    std::rotate(cards.begin(), duplicate, duplicate + 1);
    // If the first copy of this card came out of the same packs, it has to be shown before the duplicate.
    const auto firstCopy = std::ranges::find_if(
        cards, [&](auto& card) { return card->IsNew && card->Dto == cards.front()->Dto; });
    // Cards X, Y (new), Z, Y (duplicate) first become Y (duplicate), X, Y (new), Z. This line then
    // makes them Y (new), Y (duplicate), X, Z.
    if (firstCopy != cards.end()) std::rotate(cards.begin(), firstCopy, firstCopy + 1);
}

// Must be called before the inventory contains the card. Otherwise the card counts as a duplicate.
void OpenCardPackController::AddCard(Text CollectionsItemDto::* member, const Text& value, bool isAdReward) {
    const auto [album, card] = _albums->Model->FindCard(member, value);
    // Values without a card are skipped, such as lines of a video's answer that aren't cards.
    if (!card) return;
    // The cards are grouped by album, in the order in which the albums first appear.
    auto result = std::ranges::find(Model->Results, album, &CardPackResultModel::Album);
    if (result == Model->Results.end()) result = Model->Results.insert(result, {album});

    // The flags below describe this one showing of the card, so they are set on a copy. Two copies
    // of a card in the same packs can then have different flags.
    const auto shownCard = card->MakeOwnedCopy();
    // Counted before this card is added, or it would find itself. If an unowned card comes twice,
    // Owned() is false both times, so only this count marks the second one as a duplicate.
    const bool isRepeated =
        std::ranges::count(result->Cards, card->Dto, [](auto& other) { return other->Dto; }) > 0;
    shownCard->IsAdReward = isAdReward;
    shownCard->IsDuplicate = !card->IsWildCard && (card->Owned() || isRepeated);
    shownCard->IsNew = !card->IsWildCard && !shownCard->IsDuplicate;
    if (shownCard->IsNew) _albums->SetCardNew(*card, true);
    result->Cards.push_back(shownCard);
}

void OpenCardPackController::CreditAndClaimBooks(const Ref<InventoryTransactionResponse>& transaction) {
    // Comes before ClaimBooks, because a book may be complete only with the cards from this
    // transaction.
    Service<ILexaroProfileService>()->ProcessInventoryTransactionResponse(transaction);
    for (auto& result : Model->Results) {
        // Books are appended, so those completed by a video's cards join the earlier ones.
        // CelebrateBooksFrom uses these lists to choose the albums to celebrate.
        std::ranges::move(_albums->ClaimBooks(result.Album), std::back_inserter(result.Books));
    }
}

// ---- While the cards are shown ----

void OpenCardPackController::OnShowCardsAnimationFinished() {
    if (Model->State != ShowCardsAnimationState) return;
    UpdateState(ShowCardsState);
    _routines.Start(RunCardTutorials());
}

Routine OpenCardPackController::RunCardTutorials() {
    if (Model->IsFtue && TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_CARD)) co_await TutorialEnd();
    const bool hasDuplicates = std::ranges::any_of(Model->Results, &CardPackResultModel::HasDuplicatedCards);
    // The state is checked again, because the player may have dismissed the cards during the first
    // tutorial.
    if (hasDuplicates && Model->State == ShowCardsState) {
        TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_DUPLICATED_CARD);
    }
}

void OpenCardPackController::OnWatchAdClicked() {
    if (!Model->IsAdBonusVisible) return;
    // The lock stays on during the video and the request. It stops a second click, and
    // OnDismissCardList ignores the player meanwhile.
    if (std::exchange(_isFlowLocked, true)) return;
    Collections().RunInBackground(WatchAd(RefTo(this)));
}

Routine OpenCardPackController::WatchAd(Ref<OpenCardPackController> /*alive*/) {
    const Awaited<bool> watched;
    Service<IAdsService>()->ShowRewardedVideo(COLLECTIONS_EXTRA_CARDS, watched.Callback());
    if (!co_await watched) {
        // The offer stays available, because its request id hasn't been taken from the list.
        _isFlowLocked = false;
        co_return;
    }
    const AwaitedCards answer = SendRequest(Api::ClaimPackVideo(Model->AdRewards.front()));
    // Removed whatever the answer will be, so each id is claimed once.
    Model->AdRewards.pop_front();
    // The wait also ends when the popup closes, because OnClosed clears _isFlowLocked.
    co_await Until([this, answer] { return answer.Ready() || !_isFlowLocked; }, RequestWaitSeconds);
    // True if the popup is still open, since OnClosed would have cleared the lock. The exchange
    // also unlocks the popup for the player.
    const bool isPopupWaiting = std::exchange(_isFlowLocked, false);
    if (isPopupWaiting && answer.Ready()) {
        if (!StoreVideoCards(answer.Result())) CollectionsPopups::OpenServerError();
        // The state is the same as before, but the call shows the added cards and updates the ad
        // offer.
        co_return UpdateState(ShowCardsState);
    }
    if (isPopupWaiting) {
        CollectionsPopups::OpenDelayMessage(nullptr);
        UpdateState(ShowCardsState);
    }
    // This popup continues without the extra cards. Another one shows them when they arrive.
    const auto laterController =
        Make<OpenCardPackController>(OwnedPacks(), CardPackOpening::BY_CHOICE, _albums);
    if (!laterController->StoreVideoCards(co_await answer)) {
        // The player has watched the video and expects the cards, so the failure is reported.
        co_await Until(&MayInterruptPlayer);
        co_return CollectionsPopups::OpenServerError();
    }
    // StoreVideoCards leaves the order alone, so that cards already on the screen don't move. This
    // popup is new, so they can still be sorted.
    laterController->MoveDuplicateToFront();
    co_await laterController->OpenPopupOnceQuiet(laterController);
}

// Adds to the existing results instead of replacing them. In a popup that already shows cards,
// false therefore means a failed request; in an empty controller, it can also mean that no known
// card came.
bool OpenCardPackController::StoreVideoCards(const Ref<ResponseOf<InventoryTransactionResponse>>& answer) {
    if (LogIfFailed(answer, "Error claiming ad rewards")) return false;
    for (auto& line : answer->Data->Adjustments->Adjustments) {
        AddCard(&CollectionsItemDto::CommodityKey, line->CommodityKey, /*isAdReward=*/true);
    }
    CreditAndClaimBooks(answer->Data);
    return !Model->Results.empty();
}

// ---- Moving the cards to the albums ----

void OpenCardPackController::OnDismissCardList() {
    if (Model->State == ShowCardsState && !_isFlowLocked) StartCardsToBookAnimation(0);
}

void OpenCardPackController::StartCardsToBookAnimation(size_t resultIndex) {
    // With two results, the animations run for index 0 and 1, and index 2 leads on to the
    // completed books.
    if (resultIndex == Model->Results.size()) return CelebrateBooksFrom(0);
    Model->CurrentResultIndex = resultIndex;
    // The popup shows the amount of scrap, so its state must change before the scrap is exchanged for coins.
    UpdateState(CardsToBookAnimationState);
    _albums->RedeemThemeCoinFromScrap(Model->CurrentResult().Album);
}

void OpenCardPackController::OnCardsToBookAnimationFinished() {
    if (Model->State == CardsToBookAnimationState) StartCardsToBookAnimation(Model->CurrentResultIndex + 1);
}

// Shows the completed books of the next album that has any. After the last album, the player can open the
// remaining packs. If there are none, the popup closes.
void OpenCardPackController::CelebrateBooksFrom(size_t resultIndex) {
    while (resultIndex < Model->Results.size() && Model->Results[resultIndex].Books.empty()) ++resultIndex;
    Model->CurrentResultIndex = resultIndex;
    if (resultIndex < Model->Results.size()) return UpdateState(CompleteAlbumAnimationState);
    if (Model->Packs.Empty()) return Finished.Raise();
    // Stops tutorials of the finished round, so they can't start during the next one.
    _routines.StopAll();
    Model->Results.clear();
    // In this state RequestOpening accepts requests again.
    UpdateState(PendingToClaimState);
}

void OpenCardPackController::OnCompletedAlbumAnimationFinished() {
    if (Model->State != CompleteAlbumAnimationState) return;
    UpdateState(CompletedAlbumState);
    TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_COMPLETE_ALBUM);
    // For the last result the offset equals the size, which gives an empty span.
    const auto laterResults = std::span(Model->Results).subspan(Model->CurrentResultIndex + 1);
    if (std::ranges::any_of(laterResults, [](auto& result) { return !result.Books.empty(); })) {
        _routines.Start(RunEarnTileTutorial());
    }
    _analytics.TrackShowEarnNowFromAlbumsCompleted();
}

Routine OpenCardPackController::RunEarnTileTutorial() {
    // Lets the tutorial about the completed album end first, if one has started.
    co_await TutorialEnd();
    co_await Seconds(0.25);
    TryStartCollectionsTutorial(FtueSequences::COLLECTIONS_EARN_TILE);
}

void OpenCardPackController::OnAlbumEarnLaterClicked() {
    if (Model->State == CompletedAlbumState) CelebrateBooksFrom(Model->CurrentResultIndex + 1);
}

void OpenCardPackController::OnClosed() {
    _routines.StopAll();
    // Ends the wait in WatchAd, which isn't in _routines and goes on without this popup.
    _isFlowLocked = false;
    // The server is opening these packs already, so they don't go to the inbox.
    for (auto& [id, pack] : std::exchange(_requestedPacks, {})) Model->Packs.Remove(id);
    // Exchanges the scrap of albums whose animation was never reached. Albums with an exchange
    // already running are skipped by the albums controller.
    if (ArePacksOpen(Model->State)) {
        for (auto& result : Model->Results) _albums->RedeemThemeCoinFromScrap(result.Album);
    }
    if (Model->Packs.Empty()) return;
    if (Model->State == PendingToClaimState) {
        _analytics.TrackOpenCardPacks(TiersOf(Model->Packs), "send_to_inbox");
    }
    std::vector<Text> ids;
    // Empties the model, so a later closing of a popup with this controller can't send the same
    // packs again.
    for (auto& [id, pack] : std::exchange(Model->Packs, {})) ids.push_back(id);
    SendPacksToInbox(std::move(ids));
}

void SendPacksToInbox(TypedRequest<void> request) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [](const Ref<Response>& answer) {
            if (!answer->IsSuccess) return;  // the next start sends the packs again
            // Refreshed only after the server has confirmed the move, so that the inbox and the
            // inventory both show it.
            Service<IInboxService>()->Refresh(true);
            Service<ILexaroProfileService>()->RefreshInventory();
        });
}

void SendPacksToInbox(std::vector<Text> ids) {
    // Callers can pass an empty list, and no request is sent.
    if (ids.empty()) return;
    auto request = Make<SendToInboxOwnedItemPackRequest>();
    request->OwnedItemPackIds = std::move(ids);
    SendPacksToInbox(Api::SendPacksToInbox(request));
}

void SendPacksToInbox(const std::vector<Ref<HarbixRewardModel>>& rewards) {
    std::vector<Text> ids;
    for (auto& reward : rewards) {
        // A pack without an id can't be named in the request, so it is left out.
        if (reward->IsCardPack() && !reward->PrizeBoxId.Empty()) ids.push_back(reward->PrizeBoxId);
    }
    SendPacksToInbox(std::move(ids));
}

}
