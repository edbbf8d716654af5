/*
 * Tests which dialogs and restarts follow from the server's version status. FakeDevice stands in
 * for both the native dialogs and the teardown service: it keeps the buttons of the shown dialog
 * and the reasons of the restarts. Each Check puts the current `status` on the server and lets the
 * manager handle it, so a test changes `status` and then checks again.
 */
#include "app/startup/deprecation_manager.h"

#include <gtest/gtest.h>

#include "engine/http.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/shell/api/native_popups.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/clock.h"
#include "platform/network/testing.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

namespace {

// The device's dialogs, and restarts of the client.
struct FakeDevice : BaseService, INativePopupsService, QuietTeardown {
    static constexpr size_t Accept = 0, Later = 1;  // the buttons' places in the dialog
    std::vector<Button> buttons;  // of the dialog that is shown
    std::vector<Text> restarts;
    void DisplayConfirmationDialog(Text, Text, std::vector<Button> given, Action<>) override {
        buttons = std::move(given);
    }
    void Teardown(const Text& reason, bool, bool) override { restarts.push_back(reason); }
    void Press(size_t button) {
        // The buttons are taken away before the action runs, because the action may open the next
        // dialog and fill them again. If no dialog is shown, `at` throws.
        auto shown = std::exchange(buttons, {});
        shown.at(button).action();
    }
};

struct Deprecation : testing::Test {
    PretendServer server;
    Ref<FakeDevice> device = Make<FakeDevice>();
    Ref<VersionStatusResponse> status = Make<VersionStatusResponse>();
    DeprecationManager manager;

    Deprecation() {
        PlayerPrefsProxy::DeleteAll();
        CommonServiceFactory::Register<IClock, Clock>();
        CommonServiceFactory::Register<INativePopupsService>(device);
        CommonServiceFactory::Register<ITeardownService>(device);
        // ShowDialog shows nothing without a message and an accept text.
        status->Message = "News";
        status->AcceptButtonText = "OK";
        status->CancelButtonText = "Later";
    }
    void Check() {
        server.Answer("versionstatus", Response::Success<VersionStatusResponse>(status));
        // The list of routes grows over the whole test, so a new request shows only by comparison
        // with the count before.
        size_t before = server.Routes().size();
        manager.Refresh();
        server.RunUntil([&] { return server.Routes().size() > before; });
        server.Pass(10);  // so that the manager has handled the answer
    }
};

}

TEST_F(Deprecation, AnOptionalUpdateIsOfferedOnceAndAForcedOneStays) {
    status->UpdateAvailable = true;
    // An optional update without an address isn't offered.
    status->DownloadUrl = "nowhere";
    Check();
    ASSERT_EQ(device->buttons.size(), 2);
    device->Press(FakeDevice::Later);
    EXPECT_TRUE(manager.Resolved());

    Check();
    EXPECT_TRUE(device->buttons.empty());

    status->Status = VersionStatus::Deprecated;
    Check();
    // The forced dialog comes back with its single button, as it can't be cancelled.
    device->Press(FakeDevice::Accept);
    EXPECT_EQ(device->buttons.size(), 1) << "The player can't go on, so the dialog opens again";
}

TEST_F(Deprecation, EachOrderToClearTheCachesIsObeyedOnce) {
    status->ClearLocalCacheDate = DateTime(2001, 1, 1);
    // The first check saves the current time, as there is no preference yet. The second compares
    // 2001 with it and ignores the order.
    Check();
    Check();
    EXPECT_TRUE(device->restarts.empty()) << "The order is older than this device's first start";

    // This date is later than the saved one, so the first check restarts and saves 2900. The
    // second finds the same date and does nothing.
    status->ClearLocalCacheDate = DateTime(2900, 1, 1);
    Check();
    Check();
    EXPECT_EQ(device->restarts.size(), 1);
}
