// The views of the home lobby's carousel: the list of cards, their movement, and what each card shows.
#include "app/lobby/api/lobby_events.h"
#include "base/culture.h"
#include "education/api/ftue_step.h"
#include "engine/canvas.h"
#include "engine/gradient.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/display_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"
#include "modes/api/league_models.h"
#include "modes/api/leagues_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/lobby_event.h"
#include "modes/api/masters_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/showdown_event_card.h"
#include "modes/api/showdown_service.h"
#include "modes/api/streamline_service.h"
#include "modes/api/triggers.h"
#include "modes/events/event_cards.h"
#include "modes/events/register.h"
#include "platform/foundation/data_event_service.h"
#include "social/api/contacts.h"
#include "social/api/native_share_service.h"
#include "social/api/social_player_events.h"
#include "social/invites/invite_popups.h"

namespace Lexaro {
namespace {

using enum EventCardBase::ViewTemplate;

// Supplies the home lobby's carousel with cards and turns each card's model into what the screen
// shows. The list takes the cards from the event card service whenever an EventCardEvent arrives,
// unless loading is paused. For a bound card, EventCardVM creates the presenter that fits the
// template, hands it the model, asks it for a CardFace and copies this into its observables;
// clicks, impressions and ended timers go back to the presenter. SetPercent shapes the card by its
// place in the carousel and decides when it counts as the middle one. A separate component raises
// the event that tints the lobby.
Text Localized(const Text& key) {
    return LocalizableString{key}.Localize();
}

class HomeLobbyCarouselEventListVM final : public ObservableBehaviour {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _cards, _cardIndex, _hasCards, _goNextIndex, _goPreviousIndex);
    }
    void OnEnabled() override {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<EventCardEvent>([this](auto&) { Hydrate(); });
        _connections += DomainEvents::RegisterDomainEventHandler<FtueStepEvent>([this](auto& e) {
            // Any completed step lifts the pause, and so does the explicit unpause step. Hydrate
            // follows at once, because it ignored the card events that came during the pause.
            if (e.IsComplete ||
                (e.FtueStep && e.FtueStep->StepType == FtueStepType::UNPAUSE_CAROUSEL_LOADING)) {
                _loadingPaused = false;
                Hydrate();
            } else if (e.FtueStep && e.FtueStep->StepType == FtueStepType::PAUSE_CAROUSEL_LOADING) {
                _loadingPaused = true;
            }
        });
        // Comes after the handlers are connected, so that an EventCardEvent raised during the
        // refresh is not missed.
        _service->Refresh();
    }
    void OnDisabled() override {
        _connections.Clear();
        // The step that ends the pause would go unheard while this view is disabled, and the list
        // would stay frozen after its return.
        _loadingPaused = false;
    }

    // If the cards are the same as before, they only get new models, so that nothing moves on the screen.
    void Hydrate() {
        if (_loadingPaused) return;
        const EventCards cards = _service->Cache();
        // The cards count as the same if their number and order match and each pair is equal by
        // Equals. The objects may still be new ones, so both the list and the existing views have
        // to take them over.
        if (std::ranges::equal(cards, _cards, [](auto& a, const auto& b) { return a->Equals(*b); })) {
            for (int index = 0; auto& card : cards) {
                _cards.ReplaceSilently(index, card);
                ++index;
                // The replacement in the list is silent, so the view must be bound by hand. A card
                // without a view is skipped.
                if (auto* view = _cards.GetView<ViewModel<>>(card)) view->Bind(card);
            }
            return;
        }
        _cards.RemoveMissing(cards);
        _cards.AddRange(cards);
        _hasCards.Set(_cards.Any());
        // Keeps the index within the list. With index 4 and three cards left it becomes 2. With no
        // cards the upper bound would be -1, so it is raised to 0 to give clamp a valid range. The
        // index is forced because the same number may now stand for another card.
        _cardIndex.Set(std::clamp(_cardIndex.Value(), 0, std::max(_cards.Count() - 1, 0)), /*forceSet=*/true);
    }

    ObservableList<Ref<EventCardBase>> _cards;
    Observable<int> _cardIndex;
    Observable<bool> _hasCards;
    ObservableEvent _goNextIndex, _goPreviousIndex;  // the arrows beside the cards
    bool _loadingPaused = false;
    Service<IEventCardService> _service;
    Connections _connections;
};

// ---- Any card ----

// What a card shows. Its template has defaults for the title and the logo.
struct CardFace {
    Text Title{}, Subtitle{};
    Ref<AssetConfig> Logo{}, Reward{};
    std::optional<DateTime> EndsOn{};
    Ref<ProgressModel> Progress{};
    bool CanCollect = false;
    Text PrizeKey{};  // a prize box that may contain masters medals
    Ref<AssetConfig> AnimatedLogo{};  // shown while the card is in the middle
    std::optional<Color> LobbyColor{};  // replaces the template's colour
    Ref<AssetConfig> Background{}, SecondReward{};
    bool IsExpress = false;
    bool IsFutureEvent = false;  // EndsOn is the beginning of the event
};

// Tells what one kind of card shows, and what a click on it does. Model is set before any other function is
// called, except OnBound.
struct CardPresenter {
    Ref<EventCardBase> Model;

    virtual ~CardPresenter() = default;
    virtual CardFace Face() = 0;
    virtual void OnClick() = 0;
    virtual void OnBound() {}
    // For cards that have to load something: calls back when Face returns more than before.
    virtual void Load(Action<> /*loaded*/) {}
    virtual void OnImpression() {}
    virtual void OnTimerEnd() {}

    template <class Card>
    Card& CardAs() const {
        // Card must be the class that belongs to the card's template, because the result of the
        // cast is dereferenced at once. This rests on CreatePresenter, which chooses the presenter
        // by the template.
        return *Model.As<Card>();
    }
};

Ref<AssetConfig> LogoOf(const Ref<LogoModel>& logo) {
    return logo ? Make<AssetConfig>(logo->LogoSprite) : nullptr;
}
// An empty list gives null, which ShowPicture turns into a hidden reward.
Ref<AssetConfig> FirstRewardIcon(const std::vector<Ref<HarbixRewardModel>>& rewards) {
    return rewards.empty() ? nullptr : rewards[0]->GetIcon();
}
// A missing timer, or one without a valid time, gives no date, and ShowFace then clears _hasTimer.
std::optional<DateTime> EndDateOf(const Ref<TimerModel>& timer) {
    return timer && timer->IsTimeValid() ? std::optional(timer->GetTime()) : std::nullopt;
}

// ---- Events ----

class DynamicPresenter final : public CardPresenter {
    DynamicEventPromoModel& Promo() const { return *CardAs<DynamicEventCard>().Subject; }

    CardFace Face() override {
        auto& promo = Promo();
        CardFace face{.Title = promo.HeaderCopy,
            .Subtitle = promo.CTACollapsedExpando,
            .Logo = promo.LogoSprite,
            .EndsOn = promo.HasCountdown() ? std::optional(promo.CountdownDateTime) : std::nullopt,
            .PrizeKey = promo.CommodityKey,
            .AnimatedLogo = promo.Logo,
            .IsFutureEvent = promo.IsFutureEvent};
        // The colour and the background are taken only from a loaded promotion. Until then the
        // card shows its texts and countdown, and the lobby gets the view's default colour. When
        // loading succeeds, the callback makes ShowFace ask for the face again.
        if (promo.IsLoaded) {
            face.LobbyColor = promo.LobbyBackgroundColor;
            face.Background = promo.Background;
        }
        return face;
    }
    void OnClick() override {
        if (Promo().UseCTAForLobbyCarousel) {
            Promo().CTAButtonClick();
        } else {
            Promo().OpenPopup();
        }
    }
    void OnImpression() override { Promo().OnImpression(); }
    void Load(Action<> onLoaded) override {
        Promo().Load([onLoaded](bool success) {
            // A failure is not reported to the view, so the card keeps the face it had before.
            if (success) onLoaded();
        });
    }
};

class QuestPresenter final : public CardPresenter {
    CardFace Face() override {
        auto& quest = *CardAs<QuestEventCard>().Subject;
        // The reward model takes precedence. A quest without one shows its own Reward and has no
        // prize key, so the masters currency stays hidden.
        const auto& reward = quest.HarbixRewardModel;
        return {.Title = quest.DisplayTitle,
            .Subtitle = "",
            .Logo = LogoOf(quest.LogoModel),
            .Reward = reward ? reward->GetIcon() : Make<AssetConfig>(quest.Reward),
            .EndsOn = EndDateOf(quest.TimerModel),
            .Progress = quest.ProgressModel,
            .CanCollect = quest.RewardState(),
            .PrizeKey = reward ? reward->CommodityKey : nullptr,
            .Background = Make<AssetConfig>(quest.BackgroundSprite)};
    }
    void OnClick() override { Service<IQuestService>()->Navigate(CardAs<QuestEventCard>().Subject); }
};

class ArenaPresenter final : public CardPresenter {
    CardFace Face() override {
        auto& room = *CardAs<ArenaEventCard>().Subject;
        // Only open rooms have such a card, so the rank can still change.
        const Text rank = room.HasRank ? Text(Format(Localized("ARENA_RANK_SO_FAR"), room.Rank))
                                       : Localized("EVENT_CARD_ARENA_TEXT");
        return {.Title = LocalizableString{room.Name, room.Name}.Localize(),
            .Subtitle = rank,
            .Logo = Make<AssetConfig>(room.AssetStaticLogo),
            .Reward = FirstRewardIcon(room.Rewards),
            .EndsOn = room.ExpiresOn,
            .Background = Make<AssetConfig>(room.AssetBackground),
            .SecondReward = room.Rewards.size() > 1 ? room.Rewards[1]->GetIcon() : nullptr};
    }
    void OnClick() override {
        Service<INavigationService>()->Navigate(NavigationViews::LOBBY_ARENA, Model->Id);
    }
    // The other presenters here ignore the end of a timer. This one only announces the room's id
    // and does not remove the card itself.
    void OnTimerEnd() override { RoomExpiredEvent::Raise(Model->Id); }
};

class LobbyPresenter final : public CardPresenter {
    CardFace Face() override {
        auto& event = CardAs<LobbyEventCard>().Event;
        // This test has to come before the configuration is read. The empty face makes ShowFace
        // use the template's title and hide the pictures.
        if (!event.ExistsModel()) return {};  // the card is about to be removed
        const auto config = event.GetEventConfigModel();
        // No progress is shown for a complete event, in which the player may have more points than needed.
        const bool isComplete = config->ProgressModel && config->ProgressModel->IsComplete();
        // A complete event that still has rewards pending shows the collect state, since
        // CanCollect does not depend on the progress that was left out.
        return {.Title = Localized("EVENT_TITLE:" + EnumName(event.GetEventFeatureModel().Id)),
            .Subtitle = isComplete ? Localized("EVENT_COMPLETE") : event.GetDescriptionText(),
            .Reward = config->Reward,
            .EndsOn = EndDateOf(config->TimerModel),
            .Progress = isComplete ? nullptr : config->ProgressModel,
            .CanCollect = config->RewardsPendingToCollect > 0,
            .PrizeKey = config->RewardKey,
            .LobbyColor = config->LobbyColor,
            .Background = config->CardBackground};
    }
    void OnClick() override { CardAs<LobbyEventCard>().Open(); }
};

class ShowdownPresenter final : public CardPresenter {
    CardFace Face() override {
        auto& showdown = *CardAs<ShowdownEventCardModel>().ShowdownHomeCardModel;
        const auto& background = CardAs<ShowdownEventCardModel>().ShowdownEventCardBackgroundGradient;
        // This flag also guards the access to Rewards[0] below. Without medals the key stays
        // empty, and ShowFace does not ask the masters service about it.
        const bool hasMedals =
            CardAs<ShowdownEventCardModel>().RewardsCanHaveMasterPoints && !showdown.Rewards.empty();
        return {.Title = Localized("EVENT_TITLE:Showdown"),
            .Subtitle = showdown.BottomLabel,
            .Logo = LogoOf(showdown.Logo),
            .Reward = FirstRewardIcon(showdown.Rewards),
            .EndsOn = EndDateOf(showdown.Timer),
            .PrizeKey = hasMedals ? showdown.Rewards[0]->CommodityKey : Text(),
            .Background = background.IsValid() ? Make<AssetConfig>(background) : nullptr};
    }
    void OnClick() override { Service<IShowdownService>()->OpenEventLobby(ShowdownEntrance::Carousel); }
};

// ---- Matches and friends ----

class MatchPresenter final : public CardPresenter {
    MatchEventCard& Card() const { return CardAs<MatchEventCard>(); }

    CardFace Face() override {
        auto& card = Card();
        const LocalizableString reasonKey{
            "EVENT_CARD_REASON:" + EnumName(card.StartData->MatchReason), Localized("EVENT_CARD_REASON_ANY")};
        const Text reason = reasonKey.Localize();
        // A card without a player gets an empty title, which ShowFace replaces with the title of
        // the template. For SAME_LEAGUE_TIER the gem of the current league takes the place of the
        // reward.
        return {.Title = card.Player ? card.Player->DisplayName() : "",
            .Subtitle = Format(reason, card.MatchReasonSupportInfo.OrIfEmpty("")),
            .Reward = card.StartData->MatchReason == MatchReason::SAME_LEAGUE_TIER
                ? LeagueGem()
                : FirstRewardIcon(card.Rewards),
            .IsExpress = GameModeExtensions::NeedsExpressKey(card.StartData->GameMode)};
    }
    static Ref<AssetConfig> LeagueGem() {
        // Without a current league, or without its tier, the result is null and the card shows no
        // reward picture.
        const auto league = Service<ILeaguesService>()->CurrentLeague();
        return league && league->Tier ? Make<AssetConfig>(league->Tier->Theme.GemImageAsset) : nullptr;
    }
    void OnClick() override {
        const auto card = Model.As<MatchEventCard>();
        Service<ILivePVPService> live;
        if (card->Template == MATCH_ME_LIVE) {
            live->PublishSysUIAnalytics(LivePVPUIAnalytics::MATCH_ME_CAROUSEL);
        }
        if (card->Template == LIVEPVP_ONLINE_NOW) {
            live->PublishSysUIAnalytics(LivePVPUIAnalytics::ONLINE_NOW_CAROUSEL);
        }
        // Without a player the id passed on is the text "-1", and the start data alone describes
        // the match.
        Service<INavigationService>()->Navigate(Make<LexaroMatchStartNavigationModel>(
            Concat(card->Player ? card->Player->UserId : -1), card->StartData));
    }
    void OnImpression() override {
        auto& card = Card();
        // Cards with other templates publish nothing when they reach the middle. A recommended
        // card must have a player, because the event is built from the player object itself.
        if (card.Template != RECOMMENDED) return;
        Service<IDataEventService>()->Publish(SocialPlayerImpressionEvent(
            *card.Player, card.StartData->MatchReason, card.MatchReasonSupportInfo));
    }
};

class MultiplayerPresenter final : public CardPresenter {
    void OnBound() override {
        // This belongs to the binding and not to Face, because ShowFace asks for the face on every
        // model update and would repeat the check each time.
        Service<ITriggerService>()->CheckTrigger(
            Triggers::MultiplayerEnterHomeLobbyReplay, /*callback=*/nullptr, /*allowDynamic=*/false);
    }
    CardFace Face() override { return {.Subtitle = Localized("EVENT_CARD_MULTIPLAYER_TEXT")}; }
    void OnClick() override {
        const ScreenNameAndCategory screen{"HOME_LOBBY", "home"};
        MultiplayerAnalytics::TrackLobbyCard();
        MultiplayerAnalytics::TrackLobbyOpened(screen);
        Service<IMultiplayerService>()->OpenMultiplayerLobbyPopup(screen);
    }
};

class InvitePresenter final : public CardPresenter {
    CardFace Face() override {
        // CurrentMilestone must be set here, while its Reward may be null. The card then has
        // neither a reward picture nor a prize key.
        auto& nextMilestone = *CardAs<InviteEventCard>().Subject->CurrentMilestone;
        return {.Subtitle = Localized("EVENT_CARD_INVITE_TEXT"),
            .Reward = nextMilestone.Reward ? nextMilestone.Reward->GetIcon() : nullptr,
            .CanCollect = nextMilestone.CanCollect(),
            .PrizeKey = nextMilestone.Reward ? nextMilestone.Reward->CommodityKey : Text()};
    }
    void OnClick() override {
        const bool isStreamlined = Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
        // In streamlined mode a click goes straight to sharing, except when there is something to
        // collect. In that case the popup opens as it does in the normal mode.
        if (isStreamlined && !CardAs<InviteEventCard>().Subject->CanCollect()) {
            Service<INativeShareService>()->GenericInvite();
        } else {
            Service<InviteAnalytics>()->TrackEntry("carousel");
            Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::LobbyCarouselCard));
        }
    }
};

class AddressBookPresenter final : public CardPresenter {
    CardFace Face() override { return {.Subtitle = Localized("EVENT_CARD_CONTACTS_TEXT")}; }
    void OnClick() override {
        Service<IAddressBookService>()->StartAddressBookUIFlow(
            AddressBookIntegrationPoint::LOBBY_CAROUSEL_CARD);
    }
};

// Templates that are not named here get a MatchPresenter, among them MATCH_ME_LIVE,
// LIVEPVP_ONLINE_NOW and RECOMMENDED. A new template whose card is not a MatchEventCard needs its
// own case, because MatchPresenter casts the model to that class.
Ref<CardPresenter> CreatePresenter(EventCardBase::ViewTemplate kind) {
    switch (kind) {
        case DYNAMIC_CONTENT: return Make<DynamicPresenter>();
        case QUEST: return Make<QuestPresenter>();
        case ARENA: return Make<ArenaPresenter>();
        case GAUNTLET:
        case ADVENTURES:
        case LEXARO_MASTERS: return Make<LobbyPresenter>();
        case SHOWDOWN: return Make<ShowdownPresenter>();
        case MULTIPLAYER: return Make<MultiplayerPresenter>();
        case REWARDED_INVITE: return Make<InvitePresenter>();
        case ADDRESS_BOOK: return Make<AddressBookPresenter>();
        default: return Make<MatchPresenter>();
    }
}

// ---- The card's view ----

class EventCardVM final : public ViewModel<EventCardBase>, public IPercent {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, EventCardVM, _lobbyColor); }
    // The card in the middle is the largest. Its neighbours are tilted and lie lower.
    void SetPercent(float p) override {
        static constexpr float ColumnWidth = 732;
        // The middle of the carousel is p = 0.5. At p = 0 the tilt is -1, which turns the card by
        // 9 degrees, and at p = 1 it turns by -9. The keys from 0.3 to 0.7 are 0, so the card
        // stands upright there.
        static const Curve tilt{{{-0.16f, 0}, {0, -1}, {0.3f, 0}, {0.5f, 0}, {0.7f, 0}, {1, 1}}};
        static const Curve drift{{{0, 0}, {0.25f, -1}, {0.5f, 0, 4, 4}, {0.75f, 1}, {1, 0}}};
        const float distance = std::abs(p - 0.5f);
        // At p = 0.3 the distance is 0.2, so size and alpha are 0.8 and the card lies 0.2 * 190 =
        // 38 units lower. Shrinking stops at half size, which is reached at p = 0 and p = 1.
        const float size = std::max(1 - distance, 0.5f);
        const float width = IsWide(*_display.Get()) ? ColumnWidth : _display->SafeArea().Width;
        // The sideways drift grows with the width. A wide display gives the minimum for this
        // column, 15; a safe area 1098 units wide gives (1.5 - 1) * 90 + 15 = 60.
        const float amplitude = (width / ColumnWidth - 1) * 90 + 15;
        Place()->scale = Vec3(size, size, 1);
        Place()->rotation = Vec3(0, 0, tilt.Evaluate(p) * -9);
        const Vec2 shift{drift.Evaluate(p) * amplitude, std::min(distance, 1.f) * -190};
        // A pivot is a fraction of the rectangle, so the shift is divided by the scaled size. The
        // card moves against its pivot, hence the minus below: a shift of -95 at a scaled height
        // of 190 gives a pivot of 0.5 + 0.5 = 1, and the card hangs below its position.
        const Vec2 extent = Rect()->Size() * size;
        // The scroller sets the card's position, so the card is shifted by its pivot.
        Rect()->pivot = Vec2(0.5f - shift.x / extent.x, 0.5f - shift.y / extent.y);

        auto& group = node->GetOrAdd<CanvasGroup>();
        group.alpha = size;
        // The range is not symmetrical about the middle: a card at 0.7 still takes clicks, one at
        // 0.3 does not.
        const bool isClickable = p > 0.45f && p < 0.75f;
        group.blocksRaycasts = isClickable;
        // Read before the flag changes, so that an impression is reported once for each entry into
        // the middle. Moving from 0.35 to 0.45 reports one, going on to 0.5 does not, and leaving
        // and coming back reports another.
        const bool wasCenter = _isCenterObject;
        _isCenterObject.Set(distance < 0.1f);
        if (_isCenterObject && !wasCenter) NotifyPresenter(&CardPresenter::OnImpression);
    }

private:
    enum class Chin : int32_t { TEXT, PROGRESS, COLLECT };  // what the lower edge of the card shows

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isCenterObject, _title, _subtitle, _background, _hasBackground, _logoStatic,
            _logoAnimated, _hasLogo, _reward, _hasReward, _secondReward, _hasSecondReward, _isExpress,
            _showLexaroMasterCurrency, _endsOn, _hasTimer, _isFutureEvent, _timerEnd, _progress, _player,
            _lobbyBGColor, _chin, _interact);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        node->name = Concat("Carousel", EnumName(Model()->Template));
        // The new presenter has no Model yet, so the next OnModelUpdate sees a difference and
        // calls LoadCard.
        _presenter = CreatePresenter(Model()->Template);
        _presenter->OnBound();
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (auto match = Model().As<MatchEventCard>()) _player.Set(match->Player);
        // Face reads the presenter's Model, so a new model must be handed over before ShowFace. An
        // update of the same model skips the loading and only shows the face again.
        if (_presenter->Model != Model()) LoadCard();
        ShowFace();
    }
    // Also called for a card that equals the last one, because it may show something else.
    void LoadCard() {
        _presenter->Model = Model();
        _presenter->Load([self = Weak(this), card = Model()] {
            // Loading may end after the view is gone or has been bound to another card, and the
            // result must not reach the screen then.
            if (self && self->Model() == card) self->ShowFace();
        });
    }
    void ShowFace() {
        const CardFace face = _presenter->Face();
        // Multiplayer, invite and address book cards give no title and depend on this default.
        _title.Set(face.Title.OrIfEmpty(Localized("EVENT_CARD_TITLE:" + EnumName(Model()->Template))));
        _subtitle.Set(face.Subtitle.OrIfEmpty(""));
        ShowPicture(_logoStatic, _hasLogo, face.Logo);
        ShowPicture(_background, _hasBackground, face.Background);
        ShowPicture(_reward, _hasReward, face.Reward);
        ShowPicture(_secondReward, _hasSecondReward, face.SecondReward);
        _isExpress.Set(face.IsExpress);
        _endsOn.Set(face.EndsOn);
        _hasTimer.Set(face.EndsOn.has_value());
        _isFutureEvent.Set(face.IsFutureEvent);
        _progress.Set(face.Progress);
        _logoAnimated.Set(face.AnimatedLogo);
        _lobbyBGColor.Set(face.LobbyColor.value_or(_lobbyColor));
        Service<ILexaroMastersService> masters;
        _showLexaroMasterCurrency.Set(!face.PrizeKey.Empty() && masters->IsReady() &&
            masters->HasPrizeBoxLexaroMasterCurrencyReward(face.PrizeKey));
        Chin chin = face.Progress ? Chin::PROGRESS : Chin::TEXT;
        // Something to collect outranks the progress, so a card that has both shows COLLECT.
        if (face.CanCollect) chin = Chin::COLLECT;
        _chin.Set(chin);
    }
    void NotifyPresenter(void (CardPresenter::*method)()) {
        // The copy keeps the presenter alive if the call binds another card.
        const auto presenter = _presenter;
        // Nothing happens before a card is bound. The call through the member pointer is virtual
        // and reaches the override of the actual presenter.
        if (presenter && Model()) (*presenter.*method)();
    }
    static void ShowPicture(Observable<Ref<AssetConfig>>& shownPicture, Observable<bool>& hasPicture,
        const Ref<AssetConfig>& picture) {
        hasPicture.Set(picture && picture->IsValid());
        // Many faces build a new AssetConfig each time, so the pictures are compared with Same to
        // spare the screen a needless change. A missing picture only clears the flag and leaves
        // the old one in shownPicture, so hasPicture decides whether it counts.
        if (hasPicture && !Same(shownPicture.Value(), picture)) shownPicture.Set(picture);
    }

    Color _lobbyColor{0, 0, 0, 1};  // black: the lobby keeps its own colour
    Observable<bool> _isCenterObject, _hasBackground, _hasLogo, _hasReward, _hasSecondReward, _isExpress,
        _showLexaroMasterCurrency, _hasTimer, _isFutureEvent;
    Observable<Text> _title, _subtitle;
    Observable<Ref<AssetConfig>> _background, _logoStatic, _logoAnimated, _reward, _secondReward;
    Observable<std::optional<DateTime>> _endsOn;
    Observable<Ref<ProgressModel>> _progress;
    Observable<Chin> _chin;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Color> _lobbyBGColor{Color(0, 0, 0, 1)};
    // The presenter is looked up at the time of the click, so the action needs no renewal when
    // another card is bound.
    Observable<Action<>> _interact{[this] { NotifyPresenter(&CardPresenter::OnClick); }};
    Observable<Action<>> _timerEnd{[this] { NotifyPresenter(&CardPresenter::OnTimerEnd); }};
    Ref<CardPresenter> _presenter;
    Service<IDisplayService> _display;
};

// Tints the home lobby with `_color` when `_shouldSetColor` becomes true. The tint stays until another card
// sets its own, which may happen before this card notices that it has left the middle.
class LobbyBackgroundColorBinder final : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, LobbyBackgroundColorBinder, _color, _shouldSetColor);
    }

private:
    void OnStarted() override {
        // Both values are observed, because either can change alone: the colour when a promotion
        // in the middle finishes loading, the flag when the card moves.
        _color.Bind<Color>([this](auto&) { Tint(); });
        _shouldSetColor.Bind<bool>([this](bool) { Tint(); });
    }
    void OnDisabled() override {
        const Color black(0, 0, 0, 1);  // the lobby's own colour
        // A card outside the middle must not reset the tint, which may belong to another card by
        // now.
        if (_shouldSetColor.GetValue<bool>()) LobbyBackgroundColorChangeEvent::Raise(FooterTab::HOME, black);
    }
    void Tint() {
        if (!_shouldSetColor.GetValue<bool>()) return;
        LobbyBackgroundColorChangeEvent::Raise(FooterTab::HOME, _color.GetValue<Color>());
    }

    ObserverOf<Color> _color;
    ObserverOf<bool> _shouldSetColor;
};

}

void RegisterEventCardViews() {
    REGISTER_PARTS(HomeLobbyCarouselEventListVM, LobbyBackgroundColorBinder, EventCardVM);
}

}
