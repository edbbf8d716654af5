// The friends page. It shows the player's friends in several sections, and other ways to start a game. The
// server's settings give the order of the sections.
#include "app/games/api/start_match.h"
#include "app/games/cards/game_selection_panel.h"
#include "app/games/start/user_search_popup.h"
#include "education/api/education_service.h"
#include "engine/parts.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/parallel_action_task.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "modes/api/live_pvp_service.h"
#include "modes/api/multiplayer_service.h"
#include "modes/api/records/settings.h"
#include "platform/foundation/data_event_service.h"
#include "platform/network/api/network_health_service.h"
#include "rules/board/api/constants/user_ids.h"
#include "rules/play/api/records/game.h"
#include "sdk/analytics/api/framework_events.h"
#include "social/api/triggers.h"
#include "social/friends/friends_page_service.h"
#include "social/friends/master_list_popup.h"
#include "social/friends/register.h"
#include "social/invites/invite_popups.h"

namespace Lexaro {
namespace {

using Friends = ISocialPlayerService::Friends;
using Panel = HomeLobbyGameSelectionPanelController;

// A click with which the player begins or continues a flow, such as connecting an account.
struct FlowClick {
    Text category, screen, entity, button, flow;
    int flowOrder = 0;  // the number of the step, from 1
};
// The flow and its step number let separate clicks be joined: ConnectSocialNetwork reports step 1
// of "fbc_verification_flow", and the handler for FacebookAttachedEvent in ProcessConfig reports
// step 2.
void ReportClick(const FlowClick& step) {
    ScreenInteractionEvent click;
    click.InteractionType = "CLICK";
    click.InteractionCategory = step.category;
    click.ScreenName = step.screen;
    click.EntityName = step.entity;
    click.ButtonName = step.button;
    click.FlowOrder = step.flowOrder;
    click.FlowIdentifier = step.flow;
    Service<IDataEventService>()->Publish(click);
}

// ---- The sections without players ----

Ref<GameCardModelBase> MakeEntryCard(
    GameCardTemplates kind, HomeLobbyCards view, Action<> interaction = nullptr) {
    auto card = Make<StaticGameCard>();
    card->Id = EnumName(kind);
    card->Template = kind;
    card->HomeLobbyTemplate = view;
    card->Interaction = std::move(interaction);
    return card;
}

void ConnectSocialNetwork() {
    ReportClick({.category = "facebook_connect_flow",
        .screen = "FriendsPageModule",
        .entity = "fbc_connect_button",
        .button = "fbc_flow_entry",
        .flow = "fbc_verification_flow",
        .flowOrder = 1});
    Service<INavigationService>()->Navigate(NavigationViews::FACEBOOK_CONNECT);
}

void ConnectContacts() {
    ReportClick({.category = "abc_verification_flow",
        .screen = "FriendsPageModule",
        .entity = "panel_card",
        .button = "abc_flow_entry",
        .flow = "abc_verification_flow",
        .flowOrder = 1});
    Service<IAddressBookService>()->StartAddressBookUIFlow(AddressBookIntegrationPoint::PLAY_WITH_FRIENDS);
}

// Builds cards only for what is open to this player at the moment. The Facebook card disappears
// once the account is connected, whereas the address book card depends only on IsEnabled and the
// invitation card on a current milestone.
GameCards SocialButtons(const FriendsModuleClientConfig& config) {
    // The settings give the order. A multimap sorts by it and also keeps cards with equal numbers,
    // in the order of insertion: if all three have 0, Facebook comes first, then the address book,
    // then the invitation. A plain map would drop the second and third.
    std::multimap<int, Ref<GameCardModelBase>> cardsByOrder;
    if (Service<IFacebookService> network; network->IsAvailable() && !network->IsConnected()) {
        cardsByOrder.emplace(config.SocialItemFacebookOrder,
            MakeEntryCard(GameCardTemplates::FACEBOOK, HomeLobbyCards::FACEBOOK, ConnectSocialNetwork));
    }
    if (Service<IAddressBookService>()->IsEnabled()) {
        cardsByOrder.emplace(config.SocialItemAddressbookOrder,
            MakeEntryCard(GameCardTemplates::ADDRESS_BOOK, HomeLobbyCards::ADDRESS_BOOK, ConnectContacts));
    }
    if (Service<IRewardedInvitesService>()->Model()->CurrentMilestone) {
        cardsByOrder.emplace(config.SocialItemRewardedInviteOrder,
            MakeEntryCard(GameCardTemplates::NATIVE_INVITE, HomeLobbyCards::NATIVE_INVITE, [] {
                Service<IPopupsService>()->OpenPopup(Make<InvitePopupConfig>(InviteSource::FriendsModule));
            }));
    }
    auto cards = cardsByOrder | std::views::values;
    return {cards.begin(), cards.end()};
}

// The result is never empty, as MATCH_ME is there in any case. The live card needs both the
// setting and the service, and the service isn't asked if the setting is off. The parameter
// liveCardReport tells the analytics which section the click came from.
GameCards QuickMatchCards(LivePVPUIAnalytics liveCardReport) {
    GameCards cards{MakeEntryCard(GameCardTemplates::MATCH_ME, HomeLobbyCards::MATCH_ME)};
    const bool isLiveOffered = Settings::LivePvpMatchMeLiveInPlayWithFriendToggle();
    if (!isLiveOffered || !Service<ILivePVPService>()->IsFeatureAndMatchMeAvailable()) return cards;
    cards.push_back(
        MakeEntryCard(GameCardTemplates::MATCH_ME_LIVE, HomeLobbyCards::MATCH_ME_LIVE, [liveCardReport] {
            Service<ILivePVPService>()->PublishSysUIAnalytics(liveCardReport);
            const StartMatchData live{.MatchReason = MatchReason::MATCH_ME_LIVE,
                .StartContext = StartContext::Random,
                .GameMode = GameMode::MODERN};
            Service<INavigationService>()->Navigate(Make<LexaroMatchStartNavigationModel>(
                Concat(Constants::UserConstants::SEARCHING_USER_ID), Make<StartMatchData>(live)));
        }));
    return cards;
}

// Uses the same test as InitializeContent, which skips null and inactive modules, so both agree on
// the sections of the page.
bool IsShown(GameModuleType section, const FriendsModuleClientConfig& config) {
    return std::ranges::any_of(config.GameModules,
        [&](auto& module) { return module && module->IsActive && module->GameModuleType == section; });
}

void OpenGroupGamesLobby() {
    using namespace MultiplayerAnalytics;
    Service<IMultiplayerService> multiplayer;
    const ScreenNameAndCategory page{"play_with_friends", "friends"};
    if (multiplayer->IsFriendsPageBigButtonVisible()) {
        TrackBigBanner(CurrentScreen());
    } else {
        TrackSmallBanner(CurrentScreen());
    }
    TrackLobbyOpened(page);
    multiplayer->OpenMultiplayerLobbyPopup(page);
}

// An empty result means that the section has no cards of its own: either it lists players, or its
// feature isn't available now. ShowSections tells these apart by looking at the players. It calls
// this after the answers have arrived, so the availability is that of the moment of display.
GameCards EntryCardsOf(GameModuleType section, const FriendsModuleClientConfig& config) {
    using Kind = GameCardTemplates;
    using View = HomeLobbyCards;
    switch (section) {
        case GameModuleType::QUICK_MATCH:
            return QuickMatchCards(LivePVPUIAnalytics::MATCH_ME_FRIEND_PAGE_MATCH_ME);
        case GameModuleType::OTHER_OPPONENTS:
            // Offers quick matches only on a page without the section QUICK_MATCH.
            if (IsShown(GameModuleType::QUICK_MATCH, config)) return {};
            return QuickMatchCards(LivePVPUIAnalytics::MATCH_ME_FRIEND_PAGE);
        case GameModuleType::CLASSIC: return {MakeEntryCard(Kind::NEWGAME_CLASSIC, View::NEWGAME_CLASSIC)};
        case GameModuleType::SOCIAL: return SocialButtons(config);
        case GameModuleType::SOLO:
            return {MakeEntryCard(Kind::PRACTICEBOT, View::PRACTICEBOT, [] {
                Service<INavigationService>()->Navigate(NavigationViews::POPUP_SELECT_AI_DIFFICULTY);
            })};
        case GameModuleType::LEXARO_MULTIPLAYER:
            if (!Service<IMultiplayerService>()->IsMultiplayerVisible()) return {};
            return {MakeEntryCard(Kind::MULTIPLAYER_FEATURE, View::MULTIPLAYER_FEATURE, OpenGroupGamesLobby)};
        case GameModuleType::EDUCATION:
            if (!Service<IEducationService>()->IsFeatureActive()) return {};
            return {MakeEntryCard(Kind::EDUCATION, View::EDUCATION, [] {
                Service<IEducationService>()->OpenGame("FriendsPageModule", "lexaro_university", nullptr);
            })};
        default: return {};
    }
}

// ---- The page ----

class FriendsPagePopupContent final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _service->SetFriendsPagePopupIsOpen(true);
        // Set only here, so reloads leave the number as it was at the opening.
        _numUsersPip.Set(_service->ConsumeTotalNewFriends());
        ReloadOn<SocialPlayerCacheClearedEvent, MultiplayerFeatureStateChangeEvent,
            EducationFeatureStatusReadyEvent>();
        // Right after the start, the page can't offer invitations yet. Later, this event comes with every
        // change of a challenge, and would only collapse the sections.
        if (!Service<IRewardedInvitesService>()->Model()->CurrentMilestone) ReloadOn<RewardedInvitesEvent>();
        _connections += DomainEvents::RegisterDomainEventHandler<NetworkHealthEvent>([this](auto& e) {
            if (!e.IsReachable()) Cancel();
        });
        _connections += DomainEvents::RegisterDomainEventHandler<FacebookAttachedEvent>([](auto&) {
            ReportClick({.category = "facebook_connect_flow",
                .screen = "fb_login_popup",
                .entity = "fb_credentials_input",
                .button = "fb_continue",
                .flow = "fbc_verification_flow",
                .flowOrder = 2});
        });
        InitializeContent();
    }

private:
    enum class NoFriendsReason : int32_t { NO_FRIENDS = 0, NO_QUALIFIED_FRIENDS = 1 };

    struct Section {
        GameModuleType Type;
        std::vector<Ref<FriendsModuleUser>> Players{};
    };
    struct PageData {
        int TotalFriends = 0;
        // The key sorts by the module's Order and then by type, so two types with equal Order both
        // get a place. The nodes of a map never move, which lets the requests keep references to a
        // Section while more are added.
        std::map<std::pair<int, GameModuleType>, Section> Sections;  // in the order of the page
    };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _sections, _isScreenLoading, _totalFriends, _numUsersPip, _showDovo,
            _noFriendsReason, _search, _clickMasterList);
        PopupContent::Fields(binder);
    }
    void OnDestroyed() override {
        // Looks the service up again and checks the result, because it may be gone by the time the
        // page is destroyed.
        if (auto service = CommonServiceFactory::GetServiceIfExists<FriendsPageService>()) {
            service->SetFriendsPagePopupIsOpen(false);
        }
        PopupContent::OnDestroyed();
    }
    template <class... Events>
    void ReloadOn() {
        ((_connections +=
             DomainEvents::RegisterDomainEventHandler<Events>([this](auto&) { InitializeContent(); })),
            ...);
    }

    // Requests the players of all sections at once. If a request fails, its section stays empty.
    void InitializeContent() {
        // Shows the loading state only while there are no sections yet. On a reload, the old ones
        // stay in the list until ShowSections replaces them.
        _isScreenLoading.Set(!_sections.Any());
        // A fresh PageData marks all earlier requests as outdated: their answers still fill the
        // old object, which their callbacks keep alive, but the check at the end finds a different
        // pointer and drops it.
        _pageData = std::make_shared<PageData>();
        auto page = _pageData;
        Service<ISocialPlayerService> social;
        ParallelActionTask requests;
        // This request is only for the number of friends.
        social->Get(
            {{}, 0, AllFriends, FriendTraits::REMOVE_DUPLICATES, ExpirationCacheType::SHORT_EXPIRATION},
            [page, done = requests.Add()](const Friends& answer) {
                page->TotalFriends = answer.Data.Total;
                done();
            });
        const auto config = _service->SectionsConfig();
        for (auto& module : config->GameModules) {
            if (!module || !module->IsActive) continue;
            // If a module with this order and type is listed twice, try_emplace returns the
            // existing Section. Both requests then write to it, and the later answer replaces the
            // earlier one.
            auto& section =
                page->Sections.try_emplace({module->Order, module->GameModuleType}, module->GameModuleType)
                    .first->second;
            // Without a query, the section makes no request and keeps an empty list of players,
            // which suits sections made of cards.
            if (auto query = _service->SectionQuery(section.Type, module->Cap)) {
                // The call of requests.Add() is evaluated while the lambda is created, before Get
                // runs, so the task knows of the request even if the answer comes at once.
                // Capturing page keeps the Section behind the reference alive.
                social->Get(*query, [page, &section, done = requests.Add()](const Friends& answer) {
                    section.Players = answer.Data.Items;
                    done();
                });
            }
        }
        requests.Then([self = Weak(this), page, config] {
            // The page may have been closed by now, or a newer call of InitializeContent may have
            // replaced _pageData. Either way, this result must not be shown.
            if (!self || self->_pageData != page) return;
            RemoveDuplicates(*page);
            self->ShowSections(*page, *config);
        });
    }

    // Removes recommended players who are in another section already.
    static void RemoveDuplicates(PageData& page) {
        // Two passes are needed because a recommended section can come before the others in the
        // page's order. If it holds players 7 and 9 and a later section holds 9, only 7 stays.
        // Players who appear in several other sections are kept in each of them.
        std::set<int> listedIds;
        for (auto& section : page.Sections | std::views::values) {
            if (section.Type == GameModuleType::RECOMMENDED) continue;
            for (auto& player : section.Players) listedIds.insert(player->User->UserId);
        }
        for (auto& section : page.Sections | std::views::values) {
            if (section.Type == GameModuleType::RECOMMENDED) {
                std::erase_if(
                    section.Players, [&](auto& player) { return listedIds.contains(player->User->UserId); });
            }
        }
    }

    // A section has either cards or players. It shows three players until it is expanded.
    static Ref<HomeLobbyCardsSectionConfig> LayoutOf(GameModuleType section, const GameCards& cards) {
        auto layout = Make<HomeLobbyCardsSectionConfig>();
        // Having no cards is taken to mean a section of players, so the caller has to leave out
        // sections that have neither.
        const bool listsPlayers = cards.empty();
        // The name of the enum value becomes part of the header, for example
        // "FRIENDS_SECTION:RECOMMENDED", so renaming a value changes the header, too.
        layout->HeaderText = listsPlayers ? "FRIENDS_SECTION:" + EnumName(section) : Text("");
        layout->CollapsedCap = listsPlayers ? 3 : 0;
        // All players share one template, whereas a section of cards needs one template per card,
        // in the order in which Hydrate gets the cards.
        if (listsPlayers) layout->Cards = {HomeLobbyCards::PVP_FRIEND_INVITE};
        for (auto& card : cards) layout->Cards.push_back(card->HomeLobbyTemplate);
        return layout;
    }

    void ShowSections(const PageData& page, const FriendsModuleClientConfig& config) {
        // Empties the list before releasing the panels whose controller pairs it was given.
        _sections.Clear(false);
        _panels.clear();
        bool showsFriends = false;
        for (auto& section : page.Sections | std::views::values) {
            const GameCards cards = EntryCardsOf(section.Type, config);
            // Drops sections without content, such as a list of players that came back empty or a
            // feature that isn't available, so that no bare header is shown.
            if (cards.empty() && section.Players.empty()) continue;
            // Recommended players don't count as friends. A page with only cards and
            // recommendations still sets _showDovo.
            showsFriends |= !section.Players.empty() && section.Type != GameModuleType::RECOMMENDED;
            auto& panel = *_panels.emplace_back(
                Make<Panel>(LayoutOf(section.Type, cards), StartContext::FriendsPageModule));
            panel.Hydrate(cards, section.Players);
            _sections.Add(panel.ControllerPair());
        }
        _totalFriends.Set(page.TotalFriends);
        // Set on every call, even if friends are shown. With 12 friends in total and none of them
        // in a section, it is NO_QUALIFIED_FRIENDS and _showDovo is true.
        _noFriendsReason.Set(
            page.TotalFriends > 0 ? NoFriendsReason::NO_QUALIFIED_FRIENDS : NoFriendsReason::NO_FRIENDS);
        _showDovo.Set(!showsFriends);
        _isScreenLoading.Set(false);
        // This runs after each reload, too, so the trigger can be checked more than once while the
        // page is open.
        if (Service<IMultiplayerService>()->IsMultiplayerVisible()) {
            Service<ITriggerService>()->CheckTrigger(
                Triggers::EnterFriendsPagePopupReplay, /*callback=*/nullptr, /*allowDynamic=*/false);
        }
    }

    std::shared_ptr<PageData> _pageData;  // the latest one; answers for older ones are ignored
    // Holds the panels for as long as _sections shows them.
    std::vector<Ref<Panel>> _panels;
    ObservableList<HomeLobbyGameSelectionPanelModel, Panel> _sections;
    Observable<bool> _isScreenLoading, _showDovo;  // _showDovo: the hint for players without friends
    Observable<NoFriendsReason> _noFriendsReason;
    Observable<int> _totalFriends, _numUsersPip;
    Observable<Action<>> _search{
        [] { Service<IPopupsService>()->OpenPopup(Make<UserSearchPopupContent::Config>()); }};
    Observable<Action<>> _clickMasterList{
        [] { Service<IPopupsService>()->OpenPopup(Make<MasterListPopupContent::Config>()); }};
    Service<FriendsPageService> _service;
    Connections _connections;
};

}

void RegisterFriendsPage() {
    REGISTER_PARTS(FriendsPagePopupContent);
}

}
