// The lobby of the albums, and the views of albums, books, cards and tiles.
#include "app/lobby/api/lobby_badge_service.h"
#include "app/lobby/lobby_panel.h"
#include "base/culture.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/metagame_object_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_popups.h"
#include "metagame/api/vanity_service.h"
#include "metagame/collections/collections_popups.h"
#include "metagame/collections/collections_service.h"
#include "metagame/collections/register.h"
#include "social/api/share_service.h"

namespace Lexaro {

namespace {

using Picture = Observable<Ref<CompressedImageDto>>;
using AnyModel = Observable<Ref<Object>>;

// ---- Cards, tiles and books ----

class CardVM final : public ViewModel<CardModel> {
    // An observable that is added to this class must be added to this list too, because nothing
    // else here hands it to the binder.
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _rarity, _cardImage, _isOwned, _isNew, _isDuplicate, _isAdReward,
            _isWildCard, _wildcardsCount, _onCardClicked);
        ViewModel::Fields(binder);
    }
    // Takes what stays fixed while the view shows this card. The flags are among it, so the mark
    // of a new card remains until the next bind, even if IsNew is cleared in the meantime.
    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto& card = *Model();
        // All wildcards share one name, whatever their record says.
        _name.Set(LocalizedName(card.IsWildCard ? "COLLECTIONS_WILDCARD" : card.Dto->Name));
        _rarity.Set(card.Rarity());
        _cardImage.Set(card.Dto->Image);
        _isWildCard.Set(card.IsWildCard);
        _isDuplicate.Set(card.IsDuplicate);
        _isAdReward.Set(card.IsAdReward);
        _isNew.Set(card.IsNew);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // A wildcard counts as owned even at a Count of 0, and its number is shown separately.
        _isOwned.Set(Model()->Owned() || Model()->IsWildCard);
        _wildcardsCount.Set(Model()->Count);
    }

    Observable<Text> _name;
    Observable<CardRarity> _rarity;
    Picture _cardImage;
    Observable<bool> _isOwned, _isNew, _isDuplicate, _isAdReward, _isWildCard;
    Observable<int> _wildcardsCount;
    // The view passes the click on instead of acting on it, so the same card can mean different
    // things in different popups.
    Observable<Action<>> _onCardClicked{[this] { ICollectionsPicker::NotifyClick(*this); }};
};

// Shows one tile of an album. Unlike CardVM it reads the new flag on each update, so
// AlbumModel::SetTileNew clears the mark in the views bound to the tile that it notifies.
class ThemeCoinRewardVM final : public ViewModel<ThemeCoinRewardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _rewardConfig, _isCollected, _isNew, _onClicked);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const auto tile = Service<IVanityService>()->GetTileModel(Model()->CommodityKey);
        // If the vanity service has no model for the tile, the general commodity name is shown.
        _name.Set(tile ? tile->Name : CommodityName(Model()->CommodityKey, 1));
        // A temporary reward of one piece is made only to get the icon for the key.
        _rewardConfig.Set(HarbixRewardModel(Model()->CommodityKey, 1).GetIcon());
        _isCollected.Set(Model()->Collected);
        _isNew.Set(Model()->IsNew);
    }
    void HandleClick() {
        const Text& key = Model()->CommodityKey;
        // This model may be a copy, so the album's own model of the tile is updated, too.
        if (auto album = Collections().Albums->Model->FindAlbumByReward(key)) album->SetTileNew(key, false);
        Model()->IsNew = false;
        // Setting IsNew on the model notifies nobody, so the mark is taken off this view directly.
        _isNew.Set(false);
        ICollectionsPicker::NotifyClick(*this);
    }

    Observable<Text> _name;
    Observable<Ref<AssetConfig>> _rewardConfig;
    Observable<bool> _isCollected, _isNew;
    Observable<Action<>> _onClicked{[this] { HandleClick(); }};
};

// Shows a book with its progress, its reward and its cards in four rows. The cards are laid out on
// bind, while completion and the number of new cards follow on each update.
class BookVM final : public ViewModel<BookModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _name, _iconImage, _themeCoinImage, _cardsProgress, _rewardQuantity,
            _isCompleted, _newCards);
        // The rows are elements of one array, so each gets its field name by hand.
        binder.Field("_firstRowCards", _rows[0]);
        binder.Field("_secondRowCards", _rows[1]);
        binder.Field("_thirdRowCards", _rows[2]);
        binder.Field("_fourthRowCards", _rows[3]);
        SCREEN_FIELDS(binder, _onClick);
        ViewModel::Fields(binder);
    }
    void OnEnabled() override {
        // The number of new cards depends on flags of the cards and not of the book, so it is
        // counted again whenever the view is enabled. Before the first bind there is nothing to
        // count.
        if (Model()) OnModelUpdate();
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        static constexpr int EvenRowSize = 3, OddRowSize = 2;
        auto& book = *Model();
        _name.Set(LocalizedName(book.Dto->Name));
        _iconImage.Set(book.Dto->IconImage);
        _themeCoinImage.Set(book.ThemeCoinImage);
        _cardsProgress.Set(book.CardsProgress);
        _rewardQuantity.Set(book.RewardQuantity());
        // The view may have shown another book before, so the rows are emptied before cards are
        // added.
        for (auto& row : _rows) row.Clear(false);
        // Rows have three and two cards alternately. The last row takes all remaining cards.
        for (size_t row = 0; auto& card : book.Cards) {
            // The size belongs to the current row, before a possible step to the next: even rows
            // take three cards and odd rows two. Nine cards give rows of 3, 2, 3 and 1, and twelve
            // give 3, 2, 3 and 4.
            const int rowSize = row % 2 ? OddRowSize : EvenRowSize;
            if (row + 1 < _rows.size() && _rows[row].Count() == rowSize) ++row;
            _rows[row].Add(card);
        }
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _isCompleted.Set(Model()->CardsProgress->IsComplete());
        _newCards.Set(int(std::ranges::count_if(Model()->Cards, [](auto& card) { return card->IsNew; })));
    }

    Observable<Text> _name;
    Picture _iconImage, _themeCoinImage;
    AnyModel _cardsProgress;
    Observable<int> _rewardQuantity, _newCards;
    Observable<bool> _isCompleted;
    std::array<ObservableList<Ref<CardModel>>, 4> _rows;
    Observable<Action<>> _onClick{[this] { ICollectionsPicker::NotifyClick(*this); }};
};

// ---- An album ----

enum class CardAlbumState : int32_t { IN_PROGRESS = 0, COMPLETED = 1, CLAIMED = 2 };
ENUM_NAMES(CardAlbumState, IN_PROGRESS, COMPLETED, CLAIMED)
enum class AlbumRewardState : int32_t {
    // Also the state of an album whose grand reward is claimed while some of its tiles are still
    // missing.
    NONE = 0,
    GRAND_REWARD_AVAILABLE = 1,
    TILE_AVAILABLE = 2,
    ALL_COLLECTED = 3
};
ENUM_NAMES(AlbumRewardState, NONE, GRAND_REWARD_AVAILABLE, TILE_AVAILABLE, ALL_COLLECTED)

AlbumRewardState RewardStateOf(const AlbumModel& album) {
    // The order sets the priority: with both a grand reward and enough coins for a tile, the grand
    // reward is shown first.
    if (album.HasGrandReward()) return AlbumRewardState::GRAND_REWARD_AVAILABLE;
    if (album.HasCompletedThemedCoins()) return AlbumRewardState::TILE_AVAILABLE;
    // Having all tiles isn't enough, because the grand reward must be claimed too. An album
    // without tiles passes the second test, as 0 equals 0.
    return album.Claimed && album.GetAllCollected() ? AlbumRewardState::ALL_COLLECTED
                                                    : AlbumRewardState::NONE;
}

CardAlbumState StateOf(const AlbumModel& album) {
    // A claimed album never goes back to COMPLETED, although its cards are still complete.
    if (album.Claimed) return CardAlbumState::CLAIMED;
    return album.HasGrandReward() ? CardAlbumState::COMPLETED : CardAlbumState::IN_PROGRESS;
}

// For everything that shows an album: its card in the lobby, its page and several popups.
class AlbumVM final : public ViewModel<AlbumModel>, public ICollectionsPicker {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _model, _albumName, _backgroundImage, _logoImage, _themeCoinImage, _endDate,
            _isPast, _cardsProgress, _progress, _scrapProgress, _state, _albumRewardState, _isTileAvailable,
            _showCardPackInfoButton, _canShare, _totalWildcardsCount, _albumRewards, _themeCoinsReward,
            _books, _wildcards, _onClick, _onClaim, _onGetTile, _onScrapMeterClick, _onWildcardsClick,
            _onCardPackInfoClick, _onInfoClicked, _onShare);
        ViewModel::Fields(binder);
    }
    template <class T>
    static void FillList(ObservableList<T>& list, const std::vector<T>& models) {
        // Replaces the whole content, so nothing of a previously bound album remains.
        list.Clear(false);
        list.AddRange(models);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto& album = *Model();
        // Binds the parts of the album that don't change with the inventory. The progress models
        // are handed over as objects, and UpdateAmounts later changes their values in place.
        _model.Set(Model());
        ShowName();
        _backgroundImage.Set(album.Dto->BackgroundImage);
        _logoImage.Set(album.Dto->LogoImage);
        _themeCoinImage.Set(album.Dto->ThemedCoinIconImage);
        _endDate.Set(album.TimerModel->GetTime());
        _cardsProgress.Set(album.CardsProgress);
        _progress.Set(album.ThemedCoinsProgress);
        _scrapProgress.Set(album.ScrapProgress);
        FillList(_albumRewards, album.AlbumRewards);
        FillList(_themeCoinsReward, album.ThemeCoinRewards);
        FillList(_books, album.Books);
        FillList(_wildcards, album.Wildcards);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // Everything here depends on amounts, claims or time. It is worked out again on each
        // update, and AlbumModel::UpdateAmounts causes one only if something has changed.
        auto& album = *Model();
        _isPast.Set(album.IsPastAlbum());
        _state.Set(StateOf(album));
        _albumRewardState.Set(RewardStateOf(album));
        _isTileAvailable.Set(album.HasCompletedThemedCoins());
        // Past albums get no button even if a pack still exists. ShowPackDetails looks up the pack
        // again when the button is clicked.
        _showCardPackInfoButton.Set(
            !album.IsPastAlbum() && Collections().Packs->FindCardPackByAlbum(Model()));
        _canShare.Set(album.GetAllCollected() && Service<IShareService>()->IsAvailable());
        // Adds up the copies and not the kinds: one wildcard with a Count of 2 and another with 1
        // show 3.
        _totalWildcardsCount.Set(std::transform_reduce(album.Wildcards.begin(), album.Wildcards.end(), 0,
            std::plus(), [](auto& it) { return it->Count; }));
    }
    void OnCreated() override {
        // The album's name is translated when it is set, so it must be set again after the texts
        // have changed.
        _languageChanges = DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
            [this](auto&) { ShowName(); });
    }
    void ShowName() {
        // The localization event can arrive before a model is bound.
        if (HasModel()) _albumName.Set(Model()->Name());
    }
    void OnItemClicked(const Ref<Object>& model) override {
        // The type of the clicked model selects the popup. Whatever is neither a book nor a tile,
        // such as a card, gets the details popup.
        if (auto book = model.As<BookModel>()) {
            CollectionsPopups::OpenBook(Model(), book);
        } else if (auto tile = model.As<ThemeCoinRewardModel>()) {
            ShowTile(tile->CommodityKey);
        } else {
            CollectionsPopups::OpenDetails(Model(), model);
        }
    }
    static void ShowTile(const Text& key) {
        Collections().OpenCollectionsVanityDetailsPopup(
            Service<IVanityService>()->GetBaseVanityModelByKey(key));
    }
    void GetTile() {
        // Passing the album opens the draw for its own coins; MasterCoinsVM passes null instead.
        CollectionsPopups::OpenGacha(Model());
        Collections().Analytics.TrackClickPickNowFromCollectionsView();
    }
    void ShowPackDetails() {
        CollectionsPopups::OpenDetails(Model(), Collections().Packs->FindCardPackByAlbum(Model()));
        Collections().Analytics.TrackCardPackInfo();
    }

    Observable<Text> _albumName;
    Connection _languageChanges;
    Picture _backgroundImage, _logoImage, _themeCoinImage;
    Observable<DateTime> _endDate;
    AnyModel _model, _cardsProgress, _progress, _scrapProgress;
    Observable<CardAlbumState> _state;
    Observable<AlbumRewardState> _albumRewardState;
    Observable<bool> _isPast, _isTileAvailable, _showCardPackInfoButton, _canShare;
    Observable<int> _totalWildcardsCount;
    ObservableList<Ref<HarbixRewardModel>> _albumRewards{true};
    ObservableList<Ref<ThemeCoinRewardModel>> _themeCoinsReward;
    ObservableList<Ref<BookModel>> _books;
    ObservableList<Ref<CardModel>> _wildcards;
    Observable<Action<>> _onClick{[this] { CollectionsPopups::OpenAlbum(Model()); }};
    Observable<Action<>> _onClaim{[this] { Collections().Albums->ClaimAlbum(Model()); }};
    Observable<Action<>> _onScrapMeterClick{[this] { CollectionsPopups::OpenScrap(Model()); }};
    Observable<Action<>> _onWildcardsClick{[this] { CollectionsPopups::OpenWildcards(Model()); }};
    Observable<Action<>> _onShare{[this] { CollectionsPopups::OpenShare(Model()); }};
    Observable<Action<>> _onInfoClicked{[] { CollectionsPopups::OpenHowToPlayThemedCoin(); }};
    Observable<Action<>> _onGetTile{{this, &AlbumVM::GetTile}};
    Observable<Action<>> _onCardPackInfoClick{{this, &AlbumVM::ShowPackDetails}};
};

// Shows the books of an album as pages that the player turns. The popup's subject is the book on the open
// page. Its cards stay marked as new until the player leaves the page.
class BookPopupContent final : public CollectionsPopupContent {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _isFirstPage, _isLastPage, _onNext, _onBack, _onNextPagePressed, _onPreviousPagePressed);
        CollectionsPopupContent::Fields(binder);
    }
    void ProcessConfig() override {
        CollectionsPopupContent::ProcessConfig();
        // Moves by no page, which only sets the subject and the flags for the first and last page:
        // nothing is marked as seen and no animation event is raised.
        TurnPages(0);
    }
    void Cancel() override {
        // TurnPages marks only the pages that are left by turning, so the page that is open at the
        // end has to be marked here.
        MarkSeen();
        CollectionsPopupContent::Cancel();
    }
    void TurnPages(int pages) {
        // Must come before the subject changes, because MarkSeen takes the cards from the current
        // subject.
        if (pages) MarkSeen();
        auto& books = _album.Value()->Books;
        // If the subject isn't among the books, this is the number of books, and the clamp below
        // then leads to the last page.
        const auto current = std::ranges::find(books, SubjectAs<BookModel>()) - books.begin();
        // Keeps the index within the books: with five books, one page back from index 0 stays at
        // 0, and one page on from index 3 gives 4.
        const auto index = std::clamp<ptrdiff_t>(current + pages, 0, std::ssize(books) - 1);
        _subject.Set(books[size_t(index)]);
        // With a single book both flags are true.
        _isFirstPage.Set(index == 0);
        _isLastPage.Set(index + 1 == std::ssize(books));
        if (pages > 0) _onNextPagePressed.Raise();
        if (pages < 0) _onPreviousPagePressed.Raise();
    }
    void MarkSeen() {
        // Goes through the albums controller and not straight to the flags, as all changes of a
        // card's new mark in this popup do.
        for (auto& card : SubjectAs<BookModel>()->Cards) Collections().Albums->SetCardNew(*card, false);
    }

    Observable<bool> _isFirstPage, _isLastPage;
    ObservableEvent _onNextPagePressed, _onPreviousPagePressed;  // animate the turning page
    Observable<Action<>> _onNext{[this] { TurnPages(1); }};
    Observable<Action<>> _onBack{[this] { TurnPages(-1); }};
};

// ---- The lobby ----

class MasterCoinsVM final : public ViewModel<CollectionsModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _masterCoinProgress, _isCollectable, _onClick, _onShowTilesClick);
        ViewModel::Fields(binder);
    }
    // The model is shared by all albums, so the view fetches it itself and needs nobody to bind
    // it.
    void OnEnabled() override { Bind(Collections().Albums->Model); }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _masterCoinProgress.Set(Model()->MasterCoins);
        // Data in the draw model also makes the button collectable, even if the coins alone don't
        // allow a draw.
        _isCollectable.Set(Collections().Albums->CanDrawWithMasterCoins() ||
            Collections().MasterGacha->DrawModel->HasData());
    }
    void OpenTileDraw() {
        // Only a click with enough coins is tracked, but the popup opens in either case.
        if (Model()->HasEnoughMasterCoins()) Collections().Analytics.TrackClickGetTile();
        CollectionsPopups::OpenGacha(nullptr);
    }
    void ShowTiles() {
        Service<IPopupsService>()->OpenPopup(
            VanityPopups::CoinTiles(Collections().Albums->GetUnownedAndNotActivetiles()));
    }

    AnyModel _masterCoinProgress;
    Observable<bool> _isCollectable;
    Observable<Action<>> _onClick{{this, &MasterCoinsVM::OpenTileDraw}};
    Observable<Action<>> _onShowTilesClick{{this, &MasterCoinsVM::ShowTiles}};
};

// The first two modes put the highest value first, and the last one sorts from A to Z. The inverse
// flag turns each of them round.
enum class SortMode : int32_t { TILES_UNLOCKED = 0, RECENTLY_FEATURED = 1, ALPHABETICALLY = 2 };
ENUM_NAMES(SortMode, TILES_UNLOCKED, RECENTLY_FEATURED, ALPHABETICALLY)

class CollectionsLobbyVM final : public ViewModel<CollectionsModel> {
public:
    // Makes the filter and the master coins element configurable from outside, so one class can
    // serve for featured and for past albums.
    static void Describe(PartFields& f) {
        f.Field("filter", &CollectionsLobbyVM::_filter);
        f.Field("masterCoinsElement", &CollectionsLobbyVM::_masterCoinsElement);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _albums, _pastUnclaimedAlbums, ShowPastUnclaimedRewards,
            _pastCollectionsBadgeAmount, _tilesToCollect, _isLoaded, _hasPast, _sortMode, _isInverse,
            _onTilesUnlockedPressed, _onRecentlyFeaturedPressed, _onAlphabeticallyPressed, _onToggleSortType,
            _onPastCollections, _onInfo);
        ViewModel::Fields(binder);
    }
    void OnEnabled() override {
        Bind(Collections().Albums->Model);
        // The handler ignores its arguments, so the same lambda can take the event and also be
        // called without one.
        auto showBadge = [this](auto&...) {
            _tilesToCollect.Set(Service<LobbyBadgeService>()->GetBadges(NavigationViews::LOBBY_TILES));
        };
        _badgeChanges = DomainEvents::RegisterDomainEventHandler<LobbyBadgeEvent>(showBadge);
        // The event reports only later changes, so the current number is fetched once here.
        showBadge();
        // The player's last games may have completed the task for a tile.
        Service<IMetagameObjectService>()->Eval();
    }
    // Ends the subscription from OnEnabled, so a hidden lobby doesn't react to badge events.
    void OnDisabled() override { _badgeChanges = {}; }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        // Each bind goes back to the default for the filter: past albums by name, others by the
        // latest end.
        _sortMode.Set(_filter == AlbumsFilter::PAST ? SortMode::ALPHABETICALLY : SortMode::RECENTLY_FEATURED);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        static constexpr size_t MaxUnclaimed = 2;
        auto unclaimed = Model()->GetAlbums(AlbumsFilter::PAST_UNCLAIMED_REWARD);
        // Counted before the list is cut, so with five unclaimed albums the badge says 5 although
        // only two are shown.
        _pastCollectionsBadgeAmount.Set(int(unclaimed.size()));
        // Puts the albums that ended earliest first, so these are the ones that stay after the
        // cut.
        std::ranges::stable_sort(unclaimed, {}, [](auto& album) { return album->TimerModel->ExpireTime(); });
        // The minimum keeps resize from adding null albums when there are fewer than two.
        unclaimed.resize(std::min(unclaimed.size(), MaxUnclaimed));
        ShowAlbums(_pastUnclaimedAlbums, unclaimed);
        ShowPastUnclaimedRewards.Set(!unclaimed.empty());
        // An empty list of albums counts as not loaded yet.
        _isLoaded.Set(!Model()->Albums.empty());
        _hasPast.Set(!Model()->GetAlbums(AlbumsFilter::PAST).empty());
        // Sorts again with the mode and direction already chosen, because new amounts can change
        // both the order and which albums pass the filter.
        Sort(_sortMode, _isInverse);
        // The element is optional and held by a weak reference, so it may be missing.
        if (_masterCoinsElement) {
            _masterCoinsElement->SetSiblingIndex(
                Collections().Albums->CanDrawWithMasterCoins() ? 0 : std::numeric_limits<int>::max());
        }
    }
    void Sort(SortMode mode, bool isInverse) {
        _sortMode.Set(mode);
        _isInverse.Set(isInverse);
        // GetAlbums returns its own list, so sorting and reversing leave the model's order alone.
        auto albums = Model()->GetAlbums(_filter);
        // Albums that compare as equal, for example with four tiles each, keep the model's order.
        std::ranges::stable_sort(albums, [mode](auto& a, auto& b) {
            if (mode == SortMode::TILES_UNLOCKED) {
                return a->GetNumTilesCollected() > b->GetNumTilesCollected();
            }
            if (mode == SortMode::RECENTLY_FEATURED) {
                return a->TimerModel->ExpireTime() > b->TimerModel->ExpireTime();
            }
            // Compares the translated names by the rules of the current culture, so the order can
            // differ between languages.
            return Culture::Current().Compare(a->Name(), b->Name()) < 0;
        });
        // Reversing the finished list also reverses albums that compare as equal.
        if (isInverse) std::ranges::reverse(albums);
        ShowAlbums(_albums, albums);
    }
    static void ShowAlbums(ObservableList<Ref<AlbumModel>>& list, const Albums& albums) {
        // Leaves the list alone if it already holds the same albums in the same order, which
        // spares the views a rebuild on each update. The sizes must be compared first, since
        // std::equal reads as many elements from the list as there are albums.
        if (std::ssize(albums) == list.Count() && std::equal(albums.begin(), albums.end(), list.begin())) {
            return;
        }
        list.Clear(false);
        list.AddRange(albums);
    }

    // Stays at 0, which is FEATURED, unless a value is configured.
    AlbumsFilter _filter{};
    // Comes first while the player can win a tile with master coins, and last otherwise.
    Weak<Node> _masterCoinsElement;
    ObservableList<Ref<AlbumModel>> _albums, _pastUnclaimedAlbums;
    Observable<bool> ShowPastUnclaimedRewards, _isLoaded, _hasPast, _isInverse;
    Observable<int> _pastCollectionsBadgeAmount, _tilesToCollect;
    Connection _badgeChanges;
    Observable<SortMode> _sortMode;
    Observable<Action<>> _onTilesUnlockedPressed{[this] { Sort(SortMode::TILES_UNLOCKED, _isInverse); }};
    Observable<Action<>> _onRecentlyFeaturedPressed{
        [this] { Sort(SortMode::RECENTLY_FEATURED, _isInverse); }};
    Observable<Action<>> _onAlphabeticallyPressed{[this] { Sort(SortMode::ALPHABETICALLY, _isInverse); }};
    // Keeps the mode and flips only the direction. The buttons for the modes do the opposite and
    // keep the direction.
    Observable<Action<>> _onToggleSortType{[this] { Sort(_sortMode, !_isInverse); }};
    Observable<Action<>> _onPastCollections{[] { CollectionsPopups::OpenPast(); }};
    Observable<Action<>> _onInfo{[] { CollectionsPopups::OpenHowToPlay(); }};
};

// The lobby as a popup. The first opening is reported when the intro has ended, and each later
// enabling counts as being uncovered.
class CollectionsLobbyPopupContent final : public CollectionsPopupContent {
    void OnIntroComplete() override {
        Collections().Analytics.TrackCollectionsLobbyShown();
        Collections().LobbyOpened();
        // Until this is set, OnEnabled does nothing, so the first opening isn't also taken for an
        // uncovering.
        _hasOpened = true;
    }
    // Called when the lobby opens, and again when another popup that covered it has closed.
    void OnEnabled() override {
        if (_hasOpened) Start(OnUncovered());
    }
    // Runs as a coroutine, so OnEnabled returns at once and the collections hear of the uncovering
    // half a second later.
    Routine OnUncovered() {
        co_await Seconds(0.5);
        Collections().OnLobbyUncovered();
    }

    bool _hasOpened = false;
};

// The lobby as a panel. It isn't disabled and enabled by popups as the popup version is, so it
// watches the popup service's events to learn when it is uncovered.
class CollectionsLobbyPanelVM final : public ObservableBehaviour, public ILobbyPanel {
    void OnNavigationUpdated(const Ref<NavigationModel>&) override {}
    void OnNavigationShow() override {}
    void OnNavigationHide() override { _popupChanges.End(); }
    void OnNavigationShowComplete() override {
        // A live subscription means that this showing has already been handled, so tracking and
        // LobbyOpened happen once until the panel is hidden.
        if (_popupChanges) return;
        _popupChanges = DomainEvents::RegisterDomainEventHandler<PopupServiceChangedEvent>([](auto& event) {
            // An empty list isn't enough: while another popup is opening, the lobby is about to be
            // covered again.
            if (event.Popups.empty() && !event.Opening) Collections().OnLobbyUncovered();
        });
        Collections().Analytics.TrackCollectionsLobbyShown();
        // Comes after the subscription, so popup changes that follow from it are already noticed.
        Collections().LobbyOpened();
    }

    Connection _popupChanges;  // only while the panel is shown
};

}

// The views are in an unnamed namespace and can't be named elsewhere, so a new view in this file
// has to be added to this list.
void RegisterAlbumViews() {
    REGISTER_PARTS(AlbumVM, BookPopupContent, BookVM, CardVM, CollectionsLobbyPanelVM,
        CollectionsLobbyPopupContent, CollectionsLobbyVM, MasterCoinsVM, ThemeCoinRewardVM);
}

}
