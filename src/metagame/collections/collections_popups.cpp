/*
 * Opens each album popup by building a config with an album, a subject and the names for the
 * analytics, and passing it to the popup service. CollectionsPopupContent reads the album and
 * subject back from that config when the popup starts, and reports through OnClosed whether the
 * player accepted. Most functions pair Configure with Open, and some also report steps of an
 * analytics flow, where the order around Open matters. The file also holds the frame loop of the
 * skippable animations.
 */
#include "metagame/collections/collections_popups.h"

#include "app/popups/api/error_popups.h"
#include "framework/assets/api/audio_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/vanity_models.h"
#include "metagame/collections/collections_service.h"

namespace Lexaro {

void CollectionsPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _album, _subject);
    PopupContent::Fields(binder);
}

void CollectionsPopupContent::ProcessConfig() {
    PopupContent::ProcessConfig();
    _album.Set(ConfigAs<CollectionsPopupConfig>().Album);
    _subject.Set(ConfigAs<CollectionsPopupConfig>().Subject);
}

void CollectionsPopupContent::OnClose() {
    PopupContent::OnClose();
    // _wasAccepted is set when the outro after an accept completes, so any other way of closing
    // answers false.
    ConfigAs<CollectionsPopupConfig>().OnClosed(_wasAccepted);
}

void CollectionsPopupContent::SetScreen(const Text& name, const Text& type, const Text& subcategory) {
    const auto screen = popupConfig->PopupContentAnalyticsModel;
    // Popups that were configured without a screen name have no analytics model.
    if (!screen) return;
    screen->ScreenName = name;
    // Replaces the id from Configure as well, so an id that differed from the name is lost.
    screen->ScreenId = screen->ScreenName;
    screen->ScreenType = type;
    screen->ScreenSubcategory = subcategory;
    // Raised once, after all fields are set, so that listeners don't see a mix of old and new
    // names.
    screen->RaiseChange();
}

void ICollectionsPicker::NotifyClick(const ViewModel<>& view) {
    // A click is ignored if the view has no model or no picker above it.
    if (auto* picker = view.node->GetInParents<ICollectionsPicker>(); picker && view.HasModel()) {
        picker->OnItemClicked(view.ModelObject());
    }
}

void PlayCollectionsSound(const char* name) {
    Service<IAudioService>()->PlayCachedSound(name);
}

// ---- Animations that the player can skip ----

Routine SkippableAnimation::Animate(float seconds, Function<void(float)> pose) {
    // The step is the frame time as a share of the duration: with 0.4 seconds and frames of 0.1, t
    // is 0, 0.25, 0.5 and 0.75. A skip takes effect when the loop checks again after the current
    // frame. IsSkipped isn't reset here, so later animations jump to their end, too, until the
    // owner clears it.
    for (float t = 0; t < 1 && !IsSkipped; t += Frame::Delta() / seconds) {
        pose(t);
        co_await NextFrame();
    }
    // Runs after a skip as well, so the final pose is always reached. If IsSkipped was set from
    // the start, this is the only call.
    pose(1);
}

Routine SkippableAnimation::AnimateOneByOne(
    size_t count, float gap, float seconds, Function<void(size_t, float)> pose) {
    // The last object starts after count - 1 gaps and then needs its own time: 4 objects with a
    // gap of 0.5 and 1 second each take 2.5 seconds. The max keeps a count of 0 from wrapping
    // around below zero; the routine then waits `seconds` without posing anything.
    const float total = float(std::max<size_t>(count, 1) - 1) * gap + seconds;
    // All objects take equally long, so they finish in order, and this is also the index of the
    // first unfinished one. Starting the loop there keeps finished objects from being posed again.
    size_t finishedCount = 0;
    co_await Animate(total, [&](float totalProgress) {
        // Stops at the first object whose start hasn't come. In the example of 2.5 seconds, at
        // half time (1.25) object 0 gets t = 1, object 1 gets 0.75, object 2 gets 0.25, and object
        // 3, which starts at 1.5, isn't posed.
        for (size_t i = finishedCount; i < count && totalProgress * total >= float(i) * gap; ++i) {
            // At the end t is set to exactly 1, because rounding could leave the last object just
            // below it, with no later call to finish it. After a skip, objects that hadn't started
            // get this call as their first.
            const float t =
                totalProgress < 1 ? std::min((totalProgress * total - float(i) * gap) / seconds, 1.f) : 1;
            pose(i, t);
            if (t == 1) ++finishedCount;
        }
    });
}

// ---- Opening the popups ----

namespace CollectionsPopups {

namespace {

// How a popup is named in the analytics.
struct Screen {
    // If empty, the popup gets no analytics model.
    Text name = "";
    Text type = UIScreenType::Popup;
    Text subcategory = "", flow = "", category = "collection";
    Text id{};  // the same as the name if not set
};

Ref<CollectionsPopupConfig> Configure(
    Text asset, const Screen& screen, Ref<AlbumModel> album = nullptr, Ref<Object> subject = nullptr) {
    auto config = Make<CollectionsPopupConfig>(std::move(asset), "lobby/collections2.ab");
    config->Album = std::move(album);
    config->Subject = std::move(subject);
    // Set before the early return because it is also part of the popup's id, see GetId.
    config->Name = screen.name;
    if (screen.name.Empty()) return config;
    config->PopupContentAnalyticsModel = Make<PopupContentAnalyticsModel>(screen.id.Or(screen.name),
        screen.name, screen.type, screen.category, screen.subcategory, screen.flow);
    return config;
}

// Replaces any OnClosed that the config already has, so answers must be passed here.
void Open(const Ref<CollectionsPopupConfig>& config, Answer<bool> closed = nullptr) {
    config->OnClosed = std::move(closed);
    Service<IPopupsService>()->OpenPopup(config);
}

constexpr auto Page = UIScreenType::Screen;

}

// Only builds the config; the caller opens it.
Ref<PopupConfig> Lobby() {
    const Screen screen{
        .name = "LOBBY_COLLECTIONS", .type = Page, .subcategory = "lobby", .flow = "collection_lobby"};
    return Configure("CollectionsPopupContent", screen);
}

void OpenPast() {
    Open(Configure("CollectionsPastPopupContent", {.name = "past_collections", .type = Page}));
    // Starts the master tile flow only if the player can afford a tile.
    if (Collections().HasEnoughMasterCoins()) Collections().Analytics.TrackShowGetTileFromLobby();
}

void OpenAlbum(const Ref<AlbumModel>& album, bool isFromCosmetic) {
    auto& analytics = Collections().Analytics;
    // Must come before Open, because it reads the current screen to tell whether the player came
    // from the lobby.
    analytics.TrackOpenAlbumDetail(*album, isFromCosmetic);
    const Screen screen{.name = "collection_" + album->Dto->Name, .type = Page, .subcategory = "collection"};
    Open(Configure("AlbumPopupContent", screen, album));
    analytics.TrackCollectionDetailsShown();
    // Step 1 of the tile flow, sent only when the album's coins are complete.
    if (album->HasCompletedThemedCoins()) analytics.TrackShowGetTileFromCollectionsView();
}

void OpenBook(const Ref<AlbumModel>& album, const Ref<BookModel>& book) {
    Collections().Analytics.TrackClickAlbum(*book);
    const Screen screen{.name = "album_" + book->Dto->Name, .type = Page, .subcategory = "album"};
    Open(Configure("CardBookPopupContent", screen, album, book));
    Collections().Analytics.TrackAlbumDetailsShown();
}

void OpenShare(const Ref<AlbumModel>& album) {
    Collections().Analytics.TrackClickShareCollectionFromLobby();
    const Screen screen{.name = "share_completed_collection", .subcategory = "share"};
    Open(Configure("ShareCompletedCollectionPopup", screen, album));
}

void OpenScrap(const Ref<AlbumModel>& album) {
    Open(Configure("Cardpack_duplicate_card_meter", {}, album));
}
void OpenWildcards(const Ref<AlbumModel>& album) {
    Open(Configure("WildcardsInfoPopup", {}, album));
}

void OpenDetails(const Ref<AlbumModel>& album, const Ref<Object>& subject) {
    Screen screen{.name = "card_pack_details", .subcategory = "cardpack"};
    // Cards share one id and differ by name, while a tile's id falls back to its name. A pack
    // matches neither cast and keeps the values above.
    if (auto card = subject.As<CardModel>()) {
        screen.id = "card_detail";
        screen.name = "card_detail_" + card->Dto->Name;
    }
    if (auto tile = subject.As<BaseVanityModel>()) {
        screen.name = "tile_detail_" + tile->Name;
        screen.subcategory = "tiles";
    }
    Open(Configure("CollectionsVanityDetailsPopup", screen, album, subject));
}

void OpenCreateCard(const Ref<AlbumModel>& album, const Ref<CardModel>& card, Answer<bool> created) {
    Open(Configure("WildcardsCreatePopup",
             {.name = "wildcard_create_" + card->Dto->Name, .id = "wildcards_create"}, album, card),
        std::move(created));
}

void OpenFirstPack() {
    // The key comes from the free pack's store item, so both that item and the kinds of packs must
    // have been loaded before.
    const auto pack = Collections().Packs->GetCardPackByCommodity(Collections().Ftue->GetFtueCardPackKey());
    const Screen screen{.name = "first_pack", .subcategory = "collection"};
    Open(Configure("CollectionsMutlipanelPopup", screen, pack->Album, pack));
}

// The controller travels as the subject. There is no album, since the opened packs can bring cards
// for several.
void OpenCardPacks(const Ref<OpenCardPackController>& controller, Answer<HarbixResponse<>> closed) {
    const Screen screen{.name = "open_card_pack", .subcategory = "cardpack", .flow = "open_card_pack"};
    auto config = Configure("CardPackFlow", screen, /*album=*/nullptr, controller);
    config->OnClosed = [closed = std::move(closed)](bool isAccepted) {
        // ERROR here means only that the popup closed without being accepted, which needn't be a
        // failure.
        closed(isAccepted ? HarbixDataState::SUCCESS : HarbixDataState::ERROR);
    };
    Service<IPopupsService>()->OpenPopup(config, /*forceNew=*/true, /*opened=*/nullptr, /*ignorePause=*/true);
}

void OpenDrawnCard(const Ref<AlbumModel>& album, const Ref<CardModel>& card) {
    Open(Configure("CardDetailsPopup", {}, album, card));
}
void OpenOdds(const Ref<CardPackModel>& pack) {
    Open(Configure("CardPackInfoPopup", {}, pack->Album, pack));
}

// isFromThemedCoin matters only when the album is null; it then picks the screen name for the
// analytics.
void OpenGacha(const Ref<AlbumModel>& album, bool isFromThemedCoin) {
    Screen screen{.name = "collection_get_tile", .type = Page, .subcategory = "collection"};
    if (!album) {
        screen.name = isFromThemedCoin ? "master_coin_popup" : "past_collections_get_tile";
        screen.subcategory = "";
    }
    auto config = Configure("ThemedCoinGachaPopupContent", screen, album);
    // The screen name is the same for every album, so the album's name replaces it in the popup's
    // id. The analytics model, built in Configure, keeps the screen name.
    config->Name = album ? album->Dto->Name : "MasterCoins";
    Open(config);
}

void OpenSelectTile(const Ref<ThemeCoinRewardModel>& chosen, Answer<bool> tileKept) {
    const Screen screen{.name = "past_collections_choose_tile",
        .subcategory = "collection",
        .flow = "collection_master_coins_reroll"};
    Open(Configure("LexaroCoinGachaSelectATile", screen, /*album=*/nullptr, chosen), std::move(tileKept));
}

void OpenKeepTileQuestion(const Ref<ThemeCoinRewardModel>& tile, Answer<bool> agreed) {
    Open(Configure("LexaroCoinGachaKeepTilesPopup", {}, nullptr, tile), std::move(agreed));
}

void OpenRerollQuestion(const Ref<HarbixCostModel>& cost, Answer<bool> agreed) {
    const Screen screen{.name = "past_collections_reroll_popup", .flow = "collection_master_coins_reroll"};
    Open(Configure("LexaroCoinGachaNewTilesPopup", screen, nullptr, cost), std::move(agreed));
}

void OpenHowToPlay() {
    Open(Configure("CollectionsHowToPlay", {}));
}

void OpenHowToPlayThemedCoin() {
    Open(Configure("HowToPlayPopupContentCollectionsTc",
        {.name = "collections_how_to_play_themed_coins", .category = "ftue"}));
}

void OpenHowToPlayMasterCoin() {
    Open(Configure("HowToPlayPopupContentCollectionSc",
        {.name = "collections_how_to_play_scrap_coins", .category = "ftue"}));
}

void OpenServerError(Answer<bool> closed) {
    Open(Configure("CollectionsServerErrorPopup", {}), std::move(closed));
}

// Uses the general message popup with its own config type, so Configure and Open don't apply, and
// the answer carries no accepted flag.
void OpenDelayMessage(Answer<> closed) {
    auto config = Make<MessagePopupContent::Config>();
    config->localizedMessage = "COLLECTIONS_DELAYED"_text;
    config->callback = std::move(closed);
    Service<IPopupsService>()->OpenPopup(config);
}

}

}
