/*
 * Tests the timing of score entries, the comparison of a client's game with the server's, and
 * three screen parts. The tests of the parts follow one pattern: register the type, show a screen
 * that contains it, then drive it by an event, a model change or a direct call. Private
 * observables are read by name through an Observer.
 */
#include "spare/mode_parts.h"

#include <gtest/gtest.h>

#include "framework/binders/testing.h"
#include "framework/shell/api/popup.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/testing.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/turn_actions.h"

using namespace Lexaro;

TEST(ModeParts, ScoreEntriesEnterOneByOneAndThenFly) {
    const auto last = ScoreEntryTimes::Of(/*place=*/2, /*count=*/3, /*isFast=*/false);
    const auto fast = ScoreEntryTimes::Of(/*place=*/2, /*count=*/3, /*isFast=*/true);
    // Places count from zero, so 2 is the last of 3. It enters at 0.3 * 2 = 0.6 and flies at 0.3 *
    // 3 + 0.4 + 0.2 * 2 = 1.7. The fast speed of 2 halves that to 0.85.
    EXPECT_DOUBLE_EQ(last.Enters, 0.6);
    EXPECT_DOUBLE_EQ(last.Flies, 1.7);
    EXPECT_DOUBLE_EQ(fast.Flies, 0.85);
}

TEST(ModeParts, OnlyMissingPlayerMovesMakeAGameOutOfSync) {
    Kindrel::Testing::HeardLog log;
    GameDetailDto own, servers;
    for (auto* game : {&own, &servers}) game->Data.push_back(Make<ClassicLexaroDataParcel>());
    // This is a reference into the server's parcel, so the moves added below change `servers`
    // while `own` keeps an empty list.
    auto& moves = GetParcelOrFail<GameRulesDataParcel>(servers.Data)->Actions;
    moves.push_back(Make<GameOverAction>());
    EXPECT_TRUE(CheckIfGameIsInSync(own, servers));
    moves.push_back(Make<WordSubmitAction>());
    EXPECT_FALSE(CheckIfGameIsInSync(own, servers));
    // Exactly one message is expected, which also shows that the first, successful comparison
    // logged nothing.
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>{"Client/Server desync"});
}

struct ModeViews : BinderTest {};

TEST_F(ModeViews, AnAdventureStaysActiveUntilThePlayerGoesHome) {
    Parts::Register<IsPlayingAdventuresBinder>("IsPlayingAdventuresBinder");
    Show(R"("IsPlayingAdventuresBinder": {})");
    App::Step(0);
    const Observer isPlaying(&Part<IsPlayingAdventuresBinder>(), "_isPlayingAdventures");
    // The order of the rows matters. The store is a view the handler does not react to, so the
    // value stays true from the row before.
    const std::pair<NavigationViews, bool> cases[] = {
        {NavigationViews::GAME_ARENA_ADVENTURES, true},
        {NavigationViews::LOBBY_STORE, true},
        {NavigationViews::LOBBY_HOME, false},
    };
    for (auto [view, expected] : cases) {
        NavigationEvent to;
        to.View = view;
        DomainEvents::Raise(to);
        EXPECT_EQ(isPlaying.GetValue<bool>(), expected);
    }
}

TEST_F(ModeViews, ARoomShowsWhetherPackManiaAddsPacks) {
    Parts::Register<ArenaVureDuvidVM>("ArenaVureDuvidVM");
    Show(R"("ArenaVureDuvidVM": {})");
    auto& view = Part<ArenaVureDuvidVM>();
    const Observer hasPacks(&view, "_isVureDuvid");
    auto room = Make<LexaroArenaModel>();
    view.Bind(room);
    EXPECT_FALSE(hasPacks.GetValue<bool>());
    room->VureDuvidFixedEventId = "spring";
    // Setting the field does not update the view by itself. The raised change makes it read the
    // model again.
    room->RaiseChange();
    EXPECT_TRUE(hasPacks.GetValue<bool>());
}

TEST_F(ModeViews, ConfirmingTheQuitPopupLeavesAShowdown) {
    CommonServiceFactory::Register<IPopupsService, QuietPopups>();
    Parts::Register<ShowdownQuitMatchVM>("ShowdownQuitMatchVM");
    Show(R"("ShowdownQuitMatchVM": {})");
    int quits = 0;
    auto& popup = Part<ShowdownQuitMatchVM>();
    // Accept takes the callback from the config, so the config has to be set first.
    popup.popupConfig = Make<ShowdownQuitMatchVM::Config>([&] { ++quits; });
    popup.PopupSkeleton = &screen->Add<Popup>();
    popup.Accept();
    EXPECT_EQ(quits, 1);
}
