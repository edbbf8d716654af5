/*
 * Runs an ArchiveWatch and FindArchive on a real temporary folder, with one client listening on a
 * Push. The folder first gains an archive and is later removed. After each change the watch runs
 * twice and the client's messages are read once, so a second notice for the same change would fail
 * the test.
 */
#include "server/core/archives.h"

#include <gtest/gtest.h>

#include "base/files.h"
#include "base/json.h"
#include "server/core/push.h"
#include "server/core/site.h"

using namespace Lexaro::Server;

TEST(ServedArchives, ClientsAreToldWhenTheFolderChanges) {
    const auto folder = std::filesystem::path(testing::TempDir()) / Concat("served", getpid());
    CommonServiceFactory::Register<Site>(
        Make<Site>(Site{.uploads = {}, .downloads = {}, .archives = folder}));
    Push push;
    const Text socket = ParseJson(push.Handle("POST", "push", "key=lexaro", "").text)["socket"].ToText();
    ArchiveWatch watch(push);
    // Nothing has changed since the watch was made, so a notice from here would later be counted
    // as a second one.
    watch.NotifyOfChanges();
    // Checks that the client has been told once that the archives have changed.
    auto expectOneNotice = [&] {
        const Value messages = ParseJson(push.Handle("GET", Concat("push/", socket), "", "").text);
        ASSERT_EQ(messages.As<Value::List>().size(), 1u);
        EXPECT_NE(messages.As<Value::List>()[0]["data"].ToText().View().find("FlushAssetManifestEvent"),
            std::string::npos);
    };

    WriteFile(folder / "dlc/events/spring.ab", "PK");
    watch.NotifyOfChanges();
    watch.NotifyOfChanges();
    expectOneNotice();
    EXPECT_TRUE(FindArchive("1/dlc/events/spring.ab/7.ab"));
    for (auto* invalidPath :
        {"1/../served/dlc/events/spring.ab/7.ab", "1/dlc/events/7.ab", "1/", "spring.ab", ""}) {
        EXPECT_FALSE(FindArchive(invalidPath)) << invalidPath;
    }

    std::filesystem::remove_all(folder);
    watch.NotifyOfChanges();
    watch.NotifyOfChanges();
    expectOneNotice();
    // This file lies beside the folder, so remove_all has not deleted it.
    std::filesystem::remove(folder.string() + ".offered");
}
