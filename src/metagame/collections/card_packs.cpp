#include "metagame/collections/card_packs.h"

#include "app/popups/api/moment.h"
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
static constexpr InventoryExtraDataKey<std::vector<Ref<AdRewardsResponseDto>>> AdRewardsResponse{
    "AdRewardsResponse"};

// ---- The kinds of packs ----

Routine CardPackController::Load(Ref<CollectionsModel> collections) {
    const auto answer = co_await Ask(Api::ListCardPacks());
    if (Failed(answer, "CardPacks response error")) co_return;
    if (answer->Data->ItemPacks.empty()) co_return Log::Error("CardPacks response is empty");
    Take(answer->Data->ItemPacks, *collections);
    DomainEvents::Raise(CardPackControllerInitializedEvent{});
}

void CardPackController::Take(
    const std::vector<Ref<CardItemPackDto>>& manifest, const CollectionsModel& collections) {
    _cardPacks.clear();
    for (auto& dto : manifest) {
        if (auto album = collections.GetAlbum(dto->CardAlbumId)) {
            _cardPacks.push_back(Make<CardPackModel>(dto, album));
        }
    }
}

Ref<CardPackModel> CardPackController::Find(Callee<bool(const CardItemPackDto&)> fits) const {
    auto found = std::ranges::find_if(_cardPacks, [&](auto& pack) { return fits(*pack->Dto); });
    return found == _cardPacks.end() ? nullptr : *found;
}

Ref<CardPackModel> CardPackController::Resolve(Ref<CardPackModel> pack) const {
    for (size_t steps = 0; pack && pack->Dto->IsWildPack; ++steps) {
        if (steps == _cardPacks.size()) return nullptr;  // a cycle of wild packs
        pack = Find([id = pack->Dto->OverwriteCardPackId](auto& dto) { return dto.ItemPackId == id; });
    }
    return pack;
}

Ref<CardPackModel> CardPackController::GetCardPackByCommodity(const Text& key) const {
    return Resolve(Find([&](auto& dto) { return dto.CommodityKey == key; }));
}

Ref<CardPackModel> CardPackController::GetCardPackById(const Text& id) const {
    return Resolve(Find([&](auto& dto) { return dto.ItemPackId == id; }));
}

Ref<CardPackModel> CardPackController::FindCardPackByAlbum(const Ref<AlbumModel>& album) const {
    return Find([&](auto& dto) { return album && !dto.IsWildPack && dto.CardAlbumId == album->Dto->Id; });
}

Ref<CardItemPackTypeConfig> CardPackController::GetCardPackConfig(CardItemPackType type) {
    return Settings::CardPackRules()->Of(type);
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
    OwnedPacks packs, CardPackOpening how, Ref<AlbumsController> albums)
    : _albums(std::move(albums)) {
    Model->IsFtue = how == CardPackOpening::FIRST_PACK;
    Model->AutoStartClaimOne = how != CardPackOpening::BY_CHOICE || packs.Count() == 1;
    Model->Packs = std::move(packs);
}

void OpenCardPackController::UpdateState(CardPackVmState state) {
    Model->State = state;
    Model->IsAdBonusVisible = state == ShowCardsState && !Model->IsFtue && !Model->AdRewards.empty() &&
        Service<IAdsService>()->IsRewardedVideoEligible(COLLECTIONS_EXTRA_CARDS);
    Model->RaiseChange();
}

static Text AdRewardOf(CardItemPackType type) {
    const auto tier = CardPackController::GetCardPackConfig(type);
    if (!tier) return "";
    std::vector<Text> options;
    for (auto& option : tier->AdRewardsOptionConfigs) {
        if (option->QuantityOptions.empty()) continue;
        const auto [minCount, maxCount] = std::ranges::minmax(
            option->QuantityOptions | std::views::transform([](auto& it) { return it->Quantity; }));
        const Text count = minCount < maxCount ? Concat(minCount, "–", maxCount) : Concat(minCount);
        options.push_back(Concat(count, " × ", GetRarityName(CardRarity(option->Rarity))));
    }
    return Join(options, " / ");
}

void OpenCardPackController::Claim(CardPackVmState how) {
    if (Model->State != PendingToClaimState || Model->Packs.Empty()) return;
    OwnedPacks packs = Model->Packs;
    auto claim = Api::OpenCardPacks();
    if (how == OpenSingleState) {
        auto& [id, pack] = *Model->Packs.begin();
        packs = {{id, pack}};
        claim = Api::OpenCardPack(id);
    }
    if (!Model->AutoStartClaimOne) {
        _analytics.TrackOpenCardPacks(TiersOf(packs), how == OpenSingleState ? "open_one" : "open_all");
    }
    _asked = packs;
    Model->AdReward = AdRewardOf(packs.begin()->second->Dto->Type);
    UpdateState(how);
    Collections().GoOnWith(SendClaim(RefTo(this), std::move(packs), std::move(claim)));
}

Routine OpenCardPackController::SendClaim(
    Ref<OpenCardPackController> alive, OwnedPacks packs, TypedRequest<InventoryTransactionResponse> claim) {
    const Cards asked = Ask(std::move(claim));
    // The wait also ends when the popup closes, because OnClosed clears the requested packs.
    co_await Until([this, asked] { return asked.Ready() || _asked.Empty(); }, Patience);
    if (!asked.Ready() || _asked.Empty()) co_return co_await ShowLate(alive, std::move(packs), asked);
    _asked.Clear();
    Take(asked.Result());
    if (!Model->Results.empty()) co_return UpdateState(ShowCardsAnimationState);
    const Awaited<bool> told;
    CollectionsPopups::OpenServerError(told.Taker());
    co_await told;
    Finished.Raise();
}

// For an answer that comes late, or after the popup has closed. The cards are taken as soon as they arrive,
// because after the next update of the inventory they would all count as duplicates.
Routine OpenCardPackController::ShowLate(Ref<OpenCardPackController> alive, OwnedPacks packs, Cards asked) {
    if (!_asked.Empty()) _routines.Start(SayThatItTakesTime());
    Take(co_await asked);
    if (Model->Results.empty()) {
        std::vector<Text> ids;
        for (auto& [id, pack] : packs) ids.push_back(id);
        co_return SendPacksToInbox(std::move(ids));
    }
    co_await ShowOnceQuiet(alive);
}

Routine OpenCardPackController::ShowOnceQuiet(Ref<OpenCardPackController> alive) {
    co_await Until(&MayComeUp);
    UpdateState(ShowCardsAnimationState);
    CollectionsPopups::OpenCardPacks(alive, nullptr);
}

Routine OpenCardPackController::SayThatItTakesTime() {
    const Awaited<bool> told;
    CollectionsPopups::OpenDelayed([answer = told.Taker()] { answer(true); });
    co_await told;
    Finished.Raise();
}

// The server may have opened more packs than this popup knows, such as the free one. All cards are shown.
void OpenCardPackController::Take(const Ref<ResponseOf<InventoryTransactionResponse>>& answer) {
    Model->Results.clear();
    Model->CurrentResultIndex = 0;
    if (Failed(answer, "Error claiming CardPack. Response not successful or null Data")) return;
    Collections().Ftue->Forgo();
    for (auto& opened : Read(answer->Data->ExtraData, InventoryExtraDataKeys::CollectionsOpenedItemPacks)) {
        for (auto& id : opened->ItemIds) AddCard(&CollectionsItemDto::Id, id, /*isAdReward=*/false);
        Model->Packs.Remove(opened->OwnedItemPackId);
    }
    Model->AdRewards.clear();
    for (auto& video : Read(answer->Data->ExtraData, AdRewardsResponse)) {
        Model->AdRewards.push_back(video->RequestId);
    }
    Credit(answer->Data);
    ShowDuplicateFirst();
}

// The tutorial about duplicates explains the first card. Until it has been shown, a duplicate comes first.
void OpenCardPackController::ShowDuplicateFirst() {
    const auto result = std::ranges::find_if(Model->Results, &CardPackResultModel::HasDuplicatedCards);
    if (result == Model->Results.end()) return;
    const bool isTutorialDue =
        Service<IFtueService>()->IsSequenceAvailable(FtueSequences::COLLECTIONS_DUPLICATED_CARD);
    if (!isTutorialDue) return;
    std::rotate(Model->Results.begin(), result, result + 1);
    auto& cards = Model->Results.front().Cards;
    const auto duplicate = std::ranges::find_if(cards, [](auto& card) { return card->IsDuplicate; });
    std::rotate(cards.begin(), duplicate, duplicate + 1);
    // If the first copy of this card came out of the same packs, it has to be shown before the duplicate.
    const auto first = std::ranges::find_if(
        cards, [&](auto& card) { return card->IsNew && card->Dto == cards.front()->Dto; });
    if (first != cards.end()) std::rotate(cards.begin(), first, first + 1);
}

// Must be called before the inventory contains the card. Otherwise the card counts as a duplicate.
void OpenCardPackController::AddCard(Text CollectionsItemDto::* by, const Text& value, bool isAdReward) {
    const auto [album, card] = _albums->Model->FindCard(by, value);
    if (!card) return;
    auto result = std::ranges::find(Model->Results, album, &CardPackResultModel::Album);
    if (result == Model->Results.end()) result = Model->Results.insert(result, {album});

    const auto drawn = card->OwnedCopy();
    const bool isRepeated =
        std::ranges::count(result->Cards, card->Dto, [](auto& other) { return other->Dto; }) > 0;
    drawn->IsAdReward = isAdReward;
    drawn->IsDuplicate = !card->IsWildCard && (card->Owned() || isRepeated);
    drawn->IsNew = !card->IsWildCard && !drawn->IsDuplicate;
    if (drawn->IsNew) _albums->MarkNew(*card, true);
    result->Cards.push_back(drawn);
}

void OpenCardPackController::Credit(const Ref<InventoryTransactionResponse>& transaction) {
    Service<ILexaroProfileService>()->ProcessInventoryTransactionResponse(transaction);
    for (auto& result : Model->Results) {
        std::ranges::move(_albums->ClaimBooks(result.Album), std::back_inserter(result.Books));
    }
}

// ---- While the cards are shown ----

void OpenCardPackController::OnShowCardsAnimationFinished() {
    if (Model->State != ShowCardsAnimationState) return;
    UpdateState(ShowCardsState);
    _routines.Start(ExplainCards());
}

Routine OpenCardPackController::ExplainCards() {
    if (Model->IsFtue && CheckCollectionsFtue(FtueSequences::COLLECTIONS_CARD)) co_await TutorialOver();
    const bool hasDuplicates = std::ranges::any_of(Model->Results, &CardPackResultModel::HasDuplicatedCards);
    if (hasDuplicates && Model->State == ShowCardsState) {
        CheckCollectionsFtue(FtueSequences::COLLECTIONS_DUPLICATED_CARD);
    }
}

void OpenCardPackController::OnWatchAdClicked() {
    if (!Model->IsAdBonusVisible) return;
    if (std::exchange(_isFlowLocked, true)) return;
    Collections().GoOnWith(WatchAd(RefTo(this)));
}

Routine OpenCardPackController::WatchAd(Ref<OpenCardPackController> /*alive*/) {
    const Awaited<bool> watched;
    Service<IAdsService>()->ShowRewardedVideo(COLLECTIONS_EXTRA_CARDS, watched.Taker());
    if (!co_await watched) {
        _isFlowLocked = false;
        co_return;
    }
    const Cards asked = Ask(Api::ClaimPackVideo(Model->AdRewards.front()));
    Model->AdRewards.pop_front();
    // The wait also ends when the popup closes, because OnClosed clears _isFlowLocked.
    co_await Until([this, asked] { return asked.Ready() || !_isFlowLocked; }, Patience);
    const bool isAwaited = std::exchange(_isFlowLocked, false);
    if (isAwaited && asked.Ready()) {
        if (!TakeVideo(asked.Result())) CollectionsPopups::OpenServerError();
        co_return UpdateState(ShowCardsState);
    }
    if (isAwaited) {
        CollectionsPopups::OpenDelayed(nullptr);
        UpdateState(ShowCardsState);
    }
    // This popup continues without the extra cards. Another one shows them when they arrive.
    const auto later = Make<OpenCardPackController>(OwnedPacks(), CardPackOpening::BY_CHOICE, _albums);
    if (!later->TakeVideo(co_await asked)) {
        // The player has watched the video and expects the cards, so the failure is reported.
        co_await Until(&MayComeUp);
        co_return CollectionsPopups::OpenServerError();
    }
    later->ShowDuplicateFirst();
    co_await later->ShowOnceQuiet(later);
}

bool OpenCardPackController::TakeVideo(const Ref<ResponseOf<InventoryTransactionResponse>>& answer) {
    if (Failed(answer, "Error claiming ad rewards")) return false;
    for (auto& line : answer->Data->Adjustments->Adjustments) {
        AddCard(&CollectionsItemDto::CommodityKey, line->CommodityKey, /*isAdReward=*/true);
    }
    Credit(answer->Data);
    return !Model->Results.empty();
}

// ---- Moving the cards to the albums ----

void OpenCardPackController::OnDismissCardList() {
    if (Model->State == ShowCardsState && !_isFlowLocked) StartCardsToBookAnimation(0);
}

void OpenCardPackController::StartCardsToBookAnimation(size_t result) {
    if (result == Model->Results.size()) return CelebrateFrom(0);
    Model->CurrentResultIndex = result;
    // The popup shows the amount of scrap, so its state must change before the scrap is exchanged for coins.
    UpdateState(CardsToBookAnimationState);
    _albums->RedeemThemeCoinFromScrap(Model->CurrentResult().Album);
}

void OpenCardPackController::OnCardsToBookAnimationFinished() {
    if (Model->State == CardsToBookAnimationState) StartCardsToBookAnimation(Model->CurrentResultIndex + 1);
}

// Shows the completed books of the next album that has any. After the last album, the player can open the
// remaining packs. If there are none, the popup closes.
void OpenCardPackController::CelebrateFrom(size_t result) {
    while (result < Model->Results.size() && Model->Results[result].Books.empty()) ++result;
    Model->CurrentResultIndex = result;
    if (result < Model->Results.size()) return UpdateState(CompleteAlbumAnimationState);
    if (Model->Packs.Empty()) return Finished.Raise();
    _routines.StopAll();
    Model->Results.clear();
    UpdateState(PendingToClaimState);
}

void OpenCardPackController::OnCompletedAlbumAnimationFinished() {
    if (Model->State != CompleteAlbumAnimationState) return;
    UpdateState(CompletedAlbumState);
    CheckCollectionsFtue(FtueSequences::COLLECTIONS_COMPLETE_ALBUM);
    const auto later = std::span(Model->Results).subspan(Model->CurrentResultIndex + 1);
    if (std::ranges::any_of(later, [](auto& result) { return !result.Books.empty(); })) {
        _routines.Start(ExplainNextBook());
    }
    _analytics.TrackShowEarnNowFromAlbumsCompleted();
}

Routine OpenCardPackController::ExplainNextBook() {
    co_await TutorialOver();
    co_await Seconds(0.25);
    CheckCollectionsFtue(FtueSequences::COLLECTIONS_EARN_TILE);
}

void OpenCardPackController::OnAlbumEarnLaterClicked() {
    if (Model->State == CompletedAlbumState) CelebrateFrom(Model->CurrentResultIndex + 1);
}

void OpenCardPackController::OnClosed() {
    _routines.StopAll();
    _isFlowLocked = false;
    // The server is opening these packs already, so they don't go to the inbox.
    for (auto& [id, pack] : std::exchange(_asked, {})) Model->Packs.Remove(id);
    if (ArePacksOpen(Model->State)) {
        for (auto& result : Model->Results) _albums->RedeemThemeCoinFromScrap(result.Album);
    }
    if (Model->Packs.Empty()) return;
    if (Model->State == PendingToClaimState) {
        _analytics.TrackOpenCardPacks(TiersOf(Model->Packs), "send_to_inbox");
    }
    std::vector<Text> ids;
    for (auto& [id, pack] : std::exchange(Model->Packs, {})) ids.push_back(id);
    SendPacksToInbox(std::move(ids));
}

void SendPacksToInbox(TypedRequest<void> request) {
    Service<INetworkRequestService>()->SendNetworkRequest(
        std::move(request), [](const Ref<Response>& answer) {
            if (!answer->IsSuccess) return;  // the next start sends the packs again
            Service<IInboxService>()->Refresh(true);
            Service<ILexaroProfileService>()->RefreshInventory();
        });
}

void SendPacksToInbox(std::vector<Text> ids) {
    if (ids.empty()) return;
    auto request = Make<SendToInboxOwnedItemPackRequest>();
    request->OwnedItemPackIds = std::move(ids);
    SendPacksToInbox(Api::SendPacksToInbox(request));
}

void SendPacksToInbox(const std::vector<Ref<HarbixRewardModel>>& rewards) {
    std::vector<Text> ids;
    for (auto& reward : rewards) {
        if (reward->IsCardPack() && !reward->PrizeBoxId.Empty()) ids.push_back(reward->PrizeBoxId);
    }
    SendPacksToInbox(std::move(ids));
}

}
