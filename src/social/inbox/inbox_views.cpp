// The inbox on the screen: the button in the lobby that opens it, its popup with the list, and the rows.
#include "app/lobby/api/global_popup_manager.h"
#include "app/lobby/api/home_lobby_analytics_commands.h"
#include "app/startup/api/auth_service.h"
#include "education/api/enums/ftue_sequences.h"
#include "engine/canvas.h"
#include "engine/node.h"
#include "engine/parts.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/time_texts.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/connection_popups.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/reward_service.h"
#include "framework/shell/api/trigger_service.h"
#include "framework/shell/delayed_callback.h"
#include "metagame/api/charms_service.h"
#include "metagame/api/commodity_texts.h"
#include "metagame/api/event_promo_service.h"
#include "metagame/api/level_up_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/purchase_item.h"
#include "metagame/api/quest_model.h"
#include "metagame/api/quest_service.h"
#include "metagame/api/records/costs.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/game_day.h"
#include "platform/network/api/network_health_service.h"
#include "platform/network/api/pusher_service.h"
#include "rules/play/api/records/game_state.h"
#include "social/api/game_rooms_service.h"
#include "social/api/records/game_rooms.h"
#include "social/api/rewarded_invites_service.h"
#include "social/api/triggers.h"
#include "social/inbox/card_pack_batch.h"
#include "social/inbox/inbox_service.h"
#include "social/inbox/register.h"
#include "social/invites/invite_popups.h"

namespace Lexaro {

namespace {

using Items = IInboxService::Items;

// The number of items in the inbox. All tickets together are one of them.
int CountItems() {
    // Adds one for the tickets however many there are: 3 items and 5 tickets give 4, and 3 items
    // without tickets give 3.
    Service<IInboxService> inbox;
    const int items = int(inbox->GetInbox().size());
    return inbox->Tickets() > 0 ? items + 1 : items;
}

// Counts the inactive charms. Active ones don't add to the number on the button, which shows them
// through `_charmInUse` instead.
int CountCharms() {
    return int(Service<ICharmsService>()->GetInactiveCharms().size());
}

// The button in the lobby that opens the inbox.
class InboxStudVM final : public ObservableBehaviour {
    // The names listed here are what the screen can bind to, so a new observable has to be added
    // to this list as well.
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _pipText, _pipVisible, _internetAvailable, _charmInUse, _onNavigateToInbox);
    }
    // The handlers hold a bare `this`, so they rely on `_connections` to end them no later than
    // this object.
    void OnStarted() override {
        // Unlike the events below, this one doesn't mark a running load as outdated. If it arrives
        // during a load, `Refresh` returns at once and no second load follows.
        _connections +=
            DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([this](auto&) { Refresh(); });
        RefreshOnEvents<AuthenticationCompleteEvent, LexaroSitAndGoEndEvent, DailyPuzzleDPCRewardedEvent,
            GameRoomInvitationReceivedDomainEvent, RewardsGrantedDomainEvent, NewsMissedEvent>();
        // The known items and tickets are simply counted again here, without a new request for the
        // list.
        _connections +=
            DomainEvents::RegisterDomainEventHandler<InboxSubscriberEvent>([this](auto&) { UpdateButton(); });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<CharmsUpdatedEvent>([this](auto&) { UpdateButton(); });
        // A new level may bring a chest or tickets.
        _connections += DomainEvents::RegisterDomainEventHandler<LeveledUpEvent>([this](auto&) {
            // Has to come before `OnEnabled`, which may start a load itself. Set afterwards, the
            // flag would mark that fresh load as outdated and cause a needless second one.
            _isOutdated = _isLoading;
            OnEnabled();
        });
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>(
            [this](auto& event) { _internetAvailable.Set(event.IsReachable()); });
    }
    // Also runs after a level-up and at the start of a new day, so it must be harmless to repeat
    // while the button is already on screen.
    void OnEnabled() override {
        UpdateButton();
        Refresh();
        // Each day has its own tickets, and a new day may have begun.
        if (Service<IInboxService>()->IsInitialized()) Service<IInboxService>()->GetTickets();
        // The timer calls `OnEnabled`, which starts it again for the following day. A button that
        // stays on screen therefore keeps up over several days.
        _nextDayTimer.Start(StartOfDay(DayNumber() + 1));
    }
    // For events after which the server's list may be longer.
    template <class... Events>
    void RefreshOnEvents() {
        // During a load, `Refresh` does nothing, so the flag is what makes the event count.
        // Without a load the flag stays false and `Refresh` starts one right away.
        auto refresh = [this](auto&) {
            _isOutdated = _isLoading;
            Refresh();
        };
        ((_connections += DomainEvents::RegisterDomainEventHandler<Events>(refresh)), ...);
    }
    // Runs one load at a time and merges the events that arrive meanwhile. If three of them come
    // during a load, they set the same flag, and a single further load follows once the first has
    // ended.
    void Refresh() {
        // Must come before `_isLoading` is set. Otherwise, a call made too early would leave the
        // flag on with no load to clear it, and later calls would all give up.
        if (!Service<IInboxService>()->IsInitialized()) return;
        if (std::exchange(_isLoading, true)) return;
        // The answer may come after the button is gone, hence the weak reference.
        Service<IInboxService>()->Refresh(true, [self = Weak(this)](const Items&) {
            if (!self) return;
            self->_isLoading = false;
            // Shows the list that has just arrived even if it's outdated, so the button doesn't
            // have to wait for the next load.
            self->UpdateButton();
            // Clears the flag before the next load, so that the loads end unless another event
            // arrives. `_isLoading` must already be false here, or this `Refresh` would return
            // without doing anything.
            if (std::exchange(self->_isOutdated, false)) self->Refresh();
        });
    }
    void UpdateButton() {
        // With 3 items, some tickets and 2 inactive charms, this is 3 + 1 + 2 = 6.
        _pipText.Set(CountItems() + CountCharms());
        _charmInUse.Set(!Service<ICharmsService>()->GetActiveCharms().empty());
        // Reads the number set above, so the order of these lines matters.
        _pipVisible.Set(_pipText.Value() > 0);
        _internetAvailable.Set(NetworkHealthHelper::IsInternetReachable());
    }
    void ReportTap() {
        using namespace HomeLobbyAnalyticsCommands;
        // Reports whether the player saw a number on the button when tapping it.
        OnButtonInteraction(INBOX_BUTTON, HEADER, _pipVisible.Value());
    }

    Observable<int> _pipText;
    Observable<bool> _pipVisible, _internetAvailable, _charmInUse;
    Observable<Action<>> _onNavigateToInbox{{this, &InboxStudVM::ReportTap}};
    DelayedCallback _nextDayTimer{[this] { OnEnabled(); }};  // the next day has new tickets
    bool _isLoading = false;
    bool _isOutdated = false;  // the list that is being loaded may be older than the last event
    Connections _connections;
};

// The list in the inbox, with its sections.
class InboxListVM final : public ObservableBehaviour {
public:
    // Called by the rows, for claiming and for declining alike. The choice travels on the item, as
    // `Claim` has no parameter for it. It's set after the check, so a refused click leaves the
    // item unchanged.
    void Collect(const Ref<InboxModel>& item, bool isDeclined) {
        if (!IsReadyToClaim()) return RefuseClaim();
        item->IsInviteDeclined = isDeclined;
        // `BeginClaim` makes the list busy, and only its callback ends that. A claim that never
        // ran the callback would leave the list refusing all further claims.
        _inbox->Claim(item, BeginClaim());
    }

private:
    using List = ObservableList<Ref<InboxModel>>;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rewardEntries, _rewardsAny, _inviteEntries, _invitesAny, _messageEntries,
            _messagesAny, _canCollectAll, _collectAll, _displayNoMessagesLabel, _itemsCount, _ticketEnabled,
            _ticketsFree, _ticketsCollect, _showHeader, _showRewards, _showMessages, _showInvites, _questsAny,
            _questTitle, _openQuest, _liveEvents, _liveEventsAny, _inviteUpsell, _hasInvite, _invite,
            _loaded);
    }
    void OnStarted() override {
        _connections +=
            DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>([this](auto&) { Refresh(); });
        _connections +=
            DomainEvents::RegisterDomainEventHandler<InboxSubscriberEvent>([this](auto&) { ShowTickets(); });
        _connections += DomainEvents::RegisterDomainEventHandler<RewardFlyUpEvent>([this](auto& e) {
            if (e.Option == RewardFlyUpEvent::START) {
                // Rewards can also fly out of a popup above the inbox.
                _areRewardsLeaving = Service<IPopupsService>()->CurrentPopupName() == "InboxPopupContent";
            }
            if (e.Option == RewardFlyUpEvent::END) {
                _areRewardsLeaving = false;
                if (!_isClaiming) ShowItems();  // otherwise, the end of the claim does this
            }
        });
    }
    void OnEnabled() override {
        Service<ITriggerService>()->CheckTrigger(
            Triggers::EnterInbox, /*callback=*/nullptr, /*allowDynamic=*/false);
        // Read each time the inbox is enabled, so changed settings take effect the next time it
        // opens.
        const auto config = _inbox->Config();
        _showHeader.Set(config->HeaderEnabled);
        _showRewards.Set(config->RewardsEnabled);
        _showMessages.Set(config->MessagesEnabled);
        _showInvites.Set(config->InvitesEnabled);
        ShowSuggestions(*config);
        ShowItems();  // shows the known items until the server answers
        Refresh(true);
        ShowTickets();
        _inbox->GetTickets();
    }
    // Ignores the items passed to the callback, because `ShowItems` reads them from the service.
    // Opening the inbox and ending a claim force the refresh, while an update event doesn't.
    void Refresh(bool force = false) {
        _inbox->Refresh(force, [self = Weak(this)](const Items&) {
            if (self) self->ShowItems();
        });
    }
    // Puts each item into one of three sections and brings the lists on the screen in line with
    // them. It can run at any time, as it works from the service's current items and not from what
    // changed.
    void ShowItems() {
        Items rewards, messages, invites;
        for (auto& item : _inbox->GetInbox()) {
            // Tested first, so an invite that brings rewards is still listed among the invites.
            if (item->IsInvite) {
                invites.push_back(item);
            } else if (item->Rewards.empty()) {
                messages.push_back(item);
            } else {
                rewards.push_back(item);
            }
        }
        // A collected item stays, without its button, until its rewards have flown away.
        for (auto item : _rewardEntries) {
            // Needs the old entries, so this loop must run before `ShowSection` removes those that
            // have left the inbox. The items kept here also count for the values set below.
            if (_areRewardsLeaving && item->IsCollected) rewards.push_back(item);
        }
        ShowSection(rewards, _rewardEntries, _rewardsAny);
        ShowSection(messages, _messageEntries, _messagesAny);
        ShowSection(invites, _inviteEntries, _invitesAny);
        // Offered from two rewards on. A single one can be collected with the button in its row.
        _canCollectAll.Set(rewards.size() > 1);
        // Invites aren't counted, so they have no influence on the label that `ShowTickets` sets.
        _itemsCount.Set(int(rewards.size() + messages.size()));
        // Must follow `_itemsCount`, which it reads to decide about the label for an empty inbox.
        ShowTickets();
        // Raised last, so that whoever reacts to it finds all sections up to date.
        _loaded.Raise();
    }
    // Changes the existing list instead of refilling it, so the rows of remaining items can stay.
    void ShowSection(const Items& items, List& list, Observable<bool>& hasItems) {
        const int oldCount = list.Count();
        list.RemoveMissing(items);
        // Compared before the new items are added, since they could hide a removal. If one of 5
        // rows goes and a new one comes, the count drops to 4 here, although it's 5 again
        // afterwards.
        if (list.Count() < oldCount) IgnoreClicksBriefly();
        list.AddRange(items);
        hasItems.Set(!items.empty());
    }
    // Filters a copy, so the service's own list keeps all its items.
    Items CollectableItems() const {
        Items items = _inbox->GetInbox();
        std::erase_if(items, [](auto& item) { return item->Rewards.empty() || !item->CanCollectAll(); });
        return items;
    }
    // Claims most rewards in one request. After that come the results of arenas, one by one because each
    // opens its own page, and then the tickets. If the player leaves the inbox, the rest stays there.
    void CollectAll() {
        if (!IsReadyToClaim()) return RefuseClaim();
        // Noted before the first request, so the chain works through a fixed list even if the
        // inbox changes in the meantime.
        Items results = _inbox->GetInbox();
        std::erase_if(results, [](auto& item) { return item->TemplateType != InboxTemplateType::ARENA; });
        // The chain is built from its end, because each callback owns the one that follows. It
        // runs the other way round: `ClaimAll`, the arena results, the tickets, and finally the
        // callback from `BeginClaim`.
        Answer<> claimTickets = TicketsClaimer(BeginClaim());
        Answer<> claimResults = ResultsClaimer(std::move(results), std::move(claimTickets));
        _inbox->ClaimAll(CollectableItems(), std::move(claimResults));
    }
    // These two return callbacks that make the next claim, unless the player has left the inbox. When nothing
    // is left to claim, they call `onDone`.
    Answer<> TicketsClaimer(Answer<> onDone) {
        return [self = Weak(this), onDone = std::move(onDone)]() mutable {
            // Checked when the callback runs, not when it's made, since the player may leave
            // during the claims before it. `onDone` is called even then, so that the list doesn't
            // stay busy.
            if (!self || !self->IsActiveAndEnabled() || !self->_ticketEnabled) return onDone();
            self->_inbox->ClaimTickets([onDone = std::move(onDone)](HarbixResponse<>) { onDone(); });
        };
    }
    // Each callback claims the first result and passes the others to a new callback. With results
    // A and B, the first run claims A, the second claims B, and the third finds an empty list and
    // calls `onDone`.
    Answer<> ResultsClaimer(Items results, Answer<> onDone) {
        return [self = Weak(this), results = std::move(results), onDone = std::move(onDone)]() mutable {
            if (results.empty() || !self || !self->IsActiveAndEnabled()) return onDone();
            const auto next = results.front();
            // `next` holds its own reference, so the item outlives its removal here.
            results.erase(results.begin());
            // Moves the remaining results and `onDone` out of this callback, so it must not be
            // called a second time.
            self->_inbox->Claim(next, self->ResultsClaimer(std::move(results), std::move(onDone)));
        };
    }
    // Returns the first suitable quest, or null if there is none. It's looked up once for the
    // title and again at the click, so the quest that opens is the one that fits at that moment.
    static Ref<QuestModel> SuggestedQuest() {
        for (auto& quest : Service<IQuestService>()->GetQuests()) {
            if (quest->EnableInbox && !quest->HasExpired()) return quest;
        }
        return nullptr;
    }
    // Suggests what else the player can do: a quest, live events, or inviting friends.
    void ShowSuggestions(const InboxViewConfig& config) {
        const auto quest = SuggestedQuest();
        _questsAny.Set(config.QuestsEnabled && quest);
        // `_questsAny` is true only if there is a quest, so this also guards against null.
        if (_questsAny) _questTitle.Set(quest->DisplayTitle);

        // If live events are switched off, the list is empty, and the lines below then remove the
        // events shown before.
        const auto events = config.LiveEventsEnabled
            ? Service<IDynamicEventPromoService>()->GetEventPromos(Triggers::EventPromoInboxLiveEvents)
            : std::vector<Ref<DynamicEventPromoModel>>();
        _liveEvents.RemoveMissing(events);
        _liveEvents.AddRange(events);
        _liveEventsAny.Set(!events.empty());

        // There may be no model or no current milestone. Either way `gift` is null and the
        // suggestion is switched off.
        const auto invites = Service<IRewardedInvitesService>()->Model();
        const auto gift = config.SocialEnabled && invites && invites->CurrentMilestone
            ? invites->CurrentMilestone->Reward
            : nullptr;
        _hasInvite.Set(gift != nullptr);
        if (gift) {
            _inviteUpsell.Set(Format("INBOX_SOCIAL_MODULE_INVITE_UPSELL"_text.Localize(),
                CommodityAmount(gift->CommodityKey, gift->Quantity)));
        }
    }
    void ShowTickets() {
        // Compares the old state with the new one, so it must come before `_ticketEnabled` is set.
        // Going from 3 tickets to 0 removes the row and pauses clicks, while going from 3 to 2
        // leaves it in place.
        if (_ticketEnabled && _inbox->Tickets() == 0) IgnoreClicksBriefly();
        _ticketsFree.Set(_inbox->Tickets());
        _ticketEnabled.Set(_inbox->Tickets() > 0);
        _displayNoMessagesLabel.Set(_itemsCount.Value() == 0 && !_ticketEnabled);
    }

    bool IsReadyToClaim() const { return !_isClaiming && NetworkHealthHelper::IsInternetReachable(); }
    // Called if the list isn't ready. While another claim is running, a click simply has no effect.
    void RefuseClaim() {
        // The list is not ready for one of two reasons. If no claim is running, it must be the
        // connection, which is what the popup is about.
        if (!_isClaiming) Service<IPopupsService>()->OpenPopup(Make<NetworkDisconnectPopupContent::Config>());
    }
    // The list is busy from this call on, before the request has even been sent, so a quick second
    // click is already refused. For `CollectAll`, the callback runs once, after the last claim of
    // the chain.
    Answer<> BeginClaim() {  // returns the callback for the end of the claim
        _isClaiming = true;
        return [self = Weak(this)] {
            if (!self) return;
            self->_isClaiming = false;
            self->ShowItems();
            self->Refresh(true);  // a chest that was opened may have been in another item, too
            Service<ILevelUpService>()->ShowLevelup(nullptr);
        };
    }
    // The rows have moved up. For a moment, the list ignores clicks, which the player may have meant for the
    // row that was there before.
    void IgnoreClicksBriefly() {
        constexpr double seconds = 0.7;
        // Blocks the node as a whole, so for a moment no row reacts, not just those that moved.
        auto& group = node->GetOrAdd<CanvasGroup>();
        group.blocksRaycasts = false;
        // The callback keeps a reference to the group, so the group must stay on the node until
        // the pause is over.
        _clickPause = TickerTimeout(seconds, [&group] { group.blocksRaycasts = true; });
    }
    void ClaimTickets() {
        if (!IsReadyToClaim()) return RefuseClaim();
        // Ends the claim whatever the response says, so a failed request doesn't leave the list
        // busy.
        _inbox->ClaimTickets([done = BeginClaim()](HarbixResponse<>) { done(); });
    }

    List _rewardEntries, _inviteEntries, _messageEntries;
    Observable<bool> _rewardsAny, _invitesAny, _messagesAny, _displayNoMessagesLabel{true}, _ticketEnabled;
    Observable<bool> _canCollectAll, _showHeader, _showRewards, _showMessages, _showInvites;
    Observable<int> _itemsCount, _ticketsFree;
    Observable<Action<>> _ticketsCollect{{this, &InboxListVM::ClaimTickets}},
        _collectAll{{this, &InboxListVM::CollectAll}};
    Observable<bool> _questsAny, _liveEventsAny, _hasInvite;
    Observable<Text> _questTitle, _inviteUpsell;
    ObservableList<Ref<DynamicEventPromoModel>> _liveEvents;
    Observable<Action<>> _openQuest{[] { Service<IQuestService>()->Navigate(SuggestedQuest()); }};
    Observable<Action<>> _invite{[] {
        Service<InviteAnalytics>()->TrackEntry("inbox_right_corner");
        Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::BotBadge));
    }};
    ObservableEvent _loaded;

    Service<IInboxService> _inbox;
    bool _isClaiming = false;
    bool _areRewardsLeaving = false;  // they are flying from the list to the header
    TickerTimeout _clickPause;
    Connections _connections;
};

// A row of the list.
class InboxItemVM final : public ViewModel<InboxModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _template, _image, _hasBackground, _backgroundImage, _message, _hasMessage,
            _player, _hasPlayer, _gameRoomModel, _rewards, _hasRewards, _isCollected, _claim, _decline);
        ViewModel::Fields(binder);
    }
    // Sets all fields anew, because a row can be given another item and must not keep anything
    // from the previous one.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const InboxModel& item = *Model();
        _template.Set(item.TemplateType, /*forceSet=*/true);
        _image.Set(item.Image.IsValid() ? Make<AssetConfig>(item.Image) : nullptr);
        _hasBackground.Set(item.AssetBackground.IsValid());
        _backgroundImage.Set(Make<AssetConfig>(item.AssetBackground));
        _message.Set(MessageOf(item));
        // Hides the sender until the player has been loaded. Otherwise, a reused row could show
        // the previous item's sender for a while.
        _hasPlayer.Set(false);
        _hasMessage.Set(!item.Message.Empty());
        _gameRoomModel.Set(item.GameRoomModel);
        _rewards.Clear(false);
        _rewards.AddRange(GroupCardPacks(item.Rewards));
        _hasRewards.Set(!item.Rewards.empty());
        _isCollected.Set(item.IsCollected);
        // Comes last because it replaces the message and `_hasPlayer`. Were the player available
        // at once, the lines above would otherwise undo its work.
        if (item.AvatarId) ShowSender(item.AvatarId);
    }
    // Shows all card packs as one reward, at the end.
    static std::vector<Ref<HarbixRewardModel>> GroupCardPacks(std::vector<Ref<HarbixRewardModel>> rewards) {
        // Moves the packs behind the other rewards, with the order kept in both groups, and
        // returns the range of the packs. Coins, 1 pack, gems and 2 packs become coins, gems and
        // one reward of 3 packs.
        const auto packs =
            std::ranges::stable_partition(rewards, [](auto& reward) { return !reward->IsCardPack(); });
        // There is nothing to add up, but a single pack has still been moved to the end.
        if (packs.size() < 2) return rewards;
        int count = 0;
        for (auto& pack : packs) count += pack->Quantity;
        // Takes the key of the first pack for all of them. It has to be made before the erase, as
        // `packs` points into `rewards` and is invalid afterwards.
        const auto allPacks = Make<HarbixRewardModel>((*packs.begin())->CommodityKey, count);
        rewards.erase(packs.begin(), packs.end());
        rewards.push_back(allPacks);
        return rewards;
    }
    void ShowSender(int userId) {
        Service<ILexaroPlayerService>()->GetPlayer(
            userId, [self = Weak(this), userId](Ref<LexaroPlayerModel> player) {
                // By the time the player arrives, the row may be gone or show an item from someone
                // else. Comparing the ids keeps a late answer from putting the wrong sender on it.
                const bool isShown = self && self->Model() && self->Model()->AvatarId == userId;
                // Without a player, the row stays as `OnModelUpdate` left it, with its message but
                // no sender.
                if (isShown && player) self->ShowSender(player);
            });
    }
    void ShowSender(const Ref<LexaroPlayerModel>& player) {
        const InboxModel& item = *Model();
        _player.Set(player);
        _hasPlayer.Set(true);
        // Until now the row had just the date from `MessageOf`. Now it gets the name, a comma and
        // the date.
        if (item.TemplateType == InboxTemplateType::AVATAR) {
            _message.Set(Concat(player->DisplayName(), ", ", FormatDate(item.CreatedOn)));
        }
        // Here the message serves as a format, with the sender's name as its argument.
        if (item.IsMessage) _message.Set(Format(MessageOf(item), player->DisplayName()));
    }
    static Text FormatDate(DateTime time) {
        // The minimum stands for an item without a date, which gets no text instead of a
        // meaningless one.
        if (time == DateTime::Min()) return "";
        // Converted first, so that the day is the one in the player's own time zone.
        return FormatShortDate(time.ToLocalTime());
    }
    // Builds the text without the sender's name, which may not be known yet. `ShowSender` adds it
    // later.
    static Text MessageOf(const InboxModel& item) {
        switch (item.TemplateType) {
            using enum InboxTemplateType;
            case ARENA:
            case LEAGUE:
            case DAILY_PUZZLE_EXTRA_REWARD:
                // The arena's own date comes first, and the date of the item is used if there is
                // none.
                return Concat(LocalizableString{item.Message, item.Message}.Localize(), ' ',
                    FormatDate(item.ArenaCreateDate.value_or(item.CreatedOn)));
            case AVATAR: return FormatDate(item.CreatedOn);
            default: {
                // The message can be a text or the key of one.
                const Text message = item.Message.Empty()
                    ? item.Message
                    : Text(LocalizableString{item.Message, item.Message}.Localize());
                // The check for rewards also protects the access to the first one below.
                const bool isTile = item.TemplateType == LEXARO_MASTERS_TILE && !item.Rewards.empty();
                const Text detail =
                    isTile ? CommodityName(item.Rewards[0]->CommodityKey, 1) : item.SubMessage;
                // The two parts are joined only if both exist, so the text has no loose separator.
                // If both are empty, this returns an empty message.
                if (detail.Empty()) return message;
                if (message.Empty()) return detail;
                return Format("INBOX_TEXT_WITH_DETAIL"_text.Localize(), message, detail);
            }
        }
    }
    void Collect(bool isDeclined) {
        // A row doesn't claim anything itself, since the list knows whether another claim is
        // running. Outside a list, or without an item, a click does nothing.
        if (auto* list = node->GetInParents<InboxListVM>(); list && Model()) {
            list->Collect(Ref(Model()), isDeclined);
        }
    }
    void Claim() { Collect(false); }
    void Decline() { Collect(true); }

    Observable<InboxTemplateType> _template;
    Observable<Ref<AssetConfig>> _image, _backgroundImage;
    Observable<Text> _message;
    Observable<bool> _hasBackground, _hasMessage, _hasRewards, _hasPlayer, _isCollected;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Ref<GameRoomModel>> _gameRoomModel;
    ObservableList<Ref<HarbixRewardModel>> _rewards{/*disableSorting=*/true, /*disableEquals=*/true};
    Observable<Action<>> _claim{{this, &InboxItemVM::Claim}}, _decline{{this, &InboxItemVM::Decline}};
};

// The frame around the list: it keeps the numbers of rewards and charms current and asks for the
// header while the popup is enabled. The claims themselves are handled by `InboxListVM`.
class InboxPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("InboxPopupContent", "popups/inbox.ab") {
            PopupContentAnalyticsModel = Make<Harbix::PopupContentAnalyticsModel>(
                "inbox", "inbox", UIScreenType::Screen, "inbox", "", "");
        }
    };
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        Service<ITriggerService> triggers;
        if (!triggers->FtueRunning() && Service<IInboxService>()->HasArenaItem()) {
            triggers->FtueCompleteSequence(FtueSequences::TOURNAMENT_END);
        }
        // Uses the same counting functions as the button in the lobby, so the two counts here add
        // up to the number shown there.
        _connections += DomainEvents::RegisterDomainEventHandler<InboxUpdatedEvent>(
            [this](auto&) { _rewardsCount.Set(CountItems()); });
        _connections += DomainEvents::RegisterDomainEventHandler<InboxSubscriberEvent>(
            [this](auto&) { _rewardsCount.Set(CountItems()); });
        _connections += DomainEvents::RegisterDomainEventHandler<CharmsUpdatedEvent>(
            [this](auto&) { _charmsCount.Set(CountCharms()); });
        // Sets the first values after subscribing, so that no change can slip in between
        // unnoticed.
        _rewardsCount.Set(CountItems());
        _charmsCount.Set(CountCharms());
        _areCharmsEnabled.Set(Service<ICharmsService>()->IsReadyAndEnabled());
    }
    void OnIntroComplete() override {
        // Waits for the end of the intro, and skips the trigger if there are no inactive charms.
        if (_charmsCount > 0) {
            Service<ITriggerService>()->CheckTrigger(
                Triggers::FtueCharms, /*callback=*/nullptr, /*allowDynamic=*/false);
        }
    }
    void Cancel() override {
        PopupContent::Cancel();
        // Gives up the header as soon as the popup is cancelled, without waiting for `OnDisabled`.
        SetHeaderNeeded(false);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _rewardsCount, _charmsCount, _areCharmsEnabled, _isInRewardsView);
        PopupContent::Fields(binder);
    }
    void OnEnabled() override { SetHeaderNeeded(true); }
    void OnDisabled() override { SetHeaderNeeded(false); }
    // Passes on only real changes. After `Cancel`, the call from `OnDisabled` finds the flag
    // already false and does nothing, so the reward service hears of the end once.
    void SetHeaderNeeded(bool isNeeded) {
        const bool wasNeeded = std::exchange(_isHeaderNeeded, isNeeded);
        if (wasNeeded != isNeeded) Service<IRewardService>()->UpdateHeaderState(isNeeded);
    }

    Observable<int> _rewardsCount, _charmsCount;
    Observable<bool> _areCharmsEnabled, _isInRewardsView{true};
    bool _isHeaderNeeded = false;
    Connections _connections;
};

}

static void RegisterInbox() {
    Assets::RegisterData<InboxThemeRepository>("InboxThemeRepository");
    REGISTER_PARTS(ClaimInboxCardPacksVM, InboxItemVM, InboxListVM, InboxPopupContent, InboxStudVM);
}

static void RegisterInboxService() {
    CommonServiceFactory::Register<IInboxService, InboxService>();
    // Ties the view's name to the popup and makes a new config for each opening. The link in
    // `InboxFeature` leads to the popup by the same name.
    Service<GlobalPopupManager>()->AddPopup(
        NavigationViews::POPUP_INBOX, [](auto&) { return Make<InboxPopupContent::Config>(); });
}

const Feature InboxFeature{
    .parts = RegisterInbox,
    .services = RegisterInboxService,
    .start = {{StartStage::LATE, Initialize<IInboxService>}},
    .links = {{.route = TopLevelRoute::INBOX_LOBBY,
        .find =
            [](auto& link, auto&) {
                // Marked before the navigation, so the cache is already dirty when the popup opens
                // and asks for the list.
                if (link.IsNativeDeeplink) Service<IInboxService>()->MarkDirtyCache();
                return Make<NavigationModel>(NavigationViews::POPUP_INBOX, "");
            }}},
    // Items leave the inbox once the player has dealt with them, so all of them count as unread.
    .facts = {{"InboxEntriesUnread", [] { return int(Service<IInboxService>()->GetInbox().size()); }},
        {"InboxUnclaimedRewardsCount",
            [] {
                // Counts items, not rewards, so an item with three rewards adds 1. Invites with
                // rewards are included, but tickets are not.
                return int(std::ranges::count_if(
                    Service<IInboxService>()->GetInbox(), [](auto& item) { return !item->Rewards.empty(); }));
            }},
        {"TournamentResultsReady", [] { return Service<IInboxService>()->HasArenaItem(); }}},
};

}
