// The kinds of card packs, and the steps in which the player opens packs.
#pragma once
#include "metagame/api/records/card_configuration.h"
#include "metagame/collections/album_models.h"
#include "metagame/collections/collections_analytics.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/api/endpoint.h"

namespace Kindrel {
struct NetworkRequestConfig;
}

namespace Lexaro {

class AlbumsController;
enum class CardPackOpening;

// A kind of card pack.
struct CardPackModel : ModelBase {
    const Ref<CardItemPackDto> Dto;
    const Ref<AlbumModel> Album;

    CardPackModel(Ref<CardItemPackDto> dto, Ref<AlbumModel> album)
        : Dto(std::move(dto)), Album(std::move(album)) {}
};

// Knows all kinds of packs. A wild pack stands for another kind, which GetCardPackByCommodity and
// GetCardPackById return in its place. All functions return null if there is no such pack.
class CardPackController {
public:
    Routine Load(Ref<CollectionsModel> collections);
    // Replaces the kinds of packs. Packs of unknown albums are left out.
    void SetPacks(const std::vector<Ref<CardItemPackDto>>& manifest, const CollectionsModel& collections);
    bool IsInitialized() const { return !_cardPacks.empty(); }

    Ref<CardPackModel> GetCardPackByCommodity(const Text& key) const;
    Ref<CardPackModel> GetCardPackById(const Text& id) const;
    Ref<CardPackModel> FindCardPackByAlbum(const Ref<AlbumModel>& album) const;
    static Ref<CardItemPackTypeConfig> GetCardPackConfig(CardItemPackType type);

private:
    Ref<CardPackModel> Find(Callee<bool(const CardItemPackDto&)> matches) const;
    Ref<CardPackModel> ResolveWildPack(Ref<CardPackModel> pack) const;

    std::vector<Ref<CardPackModel>> _cardPacks;
};

// Moves packs to the inbox, where the player can open them later.
void SendPacksToInbox(TypedRequest<void> request);
void SendPacksToInbox(std::vector<Text> ids);
void SendPacksToInbox(const std::vector<Ref<HarbixRewardModel>>& rewards);  // sends only the packs among them

// ---- Opening ----

using OwnedPacks = OrderedMap<Text, Ref<CardPackModel>>;  // by the id of the player's pack

enum class CardPackVmState : int32_t {
    PendingToClaimState = 0,
    // The server is opening one pack, or all of them.
    OpenSingleState = 1,
    OpenAllState = 2,
    ShowCardsAnimationState = 3,
    ShowCardsState = 4,
    // Repeated for each album that has received cards.
    CardsToBookAnimationState = 5,
    // These two are repeated for each album in which the player has completed a book.
    CompleteAlbumAnimationState = 6,
    CompletedAlbumState = 7,
};
ENUM_NAMES(CardPackVmState, PendingToClaimState, OpenSingleState, OpenAllState, ShowCardsAnimationState,
    ShowCardsState, CardsToBookAnimationState, CompleteAlbumAnimationState, CompletedAlbumState)

// Whether the packs have been opened, so that there are cards to show.
constexpr bool ArePacksOpen(CardPackVmState state) {
    return state >= CardPackVmState::ShowCardsAnimationState;
}

// The cards for one album from the packs that were opened together.
struct CardPackResultModel {
    Ref<AlbumModel> Album;
    Lexaro::Cards Cards{};  // copies that also tell whether a card is new or a duplicate
    std::vector<Ref<BookModel>> Books{};  // completed by these cards

    bool HasDuplicatedCards() const;
};

struct OpenCardPackModel : ModelBase {
    CardPackVmState State{};
    OwnedPacks Packs;  // not opened yet
    bool IsFtue = false;
    bool AutoStartClaimOne = false;  // the packs are opened without asking the player
    std::vector<CardPackResultModel> Results;
    size_t CurrentResultIndex = 0;
    std::deque<Text> AdRewards;  // one request id for each video that the player can watch for extra cards
    Text AdReward;  // the extra cards for one video, such as "1–2 × Common / 1 × Rare"
    bool IsAdBonusVisible = false;

    const CardPackResultModel& CurrentResult() const { return Results.at(CurrentResultIndex); }
};

// Controls one popup that opens packs. The popup shows each state of the model, and reports when the state's
// animation has finished. The player gets the cards even if the popup closes before the server has answered:
// another popup shows them later.
class OpenCardPackController : public Object, public Referable {
public:
    OpenCardPackController(OwnedPacks packs, CardPackOpening opening, Ref<AlbumsController> albums);

    const Ref<OpenCardPackModel> Model = Make<OpenCardPackModel>();
    Signal<> Finished;  // nothing is left to show, so the popup closes

    // ---- The player's actions ----
    void ClaimOne() { RequestOpening(CardPackVmState::OpenSingleState); }
    void ClaimAll() { RequestOpening(CardPackVmState::OpenAllState); }
    void OnWatchAdClicked();
    void OnDismissCardList();
    void OnAlbumEarnLaterClicked();
    void OnClosed();  // called however the popup ends

    // ---- Reports from the popup ----
    void OnShowCardsAnimationFinished();
    void OnCardsToBookAnimationFinished();
    void OnCompletedAlbumAnimationFinished();

private:
    void RequestOpening(CardPackVmState newState);
    using AwaitedCards = Awaited<Ref<ResponseOf<InventoryTransactionResponse>>>;
    // In these routines, `alive` keeps the controller until the routine ends.
    Routine SendClaim(Ref<OpenCardPackController> alive, OwnedPacks packs,
        TypedRequest<InventoryTransactionResponse> claim);
    Routine ShowLateCards(Ref<OpenCardPackController> alive, OwnedPacks packs, AwaitedCards answer);
    Routine ShowDelayMessage();
    Routine OpenPopupOnceQuiet(Ref<OpenCardPackController> alive);
    void StoreOpenedCards(const Ref<ResponseOf<InventoryTransactionResponse>>& answer);
    Routine WatchAd(Ref<OpenCardPackController> alive);
    bool StoreVideoCards(const Ref<ResponseOf<InventoryTransactionResponse>>& answer);
    void MoveDuplicateToFront();
    void AddCard(Text CollectionsItemDto::* member, const Text& value, bool isAdReward);
    void CreditAndClaimBooks(const Ref<InventoryTransactionResponse>& transaction);
    Routine RunCardTutorials();
    Routine RunEarnTileTutorial();
    void StartCardsToBookAnimation(size_t resultIndex);
    void CelebrateBooksFrom(size_t resultIndex);
    void UpdateState(CardPackVmState state);

    const Ref<AlbumsController> _albums;
    CollectionsAnalyticsController _analytics;
    bool _isFlowLocked = false;  // while the player watches a video or waits for its extra cards
    // Packs that the popup is waiting for the server to open. Empty as soon as the popup has closed.
    OwnedPacks _requestedPacks;
    Routines _routines;
};

}
