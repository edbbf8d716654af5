// Tests the download of content packages from the real game server, also over a connection that breaks off.
#include <gtest/gtest.h>
#include <zip.h>

#include "base/files.h"
#include "engine/asset.h"
#include "engine/device.h"
#include "platform/foundation/api/records/content_routes.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/testing.h"
#include "platform/network/raw_download.h"
#include "platform/services/dlc_storage.h"
#include "platform/services/downloadable_content.h"
#include "platform/services/user_service.h"
#include "server/core/testing.h"

using namespace Lexaro;

namespace {

// Runs a game server with its own folder, in which the tests place packages, and points the
// network service to it. OfferPackage returns the manifest entry that the server makes from such a
// file, and TryDeploy waits until a storage has dealt with it.
struct ContentPackages : testing::Test {
    Server::Testing::TestServer server;
    const std::filesystem::path offered = server.Folder() / "downloads";

    ContentPackages() {
        CommonServiceFactory::Register<ISerializer>(Make<Serializers>());
        CommonServiceFactory::Register<IClock, Clock>();
        Service<NetworkService>()->BaseUrl = server.Url();
    }
    // Puts a package on the server. Returns its entry in the manifest, or null.
    Ref<ContentItem> OfferPackage(const std::string& name, ByteView content) {
        WriteFile(offered / name, content);
        Server::Testing::Client client(server);
        client.Register();
        const auto manifest = client.Get<GetContentResponseV2>("content/v2/Phone/High")->ToV1Response();
        // The server names a package after its file without the extension, so "winter.bin" is
        // found as "winter".
        auto found = std::ranges::find(
            manifest->Content, Text(name.substr(0, name.find('.'))), [](auto& item) { return item->Item; });
        return found == manifest->Content.end() ? nullptr : *found;
    }
    static bool TryDeploy(DlcStorage& storage, const Ref<ContentItem>& item) {
        std::optional<bool> deployed;
        storage.DeployItem(item, [&](bool success) { deployed = success; });
        // The callback writes to a local variable, so this function mustn't return before it has
        // run. If DeployItem answers at once, the loop has nothing to wait for.
        Kindrel::Testing::PretendServer::RunUntil([&] {
            // The game looks for archives while another thread unpacks the package.
            Engine::Archive::Named("missing.ab");
            return deployed.has_value();
        });
        return *deployed;
    }
    Bytes Zip(const std::string& entry) {
        const auto file = server.Folder() / "made.zip";
        int error = 0;
        // Each call replaces the same file, and truncating it keeps the entry of an earlier
        // archive out of the new one.
        zip_t* zip = zip_open(file.c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
        // The library reads the buffer only in zip_close and doesn't free it, as the last argument
        // of the source is 0. A string literal lives long enough for that. The entry name is
        // stored as given, so a test can make one that leads outside.
        zip_file_add(zip, entry.c_str(), zip_source_buffer(zip, "hello", 5, 0), 0);
        zip_close(zip);
        return *ReadFile(file);
    }
};

}

TEST_F(ContentPackages, AnInterruptedDownloadIsResumed) {
    Bytes content(5'000'000);
    // The bytes depend on their position, so the comparison at the end notices a lost or misplaced
    // piece. For example, byte 9 is 279 >> 8, which is 1.
    for (size_t i = 0; i < content.size(); ++i) content[i] = uint8_t(i * 31 >> 8);
    auto item = OfferPackage("winter.bin", content);
    ASSERT_TRUE(item);
    std::vector<float> progress;
    auto heard = DomainEvents::RegisterDomainEventHandler<DownloadRawContentProgressEvent>([&](auto& news) {
        progress.push_back(news.Progress);
        // Breaks the connection in the middle of the transfer, and only once, because the list
        // grows with each report.
        if (progress.size() == 2) server.Restart();
    });
    DlcStorage storage(1 << 30);

    ASSERT_TRUE(TryDeploy(storage, item));
    // A download that began again after the restart would report more than five pieces, and its
    // progress would fall back.
    EXPECT_EQ(progress.size(), 5u) << "No piece is downloaded twice";
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_EQ(
        ReadFile(*storage.GetCachedContentDataFilename("winter", DlcStorage::NonZippedContentsFilename)),
        content);

    // Uses the same folder and registry file as the first storage, so it knows "winter" and its
    // 5,000,000 bytes, far above its limit of 10.
    DlcStorage small(10);
    small.LockItem("winter");
    // The list of outdated packages is empty, so only the size can be a reason to delete.
    small.DeleteObsoleteItemsFromDisk({});
    EXPECT_TRUE(small.HasItemInDisk("winter")) << "The package is in use";
    small.ReleaseLock("winter");
    small.DeleteObsoleteItemsFromDisk({});
    EXPECT_FALSE(small.HasItemInDisk("winter")) << "The package is too large for this storage";
}

TEST_F(ContentPackages, DamagedFilesAndOutsidePathsAreRefused) {
    DlcStorage storage(1 << 30);
    auto good = OfferPackage("good.zip", Zip("texts/hello.txt"));
    ASSERT_TRUE(TryDeploy(storage, good));
    EXPECT_EQ(AsChars(*ReadFile(*storage.GetCachedContentDataFilename("good", "texts/hello.txt"))), "hello");

    auto damaged = OfferPackage("damaged.zip", Zip("hello.txt"));
    // Has the form of an MD5 hash but doesn't fit the file, so all four attempts download it and
    // fail before unpacking.
    damaged->ContentHash = "0123456789abcdef0123456789abcdef";
    EXPECT_FALSE(TryDeploy(storage, damaged));

    auto outside = OfferPackage("outside.zip", Zip("../../outside.txt"));
    EXPECT_FALSE(TryDeploy(storage, outside));
    // The exception comes before the rename, so no folder with the package's name appears.
    EXPECT_FALSE(storage.HasItemInDisk("outside"));

    // Now the package name itself leads outside, which Deploy refuses without a download.
    outside->Item = "../outside";
    EXPECT_FALSE(TryDeploy(storage, outside));
    EXPECT_FALSE(storage.GetCachedContentDataFilename("good", "../../outside.txt"));
}

TEST_F(ContentPackages, AreFoundByAliasAndRestoredIfAFileIsMissing) {
    // The service doesn't request anything until a user is logged in.
    Service<UserService>()->User = Make<DeviceUserDto>();
    // Packages from earlier tests would otherwise be taken for deployed ones.
    std::filesystem::remove_all(Engine::Device::DataFolder() / "DownloadableContent");
    WriteFile(offered / "asset-mapping.json", R"({"season": "winter"})");
    OfferPackage("winter.zip", Zip("hello.txt"));
    Server::Testing::Client client(server);
    client.Register();
    Service<NetworkService>()->SessionToken = client.token;
    auto content = Make<DownloadableContentService>(1 << 30);

    // "season" is only an alias, so it is found once both the mapping and the manifest have
    // arrived.
    Kindrel::Testing::PretendServer::RunUntil(
        [&] { return content->GetContentManifestItem("season") != nullptr; }, 0.01);
    auto read = [&](const char* file) {
        // The outer optional tells whether the callback has run, the inner one whether there was a
        // file.
        std::optional<std::optional<Bytes>> received;
        content->GetContentData("season", file, [&](const std::optional<Bytes>& bytes) { received = bytes; });
        Kindrel::Testing::PretendServer::RunUntil([&] { return received.has_value(); }, 0.01);
        return *received ? std::string(AsChars(**received)) : "";
    };

    EXPECT_EQ(read("hello.txt"), "hello");
    // The package is on disk but lacks this file, so the service deletes it. The next read has to
    // download it again.
    EXPECT_EQ(read("other.txt"), "");
    EXPECT_EQ(read("hello.txt"), "hello") << "The whole package is downloaded again";

    std::filesystem::rename(offered / "winter.zip", offered / "spring.zip");
    // Asks directly, because the service's own routine pauses for an hour after a success.
    content->UpdateContent(nullptr);
    Kindrel::Testing::PretendServer::RunUntil(
        [&] { return content->GetContentManifestItem("spring") != nullptr; }, 0.01);
}
