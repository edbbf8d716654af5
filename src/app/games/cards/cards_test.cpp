// Tests which cards a list has, in which order, and how the sections of the lobby choose among them.
#include <gtest/gtest.h>

#include "app/games/cards/game_card_data_service.h"
#include "app/games/cards/game_selection_panel.h"
#include "app/lobby/home_lobby_service.h"
#include "base/json.h"
#include "match/core/game_service.h"
#include "match/core/turn_service.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_events.h"
#include "platform/network/api/network_health_service.h"
#include "sdk/analytics/api/analytics_module.h"
#include "sdk/analytics/api/testing.h"

using namespace Lexaro;
using Services = CommonServiceFactory;
using enum GameCardState;
using CardKind = GameCardTemplates;
using Section = HomeLobbyCards;

namespace {

// SetGameState also gives the card its section kind, PVP_PLAY for a card in state PLAY, so the
// section tests need no more setup. `updated` orders cards of equal SortIndex before their ids do.
Ref<PvPGameCard> NewGameCard(Text id, GameCardState state, int64_t updated = 0) {
    auto card = Make<PvPGameCard>();
    card->Id = std::move(id);
    card->SetGameState(state);
    card->SecondarySortIndex = updated;
    return card;
}

// The id is the name of the kind, as SingleCardProvider sets it, so the expected strings can name
// fixed cards. Without a section the card keeps the zero value.
Ref<GameCardModelBase> NewFixedCard(CardKind kind, Section section = {}) {
    auto card = Make<StaticGameCard>();
    card->Id = EnumName(kind);
    card->Template = kind;
    card->HomeLobbyTemplate = section;
    return card;
}

// Joins the ids in list order with single spaces. An empty list gives an empty string.
std::string IdsOf(const GameCards& cards) {
    std::string ids;
    for (auto& card : cards) ids += Concat(ids.empty() ? "" : " ", card->Id);
    return ids;
}

}

// ---- Sort configs ----

TEST(CardSorting, EachListHasItsOwnOrderAndFilter) {
    auto blitz = [](Text id, GameCardState state) {
        auto card = NewGameCard(std::move(id), state);
        card->Template = CardKind::BLITZ;
        return card;
    };
    auto lockedDuels = NewFixedCard(CardKind::DUELS);
    lockedDuels->Locked = true;
    // Two of these cards, "seen" and UPDATE_NEEDED, appear in no expected list below. The locked
    // DUELS card is expected only under CREATE_GAME.
    const GameCards allCards{NewGameCard("waiting", WAITING), NewGameCard("nudge", NUDGE),
        NewGameCard("play", PLAY), NewGameCard("seen", EXPIRED), NewGameCard("over", RESULTS),
        blitz("blitz-waiting", WAITING), blitz("blitz-asked", CHALLENGE), lockedDuels,
        NewFixedCard(CardKind::PRACTICEBOT), NewFixedCard(CardKind::MATCH_ME),
        NewFixedCard(CardKind::UPDATE_NEEDED), NewFixedCard(CardKind::NEWGAME_CLASSIC)};
    const std::pair<GameCardContext, const char*> cases[] = {
        {GameCardContext::LOBBY,
            "NEWGAME_CLASSIC over play blitz-asked MATCH_ME nudge blitz-waiting waiting"},
        {GameCardContext::GAME, "NEWGAME_CLASSIC over play blitz-asked MATCH_ME"},
        {GameCardContext::CREATE_GAME, "NEWGAME_CLASSIC PRACTICEBOT DUELS"},
    };
    for (auto [context, shown] : cases) {
        // Each context gets a fresh copy of the list because Filter drops cards from the list it
        // is given. The copy holds references, so the cards themselves are shared between the
        // cases.
        auto cards = allCards;
        auto config = GameCardSortConfig::Default(context);
        config->Sort(cards);
        config->Filter(cards);
        // CompareTo returns -1, 0 or 1, so `< 0` makes it the strict "less than" that sort needs.
        // It compares SortIndex, SecondarySortIndex and then Id. The id keeps the result
        // repeatable, since this sort may swap equal elements.
        std::ranges::sort(cards, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
        EXPECT_EQ(IdsOf(cards), shown);
    }
}

// The maximum of 2 applies to the games a, b and c, so the first one, a, goes. NEWGAME stays and
// takes none of the two places. The expired card is not counted either: with it there would be
// four games, and b would have to go too.
TEST(CardSorting, TheFirstGamesAreDroppedAboveTheMaximum) {
    auto config = FromJson<GameCardSortConfig>(R"({"PVP_MAXIMUM": 2})");
    GameCards cards{NewGameCard("a", PLAY), NewGameCard("b", PLAY), NewFixedCard(CardKind::NEWGAME),
        NewGameCard("c", WAITING), NewGameCard("hidden", EXPIRED)};
    config->Sort(cards);
    config->Filter(cards);
    EXPECT_EQ(IdsOf(cards), "b NEWGAME c");
}

// ---- A list ----

namespace {

// Gives a real GameCardDataService its surroundings and records what it publishes. `listening` is
// declared after `updates`, so it is destroyed before the vector its handler writes to.
struct CardList : testing::Test {
    struct Network : INetworkHealthService {
        Ref<::Harbix::NetworkHealthModel> NetworkHealthModel() const override { return nullptr; }
        bool IsReachable() const override { return true; }
        NetworkHealthStatus Status() const override { return {}; }
    };
    static Ref<DynamicContentRule> MakeRule(int priority, bool active) {
        auto dto = Make<LocalTriggerDTO>();
        dto->Priority = priority;
        auto rule = Make<DynamicContentRule>(dto);
        if (!active) rule->ForceExpire();
        return rule;
    }
    // Read ignores its arguments and returns all models, which leaves the choice by context, rule
    // and priority to GameCardDataService::GetConfig.
    struct Configs : IDynamicConfigService {
        std::vector<Ref<DynamicConfigModel>> models;
        std::vector<Ref<DynamicConfigModel>> Read(Type, const RecordType&, bool) override { return models; }
    };
    // A provider that is ready only when the test calls `answer`.
    struct SlowProvider : BaseGameCardData {
        Answer<>& answer;
        SlowProvider(GameCardDataService& list, Answer<>& answer) : BaseGameCardData(list), answer(answer) {}
        // The request stays open after Init returns, so the list cannot complete until the test
        // calls or clears `answer`.
        void Init() override { answer = _list.BeginRequest(); }
    };

    Ref<Configs> configs = Make<Configs>();
    std::vector<std::string> updates;
    Connection listening = DomainEvents::RegisterDomainEventHandler<GameCardUpdateEvent>(
        [this](auto& e) { updates.push_back(IdsOf(e.Cards)); });

    // The list reads its config and the network state in its constructor, so the services must be
    // registered before a test creates one.
    CardList() {
        Services::Register<IClock, Clock>();
        Services::Register<IHomeLobbyService, HomeLobbyService>();
        Services::Register<INetworkHealthService, Network>();
        Services::Register<ILexaroGameService, LexaroGameService>();
        Services::Register<ILexaroTurnService, LexaroTurnService>();
        Services::Register<IDynamicConfigService>(configs);
    }
};

}

TEST_F(CardList, UsesTheFirstActiveConfigOfHighestPriority) {
    auto add = [&](GameCardContext context, Ref<DynamicContentRule> rule) {
        auto config = GameCardSortConfig::Default(context);
        config->Rule = rule;
        config->FeatureId = int(configs->models.size()) + 1;
        configs->models.push_back(config);
    };
    // The list is created while there are no models and so starts with a default config. It reads
    // the models added below only when OnUpdate is raised.
    GameCardDataService list(GameCardContext::LOBBY);
    EXPECT_EQ(list.Config().PVP_PLAY, 118);

    // These configs get the ids 1 to 6.
    add(GameCardContext::LOBBY, nullptr);
    for (int priority : {5, 9, 9}) add(GameCardContext::LOBBY, MakeRule(priority, /*active=*/true));
    add(GameCardContext::GAME, MakeRule(/*priority=*/20, /*active=*/true));
    add(GameCardContext::LOBBY, MakeRule(/*priority=*/30, /*active=*/false));
    // Of the six configs, 5 is for another context and 6 has an expired rule. Config 1 has no rule
    // and ranks below any priority. Configs 3 and 4 share the highest priority, 9, and the first
    // of them wins.
    configs->OnUpdate.Raise();
    EXPECT_EQ(list.Config().FeatureId, 3);
}

TEST_F(CardList, WaitsForItsProvidersUnlessTheyDropTheAnswer) {
    // Declared before the list because the provider keeps a reference to it, and so that it can
    // still be called after the list is destroyed.
    Answer<> answer;
    bool loaded = false;
    auto list = std::make_unique<GameCardDataService>(GameCardContext::LOBBY);
    GameCardDataService::Providers providers;
    providers.push_back(std::make_unique<SlowProvider>(*list, answer));
    list->Load(std::move(providers), [&](auto) { loaded = true; });

    // Removing "a" changes the cache at once, but the provider's request is still open, so
    // TryComplete returns before it calls back or publishes.
    list->Cache = {NewGameCard("a", PLAY), NewGameCard("b", PLAY)};
    GameRemovedEvent::Raise("a");
    EXPECT_FALSE(loaded);
    EXPECT_TRUE(updates.empty());

    // The provider drops the answer without calling it.
    answer = nullptr;
    // A dropped answer counts as a finished request. The counter falls to 0, and the list is
    // published once, with only "b" left.
    Frame::Step(0.1);
    EXPECT_TRUE(loaded);
    EXPECT_EQ(updates, std::vector<std::string>{"b"});

    // An answer that comes after the list is gone does nothing.
    list->Refresh();
    // The new request holds the list weakly. Once the list is destroyed, the call finds nothing to
    // complete, and the number of updates stays at 1.
    list.reset();
    answer();
    EXPECT_EQ(updates.size(), 1u);
}

// ---- Sections ----

namespace {

struct CardSection : testing::Test {
    Ref<HomeLobbyCardsSectionConfig> config;
    Ref<HomeLobbyGameSelectionPanelController> panel;

    CardSection() {
        Services::Register<IHomeLobbyService, HomeLobbyService>();
        Services::Register<IAnalyticsEventApi, QuietAnalytics>();
        Services::Register<IScreenContextService, QuietScreenContext>();
    }
    // Makes a new panel for each call, so a section expanded by one case starts collapsed in the
    // next.
    void Configure(int collapsed, int expanded, std::vector<Section> kinds) {
        config = Make<HomeLobbyCardsSectionConfig>();
        config->CollapsedCap = collapsed;
        config->ExpandedCap = expanded;
        config->Cards = std::move(kinds);
        panel = Make<HomeLobbyGameSelectionPanelController>(config, StartContext::MainLobby);
    }
    std::string ShownCards() const {
        GameCards cards;
        for (auto& model : panel->Model->GameCards) cards.push_back(model->GameCardModelBase);
        return IdsOf(cards);
    }
};

}

// The cards are given out of order to show that those of one kind are sorted by `updated`, while
// the kinds follow the order of the config: PVP_RESULTS before PVP_PLAY gives "d b c".
// MATCH_ME_LIVE has no section and is expected in none.
TEST_F(CardSection, ShowsItsKindsInOrderUpToALimit) {
    const GameCards cards{NewFixedCard(CardKind::MATCH_ME, Section::MATCH_ME), NewGameCard("c", PLAY, 3),
        NewGameCard("a", WAITING, 1), NewGameCard("d", RESULTS, 4), NewGameCard("b", PLAY, 2),
        NewFixedCard(CardKind::MATCH_ME_LIVE), NewFixedCard(CardKind::PRACTICEBOT, Section::PRACTICEBOT)};
    using enum HomeLobbyCards;
    // A collapsed section keeps one place for each of its kinds, even if that exceeds the limit.
    // With limit 3, PVP_ALL gets two places and MATCH_ME one. ARENA keeps its place though it has
    // no card, which leaves "a b". Five kinds show five cards despite the limit of 3. An expanded
    // section keeps no places: limit 4 gives "a b c d" without MATCH_ME. `expanded` is null where
    // no card is left to reveal.
    struct {
        int collapsedCap, expandedCap;  // 0: no limit
        std::vector<Section> kinds;
        const char *collapsed, *expanded;
    } cases[] = {
        {0, 0, {PVP_ALL}, "a b c d", nullptr},
        {4, 6, {PVP_ALL}, "a b c d", nullptr},
        {0, 0, {PVP_RESULTS, PVP_PLAY}, "d b c", nullptr},
        {3, 4, {PVP_ALL, MATCH_ME}, "a b MATCH_ME", "a b c d"},
        {3, 0, {ARENA, PVP_ALL}, "a b", "a b c d"},
        {3, 9, {PVP_PLAY, PVP_WAITING, PVP_RESULTS, MATCH_ME, PRACTICEBOT}, "b a d MATCH_ME PRACTICEBOT",
            "b c a d MATCH_ME PRACTICEBOT"},
        {2, 0, {PVP_WAITING, MATCH_ME, PRACTICEBOT}, "a MATCH_ME PRACTICEBOT", nullptr},
    };
    for (auto& c : cases) {
        Configure(c.collapsedCap, c.expandedCap, c.kinds);
        panel->Hydrate(cards);
        EXPECT_EQ(ShownCards(), c.collapsed);
        EXPECT_EQ(panel->Model->CanBeExpanded, c.expanded != nullptr) << c.collapsed;
        if (!c.expanded) continue;
        panel->ToggleExpand();
        EXPECT_EQ(ShownCards(), c.expanded);
    }
}

TEST_F(CardSection, CountsHiddenCardsAndCollapsesWhenFewRemain) {
    Configure(/*collapsed=*/1, /*expanded=*/0, {Section::PVP_PLAY});
    const GameCards cards{NewGameCard("a", PLAY), NewGameCard("b", PLAY), NewGameCard("w", WAITING)};
    panel->Hydrate(cards);
    EXPECT_EQ(ShownCards(), "a");
    // The pips count "b", which the limit hides, but not "w", whose kind is not in this section.
    EXPECT_EQ(CountPips({config}, cards), 2);

    panel->ToggleExpand();
    // New cards do not collapse an expanded section, and an expanded limit of 0 lets all three
    // show.
    panel->Hydrate({NewGameCard("a", PLAY), NewGameCard("b", PLAY), NewGameCard("c", PLAY)});
    EXPECT_EQ(ShownCards(), "a b c");

    // A single card leaves nothing to expand, so the section collapses and stays so.
    panel->Hydrate({NewGameCard("a", PLAY)});
    panel->Hydrate({NewGameCard("a", PLAY), NewGameCard("b", PLAY)});
    EXPECT_EQ(ShownCards(), "a");
}
