// The popup with a profile: the player's own, or another player's compared with it.
#include "app/games/api/question_popups.h"
#include "app/games/api/start_match.h"
#include "app/games/language_select_vm.h"
#include "app/lobby/api/global_popup_manager.h"
#include "app/options/photo.h"
#include "base/culture.h"
#include "base/numbers.h"
#include "education/api/education_service.h"
#include "engine/canvas.h"
#include "engine/parts.h"
#include "framework/binders/tween_equation.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/vanity_models.h"
#include "metagame/api/vanity_service.h"
#include "metagame/score/score_models.h"
#include "metagame/score/score_service.h"
#include "metagame/score/score_views.h"
#include "modes/api/express_service.h"
#include "modes/api/streamline_service.h"
#include "modes/leagues/leagues_service.h"
#include "platform/foundation/clock.h"
#include "platform/games/api/game_data_service.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/chat_room_service.h"
#include "social/api/share_service.h"

namespace Lexaro {

namespace {

// The top of a profile: who the player is, with buttons to start a game, to add a favourite and so on.
class ScoreHeaderVM final : public ViewModel<LexaroPlayerModel> {
    // A player with five game languages is shown with the first three of GameLanguages. The list
    // that holds them has sorting disabled, so their order stays as the model gives it.
    static constexpr size_t MAX_LANGUAGES = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _mainProfileModel, _name, _joinedOn, _xpLabel, _xpPercentage, _availableLocales,
            _isOpponent, _tooltipGem, _leagueName, _tooltipXpBonus, _hasLeague, _showSocialVIP,
            _openSocialVIP, _showOptions, _showFavouriteButton, _isAlreadyFavourite, _displayStartGameButton,
            _onClickFavourite, _openOptions, _choosePhoto, _openVanityEditor, _onCollectionsClicked,
            _startGame, _tooltipTrigger);
        ViewModel::Fields(binder);
    }

    // Recomputes the bound fields from the player. The order matters: _isOpponent is set near the
    // top because the conditions for the VIP offer, the favourite button and the start button read
    // it back further down.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& player = *Model();
        _mainProfileModel.Set(Model());
        _name.Set(player.DisplayName());
        _isOpponent.Set(!player.IsSelf());
        // For another player the options are opened by the chat room service, so without that
        // service there would be nothing to open. One's own options don't depend on it.
        _showOptions.Set(player.IsSelf() || Service<IChatRoomLexaroService>()->IsAvailable());
        // Any one of these three signs is enough for the computer label. The buttons further down
        // look at IsVisibleBot alone, so a player who is recognised by one of the other signs can
        // still get them.
        const bool isComputer =
            player.IsVisibleBot || player.IsHiddenBot() || Service<IBotService>()->IsComputer(player.UserId);
        if (isComputer) {
            _joinedOn.Set(ScoreText("SCORE_COMPUTER_OPPONENT"));
        } else if (player.AccountCreated) {
            _joinedOn.Set(Format(ScoreText("SCORE_JOINED"), player.AccountCreated->ToLocalTime()));
        }

        // With a level that runs from 10 to 1000 and 250 points, the label reads "240 / 990". If
        // the next bound isn't above the first, there is no range to fill and the plain total is
        // shown. Points below the start of the level count as 0, not as a negative number.
        const auto [from, next] = Service<ILevelUpService>()->GetMinMaxXP(player.Level);
        _xpPercentage.Set(std::min(player.XpPercent(), 1.f));
        _xpLabel.Set(next > from ? Format("{0:N0} / {1:N0}", std::max(player.Xp - from, 0), next - from)
                                 : Format("{0:N0}", player.Xp));
        _availableLocales.Clear();
        for (GameLocale language : player.GameLanguages | std::views::take(MAX_LANGUAGES)) {
            _availableLocales.Add(language);
        }

        ShowLeague(player.LeagueTierId);
        const auto& tiles = Service<IVanityService>()->GetAllTileModels();
        auto isSocialReward = [](auto& tile) {
            return tile->LockReason == MetagameLockReason::SOCIAL && !tile->IsComplete();
        };
        // Offered on the player's own page, as long as at least one tile with the SOCIAL lock is
        // still incomplete.
        _showSocialVIP.Set(!_isOpponent && std::ranges::any_of(tiles, isSocialReward));

        // A block in either direction rules out both a favourite and a game. The favourite button
        // also asks the chat room service, which is a separate check of blocking.
        const bool isApproachable =
            _isOpponent && !player.IsVisibleBot && !player.IsBlocked && !player.HasBlockedMe;
        _showFavouriteButton.Set(
            isApproachable && !Service<IChatRoomLexaroService>()->IsUserBlocked(player.UserId));
        _isAlreadyFavourite.Set(player.IsFavorite());
        // A game can be started from the lobby alone, and not while a game with this player is
        // already running. Elsewhere the page still opens, but without the button.
        const bool canStartGame = isApproachable &&
            Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY &&
            !Service<IGameDataService>()->GetActiveGameWithPlayer(player.UserId);
        _displayStartGameButton.Set(canStartGame);
    }

    // Looks the tier up by its id, not by its position in the list. If no tier has that id,
    // _hasLeague becomes false and the gem, name and bonus are left as they were, so a view has to
    // check _hasLeague before it uses them.
    void ShowLeague(int tierId) {
        const auto& tiers = Service<LeaguesService>()->AvailableTiers;
        const auto tier = std::ranges::find(tiers, tierId, [](auto& league) { return league->TierId; });
        _hasLeague.Set(tier != tiers.end());
        if (!_hasLeague) return;
        _tooltipGem.Set(Make<AssetConfig>((*tier)->Theme.GemImageAsset));
        _leagueName.Set((*tier)->LocalizedName());
        _tooltipXpBonus.Set((*tier)->GetBonusXpPercent());
    }

    // Adding a favourite happens at once, while removing one goes through a question first. The
    // question can outlive this view model, which is why its callback holds a weak reference.
    void OnClickFavourite() {
        if (!_isAlreadyFavourite) return ChangeFavouriteState(true);
        Service<IPopupsService>()->OpenPopup(Make<UnfavouritePopupContent::Config>([self = Weak(this)] {
            if (self) self->ChangeFavouriteState(false);
        }));
    }
    void ChangeFavouriteState(bool state) {
        // The star isn't changed in advance: it follows the server's answer. After a refusal
        // _isAlreadyFavourite still has its old value, so a second click tries the same change
        // again.
        Service<ILexaroPlayerService>()->FavoritePlayer(
            Model(), state,
            [self = Weak(this), state](const HarbixResponse<>& response) {
                if (!self) return;
                if (response.IsSuccess()) {
                    self->_isAlreadyFavourite.Set(state);
                } else {
                    self->_tooltipTrigger.Raise();
                }
            },
            /*fromProfile=*/true);
    }

    void OpenOptions() {
        if (_isOpponent) {
            Service<IChatRoomLexaroService>()->OpenPlayerSettings(Model());
        } else {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_PROFILE_OPTIONS);
        }
    }
    // The opponent travels as text in the navigation model, so the numeric user id is converted
    // with Concat. The mode is the default that the express service names at the time of the
    // click.
    void StartGame() {
        const StartMatchData data{.StartContext = StartContext::PlayerProfile,
            .GameMode = Service<ILexaroExpressService>()->DefaultGameMode()};
        Service<INavigationService>()->Navigate(
            Make<LexaroMatchStartNavigationModel>(Concat(Model()->UserId), Make<StartMatchData>(data)));
    }

    Observable<Ref<LexaroPlayerModel>> _mainProfileModel;
    Observable<Text> _name, _joinedOn, _xpLabel, _leagueName;
    Observable<Ref<AssetConfig>> _tooltipGem;
    Observable<int> _tooltipXpBonus;
    Observable<bool> _hasLeague, _showSocialVIP;
    Observable<float> _xpPercentage;
    ObservableList<GameLocale> _availableLocales{/*disableSorting=*/true};
    Observable<bool> _isOpponent, _showOptions, _showFavouriteButton, _isAlreadyFavourite,
        _displayStartGameButton;
    Observable<Action<>> _onClickFavourite{{this, &ScoreHeaderVM::OnClickFavourite}};
    Observable<Action<>> _openOptions{{this, &ScoreHeaderVM::OpenOptions}};
    Observable<Action<>> _startGame{{this, &ScoreHeaderVM::StartGame}};
    Observable<Action<>> _choosePhoto{&ChoosePhoto};
    Observable<Action<>> _openSocialVIP{
        [] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_SOCIAL_VIP); }};
    // The mode is asked on each click, not when the page is built. In streamline mode the button
    // leads to the choice of a photo instead of the inventory of frames.
    Observable<Action<>> _openVanityEditor{[] {
        if (Service<IStreamlineGameModeService>()->IsGameStreamlineMode()) {
            ChoosePhoto();
        } else {
            Service<INavigationService>()->Navigate(NavigationViews::POPUP_VANITY_FRAMES_INVENTORY);
        }
    }};
    Observable<Action<>> _onCollectionsClicked{
        [] { Service<INavigationService>()->Navigate(NavigationViews::POPUP_VANITY_TILES_INVENTORY); }};
    ObservableEvent _tooltipTrigger;  // opens a tooltip if the server refuses a favourite
};

// ProcessConfig registers the event handlers, starts LoadProfile and lets the tapped picture fly
// in. Each request adds to _pendingAnswers, and OnAnswered continues once the count is back at
// zero: it shows either an error or the dial and the cards. A timeout ends the waiting through
// ShowSavedData. _requestRound separates the current answers from those of an earlier attempt, so
// code that starts or abandons requests has to raise it.
class ScorePopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<LexaroPlayerModel> ComparedProfile;  // whose profile is shown; may be the player of this device
        Weak<Node> SourceButton;  // the picture that was tapped, if any

        // The player must not be null, because IsSelf is called on it. For the player of this
        // device, the model passed in is exchanged for the one of the profile service, so the
        // popup works with the same object as the rest of its own-profile code.
        explicit Config(const Ref<LexaroPlayerModel>& player, Weak<Node> source = {})
            : PopupConfig("ScorePopupContent", "popups/score.ab"),
              ComparedProfile(player),
              SourceButton(source) {
            UnloadBanner = true;
            UpdateAnalyticsData(Make<::Harbix::PopupContentAnalyticsModel>(
                "lexaro_score", "lexaro_score", UIScreenType::Screen, "user", "", ""));
            if (player->IsSelf()) ComparedProfile = Service<ILexaroProfileService>()->Self();
        }
        // The user id is part of the popup's id, so the profiles of two players count as different
        // popups. For player 12 the id ends in "_12".
        Text GetId() const override { return Concat(PopupConfig::GetId(), '_', ComparedProfile->UserId); }
    };

    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, ScorePopupContent, _portrait, _flyingPortrait);
    }

    // _isComparison must be known before LoadProfile, which chooses its requests and its timeout
    // by it. Offline, LoadProfile runs through to OnAnswered before it returns, so the handlers
    // are registered before it too.
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _shownPlayer.Set(ConfigAs<Config>().ComparedProfile);
        _isComparison = !ShownPlayer().IsSelf();
        ScoreAnalytics::ReportTransition(ShownPlayer().UserId);
        _connections +=
            DomainEvents::RegisterDomainEventHandler<SceneTransitionEvent>([this](auto&) { Accept(); });
        // This event can come more than once, or when the cards are already there. ShowCards
        // checks for that itself, so no state is kept here.
        _connections += DomainEvents::RegisterDomainEventHandler<TierUpAnimationsFinishedEvent>(
            [this](auto&) { ShowCards(); });
        _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileEvent>(
            [this](auto& e) { OnProfileChanged(*e.Model); });
        LoadProfile();
        Start(FlyPortrait(/*isOpening=*/true));
    }

    // The check comes before the base call, which begins the closing. A second Cancel during the
    // closing therefore doesn't start a second flight.
    void Cancel() override {
        if (!IsBeingClosed()) Start(FlyPortrait(/*isOpening=*/false));
        PopupContent::Cancel();
    }

private:
    // Moves the picture that the player tapped onto the page, or back when the page closes.
    Routine FlyPortrait(bool isOpening) {
        constexpr float FlightSeconds = 0.2f;
        const auto source = ConfigAs<Config>().SourceButton;
        // Without a source there is no flight, and the portrait simply stays visible. This also
        // covers closing the page after the tapped node has gone, because the reference is weak.
        if (!source || !source->Rect()) co_return;
        const auto from = source->Rect()->WorldRect();
        // Transparency hides the portrait but leaves its rectangle in the layout, where the loop
        // below measures it. It is hidden before the wait for the next frame, so that it doesn't
        // flash up in its final place.
        _portrait->node.GetOrAdd<CanvasGroup>().alpha = 0;
        if (isOpening) co_await NextFrame();  // the page has no layout before
        _flyingPortrait->node.SetActive(true);
        for (float t = 0; t < 1; t += Frame::Delta() / FlightSeconds) {
            const auto to = _portrait->WorldRect();  // the page is moving as well
            // Progress 0 is the tapped picture and 1 is the place on the page. Closing runs the
            // same curve backwards: halfway through the time, both directions are at 0.875 of the
            // way, as a cubic ease-out gives 1 - 0.5³.
            const float progress = TweenEquation::Evaluate(EquationEnum::CubicEaseOut, isOpening ? t : 1 - t);
            // The scale is reset so that WorldRect gives the unscaled width. If the picture is 120
            // wide by itself, the source 60 and the portrait 180, then progress 0 gives scale 0.5
            // and progress 0.5 gives 1. Without the reset, the scale of the last frame would
            // distort the measurement.
            _flyingPortrait->scale = Vec3(1, 1, 1);
            const float scale =
                std::lerp(from.width, to.width, progress) / _flyingPortrait->WorldRect().width;
            _flyingPortrait->scale = Vec3(scale, scale, 1);
            _flyingPortrait->SetWorldPosition(Lerp(from.Center(), to.Center(), progress));
            co_await NextFrame();
        }
        // After closing, the portrait on the page stays hidden, since the picture has just
        // returned to its source. Showing it again would make it reappear on the page that is
        // leaving.
        if (isOpening) ShowPortrait();
    }
    // Sets the state without a flight. It doesn't depend on how far a flight has come, so
    // OnEnabled can call it at any time.
    void ShowPortrait() {
        _flyingPortrait->node.SetActive(false);
        _portrait->node.GetOrAdd<CanvasGroup>().alpha = 1;
    }
    // Another popup may have covered this one and stopped the flight.
    void OnEnabled() override { ShowPortrait(); }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _shownPlayer, _scoreMeterModel, _comparedMeterModel, _hasMeter,
            _hasComparedMeter, _cards, _isLoading, _errorRetrievingProfile, _isEducationEnabled,
            _canShareProfile, _retry, _onEducationClicked, _onShareProfileLink);
        PopupContent::Fields(binder);
    }
    // Reads the model from the config, not the observable _shownPlayer, which OnAnswered may
    // replace by the loaded profile. The requests need just the user id, and that is known here
    // from the start.
    const LexaroPlayerModel& ShownPlayer() const { return *ConfigAs<Config>().ComparedProfile; }

    // Requests both profiles and ratings, because this device doesn't know everything that the server has
    // counted. If the server doesn't answer, the popup shows what is saved on this device.
    void LoadProfile() {
        _isLoading.Set(true);
        _errorRetrievingProfile.Set(false);
        const bool isOnline = NetworkHealthHelper::IsInternetReachable();
        const bool isRated = _scores->IsFeatureEnabled();
        // The extra one keeps the count above zero while requests are still being made, so an
        // answer that comes at once can't end the loading early. An online comparison with ratings
        // counts up to 5, and the call at the end leaves 4 real answers to wait for.
        _pendingAnswers = 1;  // for the call of OnAnswered below
        // Must come before the first AwaitAnswer, which copies the round. After a retry, answers
        // to the earlier attempt carry the old number and are dropped.
        ++_requestRound;
        if (isOnline) {
            // When the time is up, the player's own page can fall back on Self(). A comparison
            // whose other profile hasn't arrived ends with the error instead, and it gets the
            // longer wait.
            const int timeoutSeconds = _isComparison ? 10 : 5;
            _timeout = TickerTimeout(timeoutSeconds, [this] { ShowSavedData(); });
            _profiles->SetDirty(_profiles->Self()->UserId);
            // The handler is empty because the cards read Self() afresh when they are built. The
            // answer matters only for the count.
            _profiles->GetProfile(_profiles->Self()->UserId, AwaitAnswer([](auto&) {}));
        }
        if (isRated && isOnline) {
            // This callback isn't a plain AwaitAnswer, because the rating is stored even if the
            // round has passed. The weak reference is checked first, since the answer may come
            // after the popup has closed.
            _scores->RequestSelfPlayerScore(
                [self = Weak(this), awaited = AwaitAnswer([](auto&) {})](const PlayerScoreResult& result) {
                    if (!self) return;
                    self->_ownScore = result;
                    // If the request was made in round 1 and the timeout has moved on to round 2,
                    // the answer takes the other branch and leaves the count alone. In the same
                    // round, the call of awaited does the counting.
                    if (awaited.round == self->_requestRound) {
                        awaited(result);
                    } else if (result.IsNew && !self->_isComparison) {
                        // The answer is late. But a new rating is only reported once, so it is still shown.
                        self->BindScoreMeter();
                    }
                });
        }
        // Offline no request is made, so the count stays at 1 and OnAnswered finishes at once. The
        // player's own page then shows saved data, and a comparison without a loaded profile shows
        // the error.
        if (!isOnline) LoadSavedScore();
        if (_isComparison && isOnline) {
            _profiles->SetDirty(ShownPlayer().UserId);
            // The handler may use a bare this because AwaitedAnswer checks its weak popup before
            // it calls the handler.
            _profiles->GetProfile(
                ShownPlayer().UserId, AwaitAnswer([this](auto& answer) { _comparedProfile = answer.Data; }));
            if (isRated) {
                _scores->RequestPlayerScore(
                    ShownPlayer().UserId, AwaitAnswer([this](auto& score) { _comparedScore = score; }));
            }
        }
        OnAnswered();
    }

    void LoadSavedScore() {
        // A rating that has already arrived is kept, so saved data can't replace it when the
        // timeout fires while other answers are still missing.
        if (_scores->IsFeatureEnabled() && !_ownScore.CurrentScore) {
            _ownScore = _scores->LoadCachedPlayerScore();
        }
    }
    // Shows what is saved on this device. Profiles and ratings that arrive later are used the next time.
    void ShowSavedData() {
        // The new round comes first, so that callbacks still on their way lapse. Then the count is
        // set to 1 whatever was left of it, for example 3, and OnAnswered brings it to zero.
        ++_requestRound;
        LoadSavedScore();
        _pendingAnswers = 1;
        OnAnswered();
    }

    // A callback for an answer that the popup is waiting for. After the timeout or another LoadProfile, it
    // does nothing.
    template <class Handler>
    struct AwaitedAnswer {
        Weak<ScorePopupContent> popup;
        int round;
        Handler handle;
        void operator()(const auto& answer) const {
            if (!popup || popup->_requestRound != round) return;
            // The handler stores its result before OnAnswered is called, because this may be the
            // last answer and OnAnswered reads what was stored.
            handle(answer);
            popup->OnAnswered();
        }
    };
    // Counts at the moment the callback is made, not when it is called. Each result has to be
    // handed to exactly one request: one that is never called holds up the page until the timeout,
    // and one called twice would end the wait too early.
    template <class Handler>
    AwaitedAnswer<Handler> AwaitAnswer(Handler handle) {
        ++_pendingAnswers;
        return AwaitedAnswer<Handler>{this, _requestRound, handle};
    }

    void OnAnswered() {
        --_pendingAnswers;
        if (_pendingAnswers > 0) return;
        // Stopped before anything is shown, or the timeout would later run ShowSavedData on a page
        // that is already complete.
        _timeout.Dispose();
        _isLoading.Set(false);
        // Without the other profile there is nothing to compare, so neither dial nor cards are
        // built. The retry button calls LoadProfile, which clears this state.
        if (_isComparison && !_comparedProfile) return _errorRetrievingProfile.Set(true);
        if (_comparedProfile) {
            _comparedProfile->LoadUserInventory();
            // A profile without a Dto doesn't replace the model from the config, which then stays
            // on show.
            if (_comparedProfile->Dto) _shownPlayer.Set(_comparedProfile);
        }
        // If the dial celebrates a new rating, the cards follow when it has finished.
        const bool celebrates = !_isComparison && _ownScore.IsNew;
        BindScoreMeter();
        if (!celebrates) ShowCards();
    }
    void ShowCards() {
        // The cards are added once per popup. A call during loading, after an error or with cards
        // in place does nothing, so OnAnswered and the event can both call this in either order.
        if (_isLoading || _errorRetrievingProfile || _cards.Any()) return;
        _cards.AddRange(LoadScoreCards(_profiles->Self(), _comparedProfile));
        // The rows below the cards come with them. Before, they would stand in another place.
        _isEducationEnabled.Set(!_isComparison && Service<IEducationService>()->IsFeatureActive());
        _canShareProfile.Set(!_isComparison && Service<IShareService>()->IsAvailable());
    }

    void OnProfileChanged(const LexaroProfileModel& changed) {
        // The player has starred or blocked the other player, or has undone that.
        if (_comparedProfile && changed.UserId == _comparedProfile->UserId) {
            // The event may carry a different object for the same player, so just these flags are
            // copied and the rest of the loaded profile stays as it is. RaiseChange then tells the
            // bindings, as the fields were changed directly.
            _comparedProfile->IsBlocked = changed.IsBlocked;
            _comparedProfile->SetFlag(LexaroPlayerFlags::FAVORITE, changed.IsFavorite());
            _comparedProfile->RaiseChange();
        } else if (changed.IsSelf() && _cards.Any()) {
            // The new cards are complete before the old ones are cleared, because the choice
            // between normal and Express games is carried over from them. Cards are paired by the
            // text of their titles: one that stood on Express does so again after the change.
            const auto newCards = LoadScoreCards(_profiles->Self(), _comparedProfile);
            for (auto& card : newCards) {
                for (auto oldCard : _cards) {
                    card->ShowsExpress |=
                        oldCard->ShowsExpress && std::string_view(oldCard->Title) == card->Title;
                }
            }
            _cards.Clear();
            _cards.AddRange(newCards);
        }
    }

    // Shows the rating. If there is none, this reports that the dial has finished, so that the cards are
    // shown.
    void BindScoreMeter() {
        const auto& [current, previous, isNew] = _ownScore;
        // Without an earlier rating, the current one is compared with itself, so the change is
        // zero. With 420 now and 400 before, the dial gets 400 as its other value and can show a
        // rise of 20.
        const auto ownPrevious = previous ? previous : current;
        const auto other = _isComparison ? _comparedScore : ownPrevious;
        if (!current || !other) return TierUpAnimationsFinishedEvent::Raise();
        Service<ILevelUpService> levels;
        auto meter = Make<ScoreMeterModel>(_scores->Config(), *current, *other);
        meter->Player = _profiles->Self();
        meter->Compared = _comparedProfile;
        meter->RequiredLevel = levels->GetLevelToUnlock(FeatureLocks::LEXARO_SCORE);
        meter->IsLocked = levels->CheckFeatureLocked(FeatureLocks::LEXARO_SCORE);
        // _comparedProfile is null on the player's own page, so _isComparison has to be tested
        // first. If the required level is 7, another player at level 6 counts as locked and one at
        // level 7 doesn't.
        meter->IsComparedLocked = _isComparison && _comparedProfile->Level < meter->RequiredLevel;
        meter->IsNew = isNew;
        // The two pages use separate fields, so a view can bind to the kind of dial it draws. One
        // popup fills just one of the pairs, since _isComparison stays the same after
        // ProcessConfig.
        if (_isComparison) {
            _hasComparedMeter.Set(true);
            _comparedMeterModel.Set(meter);
        } else {
            _hasMeter.Set(true);
            _scoreMeterModel.Set(meter);
        }

        Service<ITriggerService> triggers;
        // The tutorial belongs to the player's own dial and must not cut into another sequence or
        // hint that is running. This point is reached only when there is a dial to explain.
        const bool canStartTutorial = !_isComparison && _scores->IsFeatureEnabled() &&
            !triggers->FtueRunning() && !triggers->HintRunning();
        if (canStartTutorial) {
            triggers->CheckTrigger(FtueSequences::SCORE, /*callback=*/nullptr, /*allowDynamic=*/false);
        }
    }

    Observable<Ref<LexaroPlayerModel>> _shownPlayer;
    Observable<Ref<ScoreMeterModel>> _scoreMeterModel, _comparedMeterModel;
    ObservableList<Ref<ScoreCardModel>> _cards;
    Observable<bool> _hasMeter, _hasComparedMeter, _isLoading, _errorRetrievingProfile;
    Observable<bool> _isEducationEnabled, _canShareProfile;
    Observable<Action<>> _retry{{this, &ScorePopupContent::LoadProfile}};
    Observable<Action<>> _onEducationClicked{
        [] { Service<IEducationService>()->OpenGame("LexaroScore", "lexaro_university", nullptr); }};
    Observable<Action<>> _onShareProfileLink{[] { Service<IShareService>()->ShareProfile(); }};

    Weak<RectTransform> _portrait, _flyingPortrait;
    bool _isComparison = false;
    int _pendingAnswers = 0;  // OnAnswered continues when none is left
    int _requestRound = 0;  // changes when older answers don't count any more
    TickerTimeout _timeout;
    // Keeps its value over a retry, and may be filled by an answer that came after the timeout.
    PlayerScoreResult _ownScore;
    // Null on the player's own page, and in a comparison until the profile has arrived. Code that
    // uses it has to check for that or run after OnAnswered has.
    Ref<LexaroProfileModel> _comparedProfile;
    // Null if the request failed or the player has no rating. The comparison then has cards but no
    // dial.
    Ref<LexaroScore> _comparedScore;
    // The handlers capture a bare this, so these connections must not outlive the popup.
    Connections _connections;
    Service<ILexaroProfileService> _profiles;
    Service<IScoreService> _scores;
};

}

void RegisterScorePopup() {
    REGISTER_PARTS(ScoreHeaderVM, ScorePopupContent);
}

// Opens the profile of the player with the model's id. Without an id, it opens the profile of the model's
// player, or else the player's own.
void RegisterScorePopupRoute() {
    // The callback has to be answered on both paths: with false here if the id is unusable,
    // otherwise by Open, which takes it over.
    Service<GlobalPopupManager>()->Add(
        NavigationViews::POPUP_PROFILE, [](const Ref<NavigationModel>& nav, Answer<bool> callback) {
            Ref<LexaroPlayerModel> player = Service<ILexaroProfileService>()->Self();
            Weak<Node> source;
            if (auto scoreNav = nav.As<ScoreNavigationModel>(); scoreNav && scoreNav->PlayerModel) {
                player = scoreNav->PlayerModel;
                source = scoreNav->SourceButton;
            }
            // An id wins over the player of the model, but the source button of the model is kept.
            // Text that isn't a number becomes 0 and is refused together with zero and negative
            // ids.
            if (!nav->Id.Empty()) {
                const int userId = ParseNumber<int>(nav->Id).value_or(0);
                if (userId <= 0) return callback(false);
                player = Service<ILexaroPlayerService>()->GetPlayer(userId);
            }
            GlobalPopupManager::Open(Make<ScorePopupContent::Config>(player, source), std::move(callback));
        });
}

}
