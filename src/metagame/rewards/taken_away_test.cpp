// What shows a chest's prizes is taken away at each of its moments: by a notice, a link, a restart and a server that is gone. The
// prizes are the player's all the same, and his purse is the server's.
#include <gtest/gtest.h>

#include "engine/app.h"
#include "engine/hand.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/board/testing.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "metagame/api/records/economy_routes.h"
#include "metagame/collections/requests.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/games/api/deep_link_service.h"
#include "social/api/inbox_model.h"
#include "social/api/inbox_service.h"

using namespace Lexaro;

namespace {

struct TakenAway : testing::Test, RunningMatch {
    using Step = std::function<void()>;
    struct Moment {
        const char* name;
        Step reach;  // from the one before; the first only asks
    };
    Service<ILexaroProfileService> profile;
    Service<IPopupsService> popups;
    Service<IInboxService> inbox;
    Service<INavigationService> navigation;

    void Pass(double seconds) {
        for (const double end = Time::Unscaled() + seconds; Time::Unscaled() < end;) Frame(0.1);
    }

    // ---- What happens ----

    static void FollowNotice() {
        DomainEvents::Raise(DeepLinkActivatedDomainEvent{Make<DeepLinkRoute>(IDeepLinkService::FormatDeepLink(nullptr, TopLevelRoute::COIN_STORE), true)});
    }
    static void FollowLink() { Service<IDeepLinkService>()->GenerateDeepLink(TopLevelRoute::GEM_STORE); }
    void Restart() {
        purseDiffers = true;  // it ends at once
        Quit();
        purseDiffers = false;
        Start();
    }
    void LoseServer() {
        std::string faults = "faults=cut";  // it has done what was asked, and nobody hears of it
        for (int i = 0; i < 200; ++i) faults += ",503";
        TellServer(faults);
    }
    void FindServer() {
        Pass(8);
        TellServer("faults=");
        Pass(8);
    }

    // ---- Afterwards ----

    void PressOn() {
        for (const char* button : {"Floating/Buttons/NextStep", "Collect", "Skip", "Summary/Done", "Open/Done", "Onward/Continue", "Page/Continue", "Choice/Later",
                                   "Card/Close", "Accept", "Anywhere"}) {
            if (Sees(button) && Hand::Obstacle(button).empty()) return Hand::Tap(button);
        }
    }
    void CloseAll() {
        Until([&] {
            if (popups->IsPopupOpen()) PressOn();
            Pass(0.5);
            return !popups->IsPopupOpen() && !popups->IsLoadingAnyPopup();
        }, 90);
    }
    void TakeWhatWaits() {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        CloseAll();
        bool isFresh = false;
        inbox->Refresh(true, [&](auto&&) { isFresh = true; });
        Until([&] { return isFresh; });
        for (auto& letter : inbox->GetInbox()) {
            bool isClaimed = false;
            inbox->Claim(letter, [&] { isClaimed = true; });
            Until([&] { return PressOn(), Pass(0.5), isClaimed; }, 90);
        }
        CloseAll();
    }
    void ExpectTheServersPurse() {
        const auto answer = Ask(Api::GetFullInventory());
        Until([&] { return answer.Ready(); });
        ASSERT_TRUE(answer.Result()->Data);
        for (auto& [key, line] : answer.Result()->Data->OwnedItems) EXPECT_EQ(profile->GetInventory(key), line->Count) << key;
    }
    int Unopened(std::string_view kind) {
        const auto answer = Ask(Api::GetFullInventory());
        Until([&] { return answer.Ready(); });
        int count = 0;
        for (auto& [key, line] : answer.Result()->Data->OwnedItems) count += key.View().starts_with(kind) ? line->Count : 0;
        return count;
    }

    void TakeAway(const Step& earn, const std::vector<Moment>& moments, const std::function<bool()>& isPaid) {
        TakeWhatWaits();
        const std::pair<const char*, Step> ways[] = {
            {"a notice", [&] { FollowNotice(); }}, {"a link", [&] { FollowLink(); }}, {"a restart", [&] { Restart(); }}, {"a lost server", [&] { FindServer(); }}};
        for (auto& [way, happens] : ways) {
            for (size_t last = 0; last < moments.size(); ++last) {
                SCOPED_TRACE(Concat(way, ", ", moments[last].name));
                const bool isLost = way == std::string_view("a lost server");
                earn();
                for (size_t i = 0; i <= last; ++i) {
                    if (isLost && i == 0 && last == 0) LoseServer();
                    moments[i].reach();
                }
                if (isLost && last > 0) LoseServer();
                happens();
                Pass(3);
                ExpectTheServersPurse();
                TakeWhatWaits();
                if (!isPaid()) TakeWhatWaits();  // a start sends packs to the inbox once it knows of them
                EXPECT_TRUE(isPaid());
                ExpectTheServersPurse();
            }
        }
    }
    const std::vector<Moment> chestMoments{
        {"as it opens", [this] { AwaitPopup("PrizeBox_Popup"); }},
        {"at its first prize", [this] { Await("TapHint"); }},
        {"at its summary", [this] { Tap("Skip"), Await("Summary/Done"); }},
        {"as its prizes fly", [this] { Tap("Summary/Done"), Wait(0.1); }},
    };
    std::vector<Moment> ChestAskedFor(Step ask) const {
        std::vector<Moment> moments{{"as it is asked for", std::move(ask)}};
        std::ranges::copy(chestMoments, std::back_inserter(moments));
        return moments;
    }
};

}

TEST_F(TakenAway, AChest) {
    Start();
    Text id;
    auto earn = [&] {
        Give("PrizeBox.Wood");
        const auto listed = Ask(Api::ListPrizeBoxes());
        Until([&] { return listed.Ready(); });
        id = listed.Result()->Data->PrizeBoxes.at(0)->Id;
    };
    auto open = [&] { Service<IPrizeBoxService>()->Show("Test", HarbixRewardModel::Parse("PrizeBox.Wood", 1, {id}), nullptr); };
    TakeAway(earn, ChestAskedFor(open), [&] { return Unopened("PrizeBox.") == 0; });
}
