// Tests the archives and pictures that are downloaded from servers.
#include <gtest/gtest.h>

#include "base/files.h"
#include "base/pool.h"
#include "engine/app.h"
#include "engine/device.h"
#include "engine/image.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/assets/api/load_asset_task.h"
#include "framework/assets/asset_service.h"
#include "framework/assets/device_tiers.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/teardown_service.h"
#include "framework/shell/api/testing.h"
#include "platform/foundation/testing.h"
#include "platform/network/testing.h"
#include "platform/services/disk_service.h"
#include "all_features.h"
#include "server/core/testing.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

namespace {

// Writes down the reasons for a restart instead of carrying it out, so that a test can check them.
struct Restarts : QuietTeardown {
    std::vector<Text> reasons;
    void QueueTeardown(const Text& reason, bool, bool) override { reasons.push_back(reason); }
};

struct Downloads : testing::Test {
    PretendServer server;
    Ref<Restarts> restarts = Make<Restarts>();
    Ref<IAssetService> assets;
    Service<AssetBundleConfigManager> manifest;

    // Files and settings from earlier tests are deleted before the features are registered, so
    // nothing old can be read. The recorder and the new asset service are registered last, to take
    // the place of those that the features bring.
    Downloads() {
        std::filesystem::remove_all(Device::DataFolder());
        PlayerPrefsProxy::DeleteAll();
        RegisterAllFeatures();
        CommonServiceFactory::Register<ITeardownService>(restarts);
        RestartAssetService();
    }
    ~Downloads() override { App::ShutDown(); }
    // Replaces the service, as if the game had been restarted. What is on the device stays there.
    void RestartAssetService() {
        // Work in the pool may still be writing files. It has to end first, or the new service
        // might not find them on the device.
        PretendServer::RunUntil(TryFinishPoolWork);
        assets = Make<AssetService>();
        CommonServiceFactory::Register<IAssetService>(assets);
    }

    void RefreshManifest() {
        bool isAnswered = false;
        // The callback holds a reference to a local variable, so this method must not return
        // before the answer has come.
        assets->RefreshManifest([&] { isAnswered = true; }, NetworkRequestPriority::Alone);
        PretendServer::RunUntil([&] { return isAnswered; });
    }
    // Has the server offer these archives, and waits until the client knows. `paths` has an address for each
    // name.
    void OfferArchives(const std::map<Text, Text>& paths) {
        auto list = Make<AssetBundlesGetResponse>();
        // The addresses in the list are relative and are appended to this one, which therefore
        // ends with a slash.
        list->CdnUrl = server.Address() + "/";
        list->LastModified = DateTime(2030, 1, 1);
        for (auto& [name, path] : paths) {
            auto entry = Make<AssetBundleDto>();
            entry->Path = path;
            list->AssetBundles.Set(name, entry);
        }
        server.Answer("assetbundles", Response::Success<AssetBundlesGetResponse>(list));
        RefreshManifest();
    }
    static PretendServer::Handler FileResponse(const Bytes& bytes) {
        // The handler answers later, so it keeps its own copy of the bytes.
        return [bytes](auto&, auto& response) {
            response.set_content(std::string(AsChars(bytes)), "application/octet-stream");
        };
    }
    static PretendServer::Handler ArchiveResponse() {
        // Whatever name a test offers, it receives this archive. That is why the tests can ask for
        // "coin" in it.
        return FileResponse(*ReadFile(Device::ContentFolder() / "archives/ui/common.ab"));
    }
    static PretendServer::Handler PictureResponse(int width, int height = 2) {
        return FileResponse(Texture(Bitmap(width, height, {9, 9, 9, 255})).EncodePng());
    }
    // Returns how often the client has asked for this address.
    int RequestCount(std::string_view route) {
        return int(std::ranges::count(server.Calls(), route, &PretendServer::Call::route));
    }

    Ref<Sprite> LoadSprite(const AssetConfig& config) {
        // The optional tells a missing answer from a null sprite, which is the answer when loading
        // fails.
        std::optional<Ref<Sprite>> result;
        // The connection must be kept until the answer comes, because dropping it withdraws the
        // request.
        auto load = assets->LoadAsset<Sprite>(config, [&](auto& sprite) { result = sprite; });
        PretendServer::RunUntil([&] { return result.has_value(); });
        return *result;
    }
    Ref<CompressedImageDto> ImageAt(std::string_view path, int version = 0) {
        auto image = Make<CompressedImageDto>();
        image->OriginalUrl = Concat(server.Address(), path);
        image->Version = version;
        return image;
    }
    // Returns the width of the picture at this address, or 0 if there is none.
    int WidthOf(std::string_view path, int version = 0) {
        std::optional<int> width;
        // A failed load calls back with null, which becomes a width of 0. The wait therefore ends
        // in both cases.
        auto load = assets->LoadTextureFromUrl(
            *ImageAt(path, version), [&](auto& texture) { width = texture ? texture->Width() : 0; });
        PretendServer::RunUntil([&] { return width.has_value(); });
        return *width;
    }
};

}

TEST_F(Downloads, FailedArchivesAreRetriedAndGoodOnesKeptOnDisk) {
    OfferArchives({{"DLC/Events/Spring.ab", "12/dynamic/spring.ab/5.ab"}});
    // The answers are given in this order: an error status, a page that isn't an archive, and a
    // real archive. The load has to get past the first two.
    server.SetFaults({PretendServer::Status(500), FileResponse(AsBytes("<html>")), ArchiveResponse()});

    // A caller that withdraws gets no answer.
    bool isAnswered = false;
    auto withdrawn =
        assets->LoadAsset<Sprite>({"gem", "dlc/events/spring.ab"}, [&](auto&) { isAnswered = true; });
    // Assigning an empty connection withdraws this caller. The next load wants another sprite from
    // the same archive and must still succeed.
    withdrawn = {};
    EXPECT_TRUE(LoadSprite({"coin", "dlc/events/spring.ab"}));
    EXPECT_FALSE(isAnswered);
    EXPECT_EQ(RequestCount("12/dlc/spring.ab/5.ab"), 3);

    RestartAssetService();
    EXPECT_TRUE(LoadSprite({"coin", "dlc/events/spring.ab"}));
    EXPECT_EQ(RequestCount("12/dlc/spring.ab/5.ab"), 3);
}

TEST_F(Downloads, TheGameServerOffersOnlyItsArchiveFolder) {
    Server::Testing::TestServer realServer;
    // From here on, the client talks to the real server instead of the pretended one.
    Service<NetworkService>()->BaseUrl = realServer.Url();
    RefreshManifest();
    EXPECT_FALSE(manifest->GetDownloadManifest("dlc/events/spring.ab"));

    // The server's folder had no such archive at the first refresh. Once the file is there, the
    // next refresh has to list it without a restart of the server.
    WriteFile(realServer.Folder() / "archives/dlc/events/spring.ab",
        *ReadFile(Device::ContentFolder() / "archives/ui/common.ab"));
    RefreshManifest();
    EXPECT_TRUE(LoadSprite({"coin", "dlc/events/spring.ab"}));

    // These paths try to leave the archive folder, once with plain and once with encoded dots, or
    // name a folder instead of a file. A ZIP archive begins with "PK", so the answer must not
    // begin with it.
    for (auto* forbiddenPath : {"/archives/1/../server.db/1.ab", "/archives/1/%2e%2e/server.ab/1.ab",
             "/archives/1/dlc/events/1.ab"}) {
        EXPECT_NE(Server::Testing::SendHttp("GET", realServer.Url() + forbiddenPath).body.substr(0, 2), "PK");
    }
}

TEST_F(Downloads, DevelopersCanSetAnotherArchiveServer) {
    OfferArchives({{"dlc/spring.ab", "1/spring.ab/1.ab"}});
    // The process number keeps test runs at the same time out of each other's folders.
    const auto folder = std::filesystem::path(testing::TempDir()) / Concat("debug-archive", getpid());
    WriteFile(folder / "AssetServiceSettings.txt",
        R"({"isUsingCustomAssets": true, "customAssetsUrl": "http://elsewhere/"})");
    auto debugArchive = Archive::Open("debug.ab", folder);

    manifest->SetCustomAssetsSettings();
    // Only the server part of the address is replaced. The path from the list stays the same.
    EXPECT_EQ(manifest->GetDownloadManifest("dlc/spring.ab")->FullUrl, "http://elsewhere/1/spring.ab/1.ab");

    std::filesystem::remove_all(folder);
}

TEST_F(Downloads, AFailedArchiveFallsBackToTheBundledOne) {
    OfferArchives({{"dlc/gone.ab", "1/gone.ab/1.ab"}, {"ui/common.ab", "1/common.ab/1.ab"},
        {"dlc/odd.ab", "../../odd.ab"}});

    EXPECT_FALSE(LoadSprite({"coin", "dlc/gone.ab"}));
    // The first request and three retries. There is no bundled archive of this name, so the result
    // is null after that.
    EXPECT_EQ(RequestCount("1/gone.ab/1.ab"), 4);

    // This download fails as well, but the game comes with an archive of the same name, and the
    // sprite is taken from there.
    EXPECT_TRUE(LoadSprite({"coin", "ui/common.ab"}));

    // An address that leaves the server's folder isn't even requested.
    size_t calls = server.Calls().size();
    EXPECT_FALSE(LoadSprite({"coin", "dlc/odd.ab"}));
    EXPECT_EQ(server.Calls().size(), calls);

    // Of the assets in the bundled archive, only those that exist are loaded.
    std::string outcomes;
    for (const char* name : {"coin", "nothing", ""}) {
        // The bundled archive answers at once, so there is no wait before the outcomes are
        // checked. Each task calls exactly one of its two functions.
        auto load = Lexaro::LoadAssetTask<Sprite>(
            {name, "ui/common.ab"}, [&](auto&) { outcomes += '+'; }, [&] { outcomes += '-'; }, "Shop");
    }
    EXPECT_EQ(outcomes, "+--");
}

TEST_F(Downloads, NewTextsApplyAtOnceAndOtherArchivesNeedARestart) {
    const Text strings = "Localization/Strings/fr_fr.ab";
    const auto initialize = [&] {
        bool isReady = false;
        // The wait is needed because `isReady` is a local variable that the callback writes to.
        manifest->Initialize([&] { isReady = true; });
        PretendServer::RunUntil([&] { return isReady; });
    };
    initialize();

    OfferArchives({{strings, "1/fr/1.ab"}, {"lobby/events.ab", "1/events/1.ab"}});
    // Until the start is complete, a newer archive needs no restart.
    OfferArchives({{"lobby/events.ab", "1/events/2.ab"}});
    StartupStateChangeEvent::Raise(StartupState::COMPLETE);
    // An archive that is no longer listed gives no reason for a restart, even after the start is
    // complete.
    OfferArchives({});

    std::vector<Text> changed;
    auto listening = manifest->StringsChanged.Connect([&](auto name) { changed.push_back(name); });
    // Texts can be replaced while the game runs. The listener gets the name in lower case, though
    // it was offered with capitals.
    OfferArchives({{strings, "1/fr/2.ab"}});
    EXPECT_EQ(changed, std::vector<Text>{"localization/strings/fr_fr.ab"});
    EXPECT_TRUE(restarts->reasons.empty());

    // The two lists before this one lacked the archive, but version 3 still counts as new compared
    // with version 2.
    OfferArchives({{"lobby/events.ab", "1/events/3.ab"}});
    EXPECT_EQ(restarts->reasons, std::vector<Text>{"New Asset Bundle version detected"});

    // The list is kept on the device, so the server isn't asked again.
    manifest->Reset();
    size_t calls = server.Calls().size();
    initialize();
    EXPECT_EQ(manifest->GetDownloadManifest("lobby/events.ab")->FullUrl, server.Address() + "/1/events/3.ab");
    EXPECT_EQ(server.Calls().size(), calls);
}

TEST_F(Downloads, PicturesAreCachedByAddressAndVersion) {
    // The name on the disk drops the server, turns slashes into underscores and appends the
    // version, unless it is 0. Two dots can't lead out of the folder, since no slash is left.
    EXPECT_EQ(SpriteTextureCache::GetDiskPath(server.Address() + "/a/b.png", 3), "cachedTextures/_a_b.png_3");
    EXPECT_EQ(SpriteTextureCache::GetDiskPath("../..", 0), "cachedTextures/.._..");
    // The width shows which answer a picture came from: 4 is the first, 6 the second, and 0 means
    // that there is no picture.
    server.SetFaults({PictureResponse(4), PictureResponse(6), FileResponse(AsBytes("no picture"))});

    auto firstLoad = assets->LoadTextureFromUrl(*ImageAt("/a/b.png?size=1"), [](auto&) {});
    firstLoad = {};  // the first caller withdraws
    // The part after the question mark doesn't count, so this is the same picture as above. Its
    // request goes on although the first caller has withdrawn, and RequestCount later finds just
    // one.
    EXPECT_EQ(WidthOf("/a/b.png?size=2"), 4);

    // A new service has nothing in memory, so this width has to come from the disk.
    RestartAssetService();
    EXPECT_EQ(WidthOf("/a/b.png"), 4);
    EXPECT_EQ(RequestCount("a/b.png"), 1);

    RestartAssetService();
    // Another version is another picture. It isn't found on the disk and is requested.
    EXPECT_EQ(WidthOf("/a/b.png", 3), 6);

    // The picture without a version was deleted when version 3 came.
    RestartAssetService();
    // With the old file gone, the server is asked again. Its third answer is no picture, hence 0.
    EXPECT_EQ(WidthOf("/a/b.png"), 0);
}

TEST_F(Downloads, AnOldPictureIsUsedIfNoNewerOneCanBeLoaded) {
    server.SetFaults({PictureResponse(6), FileResponse(AsBytes("no picture"))});
    EXPECT_EQ(WidthOf("/a/b.png", 3), 6);

    // Makes the picture look very old. Its file begins with the date of the download.
    RestartAssetService();
    for (auto& file : std::filesystem::recursive_directory_iterator(Device::DataFolder())) {
        // Picks the file of version 3 and leaves the others in the folder as they are.
        if (!file.path().filename().string().ends_with(".png_3")) continue;
        auto bytes = *ReadFile(file);
        // Sets the eight bytes of the date to zero and keeps the picture behind them intact.
        std::ranges::fill_n(bytes.begin(), sizeof(int64_t), 0);
        WriteFile(file, bytes);
    }

    // The first round asks the server, gets no picture and falls back to the old file. The second
    // round uses it without asking again, so there are two requests in all, counting the one at
    // the beginning.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(WidthOf("/a/b.png", 3), 6);
    EXPECT_EQ(RequestCount("a/b.png"), 2);
}

TEST_F(Downloads, HugePicturesAreScaledDown) {
    server.SetFaults({PictureResponse(4096, 2048), PictureResponse(8192, 513)});
    // Both pictures are halved. The width alone can't be the limit, since the second may keep
    // 4096, the width at which the first was too large.
    EXPECT_EQ(WidthOf("/huge.png"), 2048);
    EXPECT_EQ(WidthOf("/narrow.png"), 4096);
}

TEST_F(Downloads, CachedPicturesStayWithinMemoryAndDiskLimits) {
    // Turns the limited cache on and allows it 1 megabyte on the disk.
    Kindrel::Testing::GiveSettings({{"enable-lru-cache-system", "true"}, {"cache-disk-max-mb-allowed", "1"}});
    constexpr int pictureCount = 200, picturesPerScreen = 25;
    Bitmap noise(96, 96, {});
    std::minstd_rand random;
    // Random colours hardly compress, so each file stays near 96 * 96 * 3 = 27648 bytes. The
    // generator has its default seed and gives the same picture in each run.
    for (auto& pixel : noise.pixels) pixel = {uint8_t(random()), uint8_t(random()), uint8_t(random()), 255};
    const Bytes file = Texture(std::move(noise)).EncodePng();
    // Makes sure that the files together are more than four times the limit. Otherwise the check
    // at the end would prove nothing.
    EXPECT_GT(file.size() * pictureCount, size_t(4) << 20) << "The pictures wouldn't fill the folder";

    // Each screen loads its pictures, and frees them when the player leaves it.
    std::vector<Weak<Texture>> textures;
    size_t maxInMemory = 0;
    for (int first = 0; first < pictureCount; first += picturesPerScreen) {
        const Text screen = Concat("Screen", first);
        Connections loads;
        int loaded = 0;
        server.SetFaults(std::vector<PretendServer::Handler>(picturesPerScreen, FileResponse(file)));
        for (int i = first; i < first + picturesPerScreen; ++i) {
            // Each picture has its own address, so none can be answered from the cache of another.
            const Text path = Concat("/many/", i, ".png");
            loads += assets->LoadTextureFromUrl(
                *ImageAt(path.View()),
                [&](const Ref<Texture>& texture) {
                    loaded += bool(texture);
                    if (texture) textures.push_back(Weak<Texture>(texture));
                },
                screen);
        }
        // Waits for all 25 pictures to load. The callbacks write to variables of this round, which
        // must not end before.
        PretendServer::RunUntil([&] { return loaded == picturesPerScreen; });

        // Counted before this screen is unloaded. If the screens before it had left anything
        // behind, the number would exceed 25.
        const auto inMemory = std::ranges::count_if(textures, [](auto& texture) { return bool(texture); });
        maxInMemory = std::max(maxInMemory, size_t(inMemory));
        // Frees the pictures that were loaded under this screen's name.
        assets->UnloadAssetBundleCacheContext(screen);
    }
    EXPECT_EQ(textures.size(), size_t(pictureCount));
    EXPECT_LE(maxInMemory, size_t(picturesPerScreen));

    // The files are written in the pool, so the folder is complete only after this wait.
    PretendServer::RunUntil(TryFinishPoolWork);
    uintmax_t onDisk = 0;
    for (auto& cachedFile : std::filesystem::directory_iterator(
             Service<DiskService>()->ConvertToAbsolutePath("cachedTextures"))) {
        onDisk += cachedFile.file_size();
    }
    // An empty folder would also stay within the limit, so there must be something in it.
    EXPECT_GT(onDisk, 0u);
    EXPECT_LE(onDisk, uintmax_t(1) << 20);
}

TEST_F(Downloads, APlaceholderIsShownUntilARetryLoadsThePicture) {
    const auto frameTemplate = Template::Parse(R"({"name": "Frame", "children": [{"name": "Wait"},
        {"name": "Face", "RawImage": {}, "CompressedImageBinder": {"_localLoadingImage": "../Wait"}}]})");
    Node& frame = frameTemplate->Instantiate();
    auto& face = *frame.Find("Face")->Get<RawImage>();
    // The first answer fails, and the second, which comes after a retry, brings the picture.
    server.SetFaults({PretendServer::Status(404), PictureResponse(8)});

    face.node->Get<ViewModel<>>()->Bind(ImageAt("/face.png"));
    // No answer has come yet. The picture is hidden and the node at "../Wait", next to it, is
    // shown in its place.
    EXPECT_FALSE(face.enabled);
    EXPECT_TRUE(frame.Find("Wait")->ActiveInHierarchy());

    // The failed first answer must not end this wait, so it goes on until the retry has shown the
    // picture.
    PretendServer::RunUntil([&] { return bool(face.enabled); });
    EXPECT_EQ((*face.texture)->Width(), 8);
    EXPECT_FALSE(frame.Find("Wait")->ActiveInHierarchy());
}

TEST(AssetVariants, ArchiveNamesFollowTheBrandAndTheResolution) {
    AssetVariantService variants;
    // As long as nothing has been chosen, names stay as they are.
    EXPECT_EQ(variants.ToAssetVariant("misc.ab.x1"), "misc.ab.x1");

    variants.ChooseVariants("velmora", "2");
    // The brand and the number after "x" are replaced separately or together. Names without such
    // an ending don't change, and "box2" shows that an "x2" elsewhere isn't taken for one.
    for (auto [given, variant] :
        {std::pair{"misc.ab.x1", "misc.ab.x2"}, {"ui.ab.kestrowx1", "ui.ab.velmorax2"},
            {"ui.ab.kestrow", "ui.ab.velmora"}, {"lobby/events.ab", "lobby/events.ab"}, {"box2", "box2"}}) {
        EXPECT_EQ(variants.ToAssetVariant(given), variant);
    }

    // The tag is in lower case, has an underscore for the slash and loses the resolution and the
    // file type.
    EXPECT_EQ(
        SpriteAtlasService::ConvertBundleNameToAtlasTag("Board/Tiles.x1.ab"), "board_tiles_autogenerated");
}

TEST(DeviceTiers, DependOnTheSizeOfTheMemory) {
    std::vector<int> limits{2048, 4096};
    // A limit belongs to the tier below it: 2048 is still Low and 4096 still Medium, and one
    // megabyte more gives the next tier.
    for (auto [megabytes, tier] : {std::pair{2048, MemoryTier::Low}, {2049, MemoryTier::Medium},
             {4096, MemoryTier::Medium}, {4097, MemoryTier::High}}) {
        EXPECT_EQ(DeviceTiersService::TierForMemory(megabytes, limits), tier);
    }
}
