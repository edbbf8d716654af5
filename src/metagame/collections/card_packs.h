// The kinds of pack that there are, and the opening of those that the player has.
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

struct CardPackModel : ModelBase {
    const Ref<CardItemPackDto> Dto;
    const Ref<AlbumModel> Album;

    CardPackModel(Ref<CardItemPackDto> dto, Ref<AlbumModel> album)
        : Dto(std::move(dto)), Album(std::move(album)) {}
};

// A wild pack stands for another kind: whoever asks for it gets that one. Null for what is not there.
class CardPackController {
public:
    Routine Load(Ref<CollectionsModel> collections);
    // but those of unknown albums
    void Take(const std::vector<Ref<CardItemPackDto>>& manifest, const CollectionsModel& collections);
    bool IsInitialized() const { return !_cardPacks.empty(); }

    Ref<CardPackModel> GetCardPackByCommodity(const Text& key) const;
    Ref<CardPackModel> GetCardPackById(const Text& id) const;
    Ref<CardPackModel> FindCardPackByAlbum(const Ref<AlbumModel>& album) const;
    static Ref<CardItemPackTypeConfig> GetCardPackConfig(CardItemPackType type);

private:
    Ref<CardPackModel> Find(Callee<bool(const CardItemPackDto&)> fits) const;
    Ref<CardPackModel> Resolve(Ref<CardPackModel> pack) const;

    std::vector<Ref<CardPackModel>> _cardPacks;
};

void SendPacksToInbox(TypedRequest<void> request);
void SendPacksToInbox(std::vector<Text> ids);
void SendPacksToInbox(const std::vector<Ref<HarbixRewardModel>>& rewards);  // those of them that are packs

// ---- Opening ----

using OwnedPacks = OrderedMap<Text, Ref<CardPackModel>>;  // by the id of each

enum class CardPackVmState : int32_t {
    PendingToClaimState = 0,
    OpenSingleState = 1,  // these two wait for the server
    OpenAllState = 2,
    ShowCardsAnimationState = 3,
    ShowCardsState = 4,
    CardsToBookAnimationState = 5,  // album by album,
    CompleteAlbumAnimationState = 6,  // and then each that has complete books
    CompletedAlbumState = 7,
};
ENUM_NAMES(CardPackVmState, PendingToClaimState, OpenSingleState, OpenAllState, ShowCardsAnimationState,
    ShowCardsState, CardsToBookAnimationState, CompleteAlbumAnimationState, CompletedAlbumState)

// What one opening has brought to one album.
struct CardPackResultModel {
    Ref<AlbumModel> Album;
    Lexaro::Cards Cards{};                // copies, as they were drawn
    std::vector<Ref<BookModel>> Books{};  // that they complete

    bool HasDuplicatedCards() const;
};

struct OpenCardPackModel : ModelBase {
    CardPackVmState State{};
    OwnedPacks Packs;  // that are still shut
    bool IsFtue = false;
    bool AutoStartClaimOne = false;  // or all of them: nobody is asked
    std::vector<CardPackResultModel> Results;
    size_t CurrentResultIndex = 0;
    std::deque<Text> AdRewards;  // requests that a video each may claim
    Text AdReward;               // what one brings: "1–2 × Common / 1 × Rare"
    bool IsAdBonusVisible = false;

    const CardPackResultModel& CurrentResult() const { return Results.at(CurrentResultIndex); }
};

// One for each popup. Its view shows each state, and says when it has. What the server is asked for is the player's whatever
// becomes of the popup: cards that come when it has gone are shown in another one.
class OpenCardPackController : public Object, public Referable {
public:
    OpenCardPackController(OwnedPacks packs, CardPackOpening how, Ref<AlbumsController> albums);

    const Ref<OpenCardPackModel> Model = Make<OpenCardPackModel>();
    Signal<> Finished;

    // ---- The player ----
    void ClaimOne() { Claim(CardPackVmState::OpenSingleState); }
    void ClaimAll() { Claim(CardPackVmState::OpenAllState); }
    void OnWatchAdClicked();
    void OnDismissCardList();
    void OnAlbumEarnLaterClicked();
    void OnClosed();  // however it came about

    // ---- The view ----
    void OnShowCardsAnimationFinished();
    void OnCardsToBookAnimationFinished();
    void OnCompletedAlbumAnimationFinished();

private:
    void Claim(CardPackVmState how);
    using Cards = Awaited<Ref<ResponseOf<InventoryTransactionResponse>>>;
    Routine SendClaim(Ref<OpenCardPackController> alive, OwnedPacks packs,
        TypedRequest<InventoryTransactionResponse> claim);
    Routine ShowLate(Ref<OpenCardPackController> alive, OwnedPacks packs, Cards asked);
    Routine SayThatItTakesTime();
    Routine ShowOnceQuiet(Ref<OpenCardPackController> alive);
    void Take(const Ref<ResponseOf<InventoryTransactionResponse>>& answer);
    Routine WatchAd(Ref<OpenCardPackController> alive);
    bool TakeVideo(const Ref<ResponseOf<InventoryTransactionResponse>>& answer);
    void ShowDuplicateFirst();
    void AddCard(Text CollectionsItemDto::* by, const Text& value, bool isAdReward);
    void Credit(const Ref<InventoryTransactionResponse>& transaction);
    Routine ExplainCards();
    Routine ExplainNextBook();
    void StartCardsToBookAnimation(size_t result);
    void CelebrateFrom(size_t result);
    void UpdateState(CardPackVmState state);

    const Ref<AlbumsController> _albums;
    const CollectionsAnalyticsController _analytics;
    bool _isFlowLocked = false;  // by a video
    OwnedPacks _asked;  // that the server is opening while the popup waits; none once that has gone
    Routines _routines;
};

}
