// The views of lists of cards: the home lobby's sections and the cards in them, and a plain list.
#include "app/games/api/favorites.h"
#include "app/games/api/game_card_service.h"
#include "app/games/api/game_create_source.h"
#include "app/games/api/start_match.h"
#include "app/games/cards/game_card_vm.h"
#include "app/games/cards/game_selection_panel.h"
#include "app/games/cards/typed_card_vm.h"
#include "app/games/language_select_vm.h"
#include "app/games/register.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/assets/api/localization_service.h"
#include "framework/binders/prefab_loader.h"
#include "framework/shell/api/navigation_service.h"
#include "match/core/api/dictionary_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/score_service.h"
#include "social/api/search_player_model.h"
#include "social/api/social_player_service.h"

namespace Lexaro {

namespace {

// The cards of games show their language if the player uses more than one.
void ShowLanguageFlags(const GameCards& cards) {
    // Only cards that pass the test below enter these two lists. Cards that are skipped keep
    // whatever ShowLocale they had.
    std::vector<Ref<RunningGameCard>> games;
    std::vector<GameLocale> locales;
    for (auto& card : cards) {
        auto game = card.As<RunningGameCard>();
        const bool hasFlag =
            card->Template == GameCardTemplates::PVP || card->Template == GameCardTemplates::MULTIPLAYER;
        // The card must both be a RunningGameCard and carry one of the two game kinds. Unknown is
        // left out so that a game without a known language can't count as a second language.
        if (!game || !hasFlag || game->Locale == GameLocale::Unknown) continue;
        games.push_back(game);
        locales.push_back(game->Locale);
    }
    // One test covers the whole list, so the games show their flags together or not at all. If the
    // profile has just English but one game is in English and another in French, the second half
    // is true and both cards show a flag.
    const bool showLocale = IDictionaryService::IsListContainingMultipleLanguages(
                                Service<ILexaroProfileService>()->GameLanguages()) ||
        IDictionaryService::IsListContainingMultipleLanguages(locales);
    for (auto& game : games) {
        // The exchange stores the new value and returns the old one, so a card raises a change
        // only when its flag appears or disappears, and a repeated call with the same result
        // redraws nothing.
        const bool wasShown = std::exchange(game->ShowLocale, showLocale);
        if (wasShown != showLocale) game->RaiseChange();
    }
}

// ---- Sections ----

// The sections of the lobby, or of the tray that opens after a turn.
class HomeLobbyActiveGamesVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, HomeLobbyActiveGamesVM, context, flowName); }

private:
    void Fields(ObservableBinder& binder) override {
        // The list is a member of HomeLobbySections and not of this class, so it is bound under a
        // name written out here.
        binder.Field("_sections", _sections.ShownSections);
        SCREEN_FIELDS(binder, _hasGames);
    }
    void OnEnabled() override {
        // This is the starting value for matches begun from this view. It has to be set before the
        // player can tap a card, because the versus screen sends it with the new game. Any context
        // other than LOBBY counts as the tray.
        GameCreateFunnel() = context == GameCardContext::LOBBY ? "HomeLobby" : "Eott";
        _sections.CreateSections(context, StartContext::MainLobby);
        // Get returns what is known now, so the view fills at once; cards that need an answer come
        // later through the handler below. Names are set before ShowCards, so the sections receive
        // cards that already carry them.
        const auto ownCards = Service<IGameCardService>()->Get(context);
        SetFlowName(ownCards);
        ShowCards(ownCards);
        // Updates always bring the lobby's cards. Other lists leave their flow name as it is.
        _cardUpdates = DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>([this](auto& update) {
            if (update.Context != GameCardContext::LOBBY) return;
            if (context == GameCardContext::LOBBY) SetFlowName(update.Cards);
            ShowCards(update.Cards);
        });
        // Only the flags are worked out again here, the sections aren't refilled. A card whose
        // flag changes raises its own change, which is how the new value reaches the screen.
        _languageChanges = DomainEvents::RegisterDomainEventHandler<LexaroLanguageEvent>(
            [this](auto&) { ShowLanguageFlags(Service<IGameCardService>()->Get(context)); });
    }
    void OnDisabled() override {
        // Dropping the connections stops updates while the view is disabled. Nothing is lost by
        // that, since OnEnabled asks the service for the cards again.
        _cardUpdates = {};
        _languageChanges = {};
    }
    // PvPGameCard overrides FlowName, so the name that such a card reports need not be the one set
    // here.
    void SetFlowName(const GameCards& cards) {
        for (auto& card : cards) card->SetFlowName(flowName);
    }
    void ShowCards(const GameCards& cards) {
        ShowLanguageFlags(cards);
        // Counts games under way or finished, not ways to start one: a list with just a new-game
        // card and a match of the day gives false. It looks at the whole list that was handed in,
        // before the sections pick their cards.
        _hasGames.Set(std::ranges::any_of(cards, &Ref<GameCardModelBase>::Is<RunningGameCard>));
        _sections.SetCards(cards);
    }

    GameCardContext context = GameCardContext::LOBBY;
    Text flowName = "home_lobby_interaction";
    HomeLobbySections _sections;
    Observable<bool> _hasGames;
    Connection _cardUpdates, _languageChanges;
};

// Shows one section of the lobby: its title, its cards and the button that expands it. The view
// holds no expansion state of its own. A tap goes to the controller, and OnModelUpdate copies the
// flags back from the model.
class HomeLobbyGameSelectionPanelVM final
    : public ViewModel<HomeLobbyGameSelectionPanelModel, HomeLobbyGameSelectionPanelController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(
            binder, _title, _hasTitle, _games, _hasCards, _canBeExpanded, _isExpanded, _onToggleExpand);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        const Text& key = Model()->Title;
        // A missing translation is only logged; the title is still set from the key. An empty key
        // is no mistake, it means a section without a title, so it is neither looked up nor shown.
        if (!key.Empty() && !Service<ILocalizationService>()->TryGetLocalizedValue(key)) {
            Log::Warn("Couldn't localize text in HomeLobby2 section panel.", {{"text_key", key}});
        }
        _title.Set({key, ""});
        _hasTitle.Set(!key.Empty());
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        ShowInOrder(_games, Model()->GameCards);
        // Read after ShowInOrder, because it asks the list that was just filled.
        _hasCards.Set(_games.Any());
        _canBeExpanded.Set(Model()->CanBeExpanded);
        _isExpanded.Set(Model()->IsExpanded);
    }

    Observable<LocalizableString> _title;
    Observable<bool> _hasTitle, _hasCards, _canBeExpanded, _isExpanded;
    ObservableList<Ref<HomeLobbyBaseGameCardModel>> _games;
    Observable<Action<>> _onToggleExpand{[this] { Controller()->ToggleExpand(); }};
};

// ---- The cards in the sections ----

constexpr char PvpField[] = "_pvpCardModel";
// These names are arrays and not plain literals because RegisterCardViews passes them as template
// arguments, and C++ doesn't accept a string literal there.
constexpr char MultiplayerField[] = "_multiplayerCardModel";

// Shows a card that needs no more than its kind and a text about unlocking it, and passes taps on
// to the card service.
class HomeLobbyStaticGameCardVM final : public ViewModel<HomeLobbyBaseGameCardModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _onClick, _cardType, _unlockedText);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _cardType.Set(Model()->Template);
        // The text is stored ready for display, so it must be built anew when the translations
        // change. The handler lives only while a model is bound, since ShowUnlockText uses Model()
        // without a check.
        _languageChanges = DomainEvents::RegisterDomainEventHandler<LocalizationsUpdatedEvent>(
            [this](auto&) { ShowUnlockText(); });
        ShowUnlockText();
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        _languageChanges = {};
    }
    void ShowUnlockText() { _unlockedText.Set(UnlockText(*Model()->GameCardModelBase)); }
    void OnTap() {
        // A tap may arrive when no model is bound. The card is then held in a local Ref, so it
        // stays valid even if handling the tap changes the model of this view.
        if (!Model()) return;
        auto card = Model()->GameCardModelBase;
        TrackHomeLobbyTap(*card, card->HomeLobbyTemplate);
        Service<IGameCardService>()->HandleInteraction(card);
    }

    Observable<Action<>> _onClick{{this, &HomeLobbyStaticGameCardVM::OnTap}};
    Observable<HomeLobbyCards> _cardType;
    Observable<Text> _unlockedText;
    Connection _languageChanges;
};

// A row that offers a player to invite. It also serves paging: when it comes into view as the last
// row, it raises the event that the bottom of the list is reached.
class HomeLobbyFriendInviteGameCardVM final : public ViewModel<HomeLobbyFriendInvitePvpGameCardModel>,
                                              public IPaginableOnLastItem {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _searchPlayerModel, _player, _playerName, _playerLevel, _description,
            _availableLocales, _isFavorite, _onToggleFavorite, _onNavigate, _onOpen);
        ViewModel::Fields(binder);
    }
    void OnCreated() override {
        // Registered once for the life of the row and not per model, hence the check for a model.
        // Every row that shows the same player updates its star, wherever the change was made.
        _favoriteChanges =
            DomainEvents::RegisterDomainEventHandler<LexaroFavoriteStateChangedEvent>([this](auto& e) {
                if (!Model() || _player.Value()->UserId != e.UserID) return;
                _player.Value()->SetFlag(LexaroPlayerFlags::FAVORITE, e.IsFavorite);
                _isFavorite.Set(e.IsFavorite);
            });
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& offer = Model()->SearchPlayerDataModel;
        _searchPlayerModel.Set(offer);
        _player.Set(offer->Player);
        // A contact's DisplayName is the one in the player's address book.
        const Text name = offer->Player->DisplayName();
        const Text profileName = offer->Player->DisplayProfileName();
        // A contact saved as Mum with the profile name player7 is shown as both, joined by a dot.
        // If the two names are equal, the name appears once.
        _playerName.Set(name == profileName ? name : Text(Concat(name, " · ", profileName)));
        _playerLevel.Set(offer->Player->Level);
        _description.Set(DescribeOffer(*offer));
        constexpr int maxFlags = 3;
        std::vector<Ref<LexaroLanguageModel>> languages;
        // Takes the first three languages in the profile's order; a player with five shows three
        // flags, one with none shows no flags.
        for (GameLocale language : offer->Player->GameLanguages | std::views::take(maxFlags)) {
            languages.emplace_back(Make<LexaroLanguageModel>())->Language = language;
        }
        _availableLocales.Update(languages, false);
        _isFavorite.Set(offer->Player->IsFavorite());
        // Lets the row report the end of the list again, as it may now show another player.
        _isTriggeredAsLastItem = false;
    }
    void OnEnterViewportAsLastItem() override {
        // The exchange returns the old value, so the first call raises the event and further calls
        // do nothing until OnModelUpdate resets the flag.
        if (!std::exchange(_isTriggeredAsLastItem, true)) OnListBottomReachedEvent::Raise();
    }
    void Invite() {
        if (!Model()) return;
        TrackHomeLobbyTap(*Model()->GameCardModelBase, Model()->Template);
        auto& offer = *Model()->SearchPlayerDataModel;
        // A list made for choosing a player handles the tap itself, so neither the funnel nor the
        // navigation is touched.
        if (offer.OnSelected) return offer.OnSelected();
        // Must come before either Navigate call below. Without a GameCreateSource above this node,
        // the funnel keeps the value that the screen set earlier.
        if (auto* source = node->GetInParents<GameCreateSource>()) GameCreateFunnel() = source->GameSource;
        Service<INavigationService> navigation;
        if (offer.Player->IsVisibleBot) {
            return navigation->Navigate(NavigationViews::POPUP_SELECT_AI_DIFFICULTY);
        }
        // The values are matched to the members of StartMatchData by position, so their order must
        // follow that struct. GameCreationFunnel stays empty, which makes the versus screen send
        // GameCreateFunnel() instead.
        auto match = Make<StartMatchData>(
            StartMatchData{offer.MatchReason, offer.MatchReasonRefValue, offer.StartContext, offer.GameMode});
        navigation->Navigate(Make<LexaroMatchStartNavigationModel>(Concat(offer.Player->UserId), match));
    }

    // A tap on the row opens the player's profile, unless the list is there to choose a player.
    void OpenProfileOrInvite() {
        if (!Model()) return;
        const auto& player = _player.Value();
        // Only this branch records the tap, because the tracking is done in Invite.
        if (Model()->SearchPlayerDataModel->OnSelected || !player->IsRealPlayer()) {
            Invite();
        } else {
            Service<INavigationService>()->Navigate(Make<ScoreNavigationModel>(player));
        }
    }

    Observable<Ref<SearchPlayerDataModel>> _searchPlayerModel;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _playerName, _description;
    Observable<int> _playerLevel;
    ObservableList<Ref<LexaroLanguageModel>> _availableLocales{true};
    Observable<bool> _isFavorite;
    Observable<Action<>> _onNavigate{{this, &HomeLobbyFriendInviteGameCardVM::Invite}},
        _onOpen{{this, &HomeLobbyFriendInviteGameCardVM::OpenProfileOrInvite}};
    // The star isn't changed here. It follows the event handled in OnCreated, because the player
    // may still decline to remove a favourite.
    Observable<Action<>> _onToggleFavorite{[this] { ToggleFavorite(_player); }};
    bool _isTriggeredAsLastItem = false;
    Connection _favoriteChanges;
};

// ---- A plain list of cards, sorted ----

class GameCardListLoader final : public AssetPrefabLoader {
public:
    GameCardContext Context = GameCardContext::LOBBY;

    static void Describe(PartFields& f) {
        AssetPrefabLoader::Describe(f);
        PART_FIELDS(f, GameCardListLoader, Context);
    }

private:
    void OnLoad(const Ref<Template>& prefab) override;
};

// Fetches the cards of one context, then filters, sorts, cuts and numbers them. Both the first
// load and later updates go through Hydrate.
class GameCardListVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, GameCardListVM, Context, Kinds, Most); }

private:
    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _games, _hasGames); }
    void OnCreated() override {
        // A loader above this node overrides the list's own Context, so one prefab can serve
        // several lists.
        if (auto* loader = node->GetInParents<GameCardListLoader>()) Context = loader->Context;
    }
    void OnEnabled() override {
        LoadCards();
        _connections += DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>([this](auto& update) {
            // Unlike the lobby's sections, this list accepts updates for its own context only.
            if (update.Context == Context) Hydrate(update.Cards);
        });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<LexaroLanguageEvent>([this](auto&) { LoadCards(); });
    }
    void OnDisabled() override { _connections.Clear(); }

    void LoadCards() {
        if (Context != GameCardContext::EMPTY) Hydrate(Service<IGameCardService>()->Get(Context));
    }
    // Takes the vector by value, so that removing and sorting leave the event's list untouched for
    // other handlers. The cards themselves are shared, so PositionIndex and ShowLocale are written
    // to the same objects that others hold.
    void Hydrate(GameCards cards) {
        if (!Kinds.empty()) {
            std::erase_if(cards, [&](auto& card) { return std::ranges::count(Kinds, card->Template) == 0; });
        }
        // Runs after the filter but before the cut: games beyond the limit still count towards the
        // languages, games of kinds that aren't shown don't.
        ShowLanguageFlags(cards);
        std::ranges::sort(cards, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
        // Cuts after sorting, so the cards that come first survive. With Most at 3 and five cards,
        // three remain and get the positions 0, 1 and 2.
        if (Most > 0 && cards.size() > size_t(Most)) cards.resize(size_t(Most));
        for (int position = 0; auto& card : cards) card->PositionIndex = position++;
        ShowInOrder(_games, cards);
        _hasGames.Set(_games.Any());
    }
    GameCardContext Context = GameCardContext::LOBBY;
    std::vector<GameCardTemplates> Kinds;  // of the cards to show; empty: all
    int Most = 0;                          // how many cards to show; 0: all
    ObservableList<Ref<GameCardModelBase>> _games{true};
    Observable<bool> _hasGames;
    Connections _connections;
};

void GameCardListLoader::OnLoad(const Ref<Template>& prefab) {
    // The base class has to run first, as the checks below look at the prefab it loaded. They only
    // log the node's path and undo nothing.
    AssetPrefabLoader::OnLoad(prefab);
    if (!LoadedPrefab()) {
        Log::Error("GameCardListLoader - Null Prefab", {{"content", node->Path()}});
    } else if (!LoadedPrefab()->Get<GameCardListVM>()) {
        Log::Error("GameCardListLoader - Null VM", {{"content", node->Path()}});
    }
}

}

void RegisterCardViews() {
    REGISTER_PARTS(HomeLobbyActiveGamesVM, HomeLobbyGameSelectionPanelVM);
    // An instance of a template has no simple class name, so the name to register is written out.
    Parts::Register<HomeLobbyTypedCardVM<PvPGameCard, PvpField>>("HomeLobbyPvpGameCardVM");
    Parts::Register<HomeLobbyTypedCardVM<MultiplayerGameCard, MultiplayerField>>(
        "HomeLobbyMultiplayerGameCardVM");
    REGISTER_PARTS(
        HomeLobbyStaticGameCardVM, HomeLobbyFriendInviteGameCardVM, GameCardListLoader, GameCardListVM);
    // BaseGameCardVM is registered under a different name than its class, so a search for
    // StaticGameCardVM leads here.
    Parts::Register<BaseGameCardVM>("StaticGameCardVM");
    REGISTER_PARTS(MatchMeGameCardVM, StartNewGameCardVM, PVPGameCardVM, MultiplayerGameCardVM);
}

}
