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
#include "rooms.h"
#include "server/core/testing.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;

namespace {

struct Restarts : QuietTeardown {
    std::vector<Text> queued;
    void QueueTeardown(const Text& reason, bool, bool) override { queued.push_back(reason); }
};

struct Downloads : testing::Test {
    PretendServer server;
    Ref<Restarts> restarts = Make<Restarts>();
    Ref<IAssetService> assets;
    Service<AssetBundleConfigManager> manifest;

    Downloads() {
        std::filesystem::remove_all(Device::DataFolder());
        PlayerPrefsProxy::DeleteAll();
        RegisterRooms();
        CommonServiceFactory::Register<ITeardownService>(restarts);
        StartAnew();
    }
    ~Downloads() override { App::End(); }
    // Replaces the service, as if the game had been restarted. What is on the device stays there.
    void StartAnew() {
        PretendServer::Run(PoolIsIdle);
        assets = Make<AssetService>();
        CommonServiceFactory::Register<IAssetService>(assets);
    }

    void RefreshManifest() {
        bool isAnswered = false;
        assets->RefreshManifest([&] { isAnswered = true; }, NetworkRequestPriority::Alone);
        PretendServer::Run([&] { return isAnswered; });
    }
    // Has the server offer these archives, and waits until the client knows. `paths` has an address for each
    // name.
    void Offer(const std::map<Text, Text>& paths) {
        auto list = Make<AssetBundlesGetResponse>();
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
    static PretendServer::Http File(const Bytes& bytes) {
        return [bytes](auto&, auto& response) {
            response.set_content(std::string(AsChars(bytes)), "application/octet-stream");
        };
    }
    static PretendServer::Http Archive() {
        return File(*ReadFile(Device::ContentFolder() / "archives/ui/common.ab"));
    }
    static PretendServer::Http Picture(int width, int height = 2) {
        return File(Texture(Bitmap(width, height, {9, 9, 9, 255})).EncodePng());
    }
    // Returns how often the client has asked for this address.
    int Fetched(std::string_view route) {
        return int(std::ranges::count(server.Calls(), route, &PretendServer::Call::route));
    }

    Ref<Sprite> LoadSprite(const AssetConfig& config) {
        std::optional<Ref<Sprite>> got;
        auto load = assets->LoadAsset<Sprite>(config, [&](auto& sprite) { got = sprite; });
        PretendServer::Run([&] { return got.has_value(); });
        return *got;
    }
    Ref<CompressedImageDto> Address(std::string_view path, int version = 0) {
        auto image = Make<CompressedImageDto>();
        image->OriginalUrl = Concat(server.Address(), path);
        image->Version = version;
        return image;
    }
    // Returns the width of the picture at this address, or 0 if there is none.
    int WidthOf(std::string_view path, int version = 0) {
        std::optional<int> width;
        auto load = assets->LoadTextureFromUrl(
            *Address(path, version), [&](auto& texture) { width = texture ? texture->Width() : 0; });
        PretendServer::Run([&] { return width.has_value(); });
        return *width;
    }
};

}

TEST_F(Downloads, FailedArchivesAreRetriedAndGoodOnesKeptOnDisk) {
    Offer({{"DLC/Events/Spring.ab", "12/dynamic/spring.ab/5.ab"}});
    server.Fail({PretendServer::Status(500), File(AsBytes("<html>")), Archive()});

    // A caller that withdraws gets no answer.
    bool heard = false;
    auto withdrawn = assets->LoadAsset<Sprite>({"gem", "dlc/events/spring.ab"}, [&](auto&) { heard = true; });
    withdrawn = {};
    EXPECT_TRUE(LoadSprite({"coin", "dlc/events/spring.ab"}));
    EXPECT_FALSE(heard);
    EXPECT_EQ(Fetched("12/dlc/spring.ab/5.ab"), 3);

    StartAnew();
    EXPECT_TRUE(LoadSprite({"coin", "dlc/events/spring.ab"}));
    EXPECT_EQ(Fetched("12/dlc/spring.ab/5.ab"), 3);
}

TEST_F(Downloads, TheGameServerOffersOnlyItsArchiveFolder) {
    Server::Testing::TestServer real;
    Service<NetworkService>()->BaseUrl = real.Url();
    RefreshManifest();
    EXPECT_FALSE(manifest->GetDownloadManifest("dlc/events/spring.ab"));

    WriteFile(real.Folder() / "archives/dlc/events/spring.ab",
        *ReadFile(Device::ContentFolder() / "archives/ui/common.ab"));
    RefreshManifest();
    EXPECT_TRUE(LoadSprite({"coin", "dlc/events/spring.ab"}));

    for (auto* beyond : {"/archives/1/../server.db/1.ab", "/archives/1/%2e%2e/server.ab/1.ab",
             "/archives/1/dlc/events/1.ab"}) {
        EXPECT_NE(Server::Testing::Http("GET", real.Url() + beyond).body.substr(0, 2), "PK");
    }
}

TEST_F(Downloads, DevelopersCanSetAnotherArchiveServer) {
    Offer({{"dlc/spring.ab", "1/spring.ab/1.ab"}});
    const auto folder = std::filesystem::path(testing::TempDir()) / Concat("debug-archive", getpid());
    WriteFile(folder / "AssetServiceSettings.txt",
        R"({"isUsingCustomAssets": true, "customAssetsUrl": "http://elsewhere/"})");
    auto aids = Archive::Open("debug.ab", folder);

    manifest->SetCustomAssetsSettings();
    EXPECT_EQ(manifest->GetDownloadManifest("dlc/spring.ab")->FullUrl, "http://elsewhere/1/spring.ab/1.ab");

    std::filesystem::remove_all(folder);
}

TEST_F(Downloads, AFailedArchiveFallsBackToTheBundledOne) {
    Offer({{"dlc/gone.ab", "1/gone.ab/1.ab"}, {"ui/common.ab", "1/common.ab/1.ab"},
        {"dlc/odd.ab", "../../odd.ab"}});

    EXPECT_FALSE(LoadSprite({"coin", "dlc/gone.ab"}));
    EXPECT_EQ(Fetched("1/gone.ab/1.ab"), 4);

    EXPECT_TRUE(LoadSprite({"coin", "ui/common.ab"}));

    // An address that leaves the server's folder isn't even requested.
    size_t calls = server.Calls().size();
    EXPECT_FALSE(LoadSprite({"coin", "dlc/odd.ab"}));
    EXPECT_EQ(server.Calls().size(), calls);

    // Of the assets in the bundled archive, only those that exist are loaded.
    std::string outcomes;
    for (const char* name : {"coin", "nothing", ""}) {
        auto load = Lexaro::LoadAssetTask<Sprite>(
            {name, "ui/common.ab"}, [&](auto&) { outcomes += '+'; }, [&] { outcomes += '-'; }, "Shop");
    }
    EXPECT_EQ(outcomes, "+--");
}

TEST_F(Downloads, NewTextsApplyAtOnceAndOtherArchivesNeedARestart) {
    const Text strings = "Localization/Strings/fr_fr.ab";
    const auto initialize = [&] {
        bool isReady = false;
        manifest->Initialize([&] { isReady = true; });
        PretendServer::Run([&] { return isReady; });
    };
    initialize();

    Offer({{strings, "1/fr/1.ab"}, {"lobby/events.ab", "1/events/1.ab"}});
    // Until the start is complete, a newer archive needs no restart.
    Offer({{"lobby/events.ab", "1/events/2.ab"}});
    StartupStateChangeEvent::Raise(StartupState::COMPLETE);
    Offer({});

    std::vector<Text> changed;
    auto listening = manifest->StringsChanged.Connect([&](auto name) { changed.push_back(name); });
    Offer({{strings, "1/fr/2.ab"}});
    EXPECT_EQ(changed, std::vector<Text>{"localization/strings/fr_fr.ab"});
    EXPECT_TRUE(restarts->queued.empty());

    Offer({{"lobby/events.ab", "1/events/3.ab"}});
    EXPECT_EQ(restarts->queued, std::vector<Text>{"New Asset Bundle version detected"});

    // The list is kept on the device, so the server isn't asked again.
    manifest->Reset();
    size_t calls = server.Calls().size();
    initialize();
    EXPECT_EQ(manifest->GetDownloadManifest("lobby/events.ab")->FullUrl, server.Address() + "/1/events/3.ab");
    EXPECT_EQ(server.Calls().size(), calls);
}

TEST_F(Downloads, PicturesAreCachedByAddressAndVersion) {
    EXPECT_EQ(SpriteTextureCache::GetDiskPath(server.Address() + "/a/b.png", 3), "cachedTextures/_a_b.png_3");
    EXPECT_EQ(SpriteTextureCache::GetDiskPath("../..", 0), "cachedTextures/.._..");
    server.Fail({Picture(4), Picture(6), File(AsBytes("no picture"))});

    auto first = assets->LoadTextureFromUrl(*Address("/a/b.png?size=1"), [](auto&) {});
    first = {};  // the first caller withdraws
    EXPECT_EQ(WidthOf("/a/b.png?size=2"), 4);

    StartAnew();
    EXPECT_EQ(WidthOf("/a/b.png"), 4);
    EXPECT_EQ(Fetched("a/b.png"), 1);

    StartAnew();
    EXPECT_EQ(WidthOf("/a/b.png", 3), 6);

    // The picture without a version was deleted when version 3 came.
    StartAnew();
    EXPECT_EQ(WidthOf("/a/b.png"), 0);
}

TEST_F(Downloads, AnOldPictureIsUsedIfNoNewerOneCanBeLoaded) {
    server.Fail({Picture(6), File(AsBytes("no picture"))});
    EXPECT_EQ(WidthOf("/a/b.png", 3), 6);

    // Makes the picture look very old. Its file begins with the date of the download.
    StartAnew();
    for (auto& kept : std::filesystem::recursive_directory_iterator(Device::DataFolder())) {
        if (!kept.path().filename().string().ends_with(".png_3")) continue;
        auto bytes = *ReadFile(kept);
        std::ranges::fill_n(bytes.begin(), sizeof(int64_t), 0);
        WriteFile(kept, bytes);
    }

    for (int i = 0; i < 2; ++i) EXPECT_EQ(WidthOf("/a/b.png", 3), 6);
    EXPECT_EQ(Fetched("a/b.png"), 2);
}

TEST_F(Downloads, HugePicturesAreScaledDown) {
    server.Fail({Picture(4096, 2048), Picture(8192, 513)});
    EXPECT_EQ(WidthOf("/huge.png"), 2048);
    EXPECT_EQ(WidthOf("/narrow.png"), 4096);
}

TEST_F(Downloads, CachedPicturesStayWithinMemoryAndDiskLimits) {
    Kindrel::Testing::GiveSettings({{"enable-lru-cache-system", "true"}, {"cache-disk-max-mb-allowed", "1"}});
    constexpr int pictures = 200, onAScreen = 25;
    Bitmap noise(96, 96, {});
    std::minstd_rand draw;
    for (auto& pixel : noise.pixels) pixel = {uint8_t(draw()), uint8_t(draw()), uint8_t(draw()), 255};
    const Bytes file = Texture(std::move(noise)).EncodePng();
    EXPECT_GT(file.size() * pictures, size_t(4) << 20) << "The pictures wouldn't fill the folder";

    // Each screen loads its pictures, and frees them when the player leaves it.
    std::vector<Weak<Texture>> seen;
    size_t mostAtOnce = 0;
    for (int first = 0; first < pictures; first += onAScreen) {
        const Text screen = Concat("Screen", first);
        Connections loads;
        int loaded = 0;
        server.Fail(std::vector<PretendServer::Http>(onAScreen, File(file)));
        for (int i = first; i < first + onAScreen; ++i) {
            const Text path = Concat("/many/", i, ".png");
            loads += assets->LoadTextureFromUrl(
                *Address(path.View()),
                [&](const Ref<Texture>& texture) {
                    loaded += bool(texture);
                    if (texture) seen.push_back(Weak<Texture>(texture));
                },
                screen);
        }
        PretendServer::Run([&] { return loaded == onAScreen; });

        const auto inMemory = std::ranges::count_if(seen, [](auto& texture) { return bool(texture); });
        mostAtOnce = std::max(mostAtOnce, size_t(inMemory));
        assets->UnloadAssetBundleCacheContext(screen);
    }
    EXPECT_EQ(seen.size(), size_t(pictures));
    EXPECT_LE(mostAtOnce, size_t(onAScreen));

    PretendServer::Run(PoolIsIdle);
    uintmax_t onDisk = 0;
    for (auto& kept : std::filesystem::directory_iterator(
             Service<DiskService>()->ConvertToAbsolutePath("cachedTextures"))) {
        onDisk += kept.file_size();
    }
    EXPECT_GT(onDisk, 0u);
    EXPECT_LE(onDisk, uintmax_t(1) << 20);
}

TEST_F(Downloads, APlaceholderIsShownUntilARetryLoadsThePicture) {
    const auto frameTemplate = Template::Parse(R"({"name": "Frame", "children": [{"name": "Wait"},
        {"name": "Face", "RawImage": {}, "CompressedImageBinder": {"_localLoadingImage": "../Wait"}}]})");
    Node& frame = frameTemplate->Instantiate();
    auto& face = *frame.Find("Face")->Get<RawImage>();
    server.Fail({PretendServer::Status(404), Picture(8)});

    face.node->Get<ViewModel<>>()->Bind(Address("/face.png"));
    EXPECT_FALSE(face.enabled);
    EXPECT_TRUE(frame.Find("Wait")->ActiveInHierarchy());

    PretendServer::Run([&] { return bool(face.enabled); });
    EXPECT_EQ((*face.texture)->Width(), 8);
    EXPECT_FALSE(frame.Find("Wait")->ActiveInHierarchy());
}

TEST(AssetVariants, ArchiveNamesFollowTheBrandAndTheResolution) {
    AssetVariantService variants;
    EXPECT_EQ(variants.ToAssetVariant("misc.ab.x1"), "misc.ab.x1");

    variants.Choose("velmora", "2");
    for (auto [given, variant] :
        {std::pair{"misc.ab.x1", "misc.ab.x2"}, {"ui.ab.kestrowx1", "ui.ab.velmorax2"},
            {"ui.ab.kestrow", "ui.ab.velmora"}, {"lobby/events.ab", "lobby/events.ab"}, {"box2", "box2"}}) {
        EXPECT_EQ(variants.ToAssetVariant(given), variant);
    }

    EXPECT_EQ(
        SpriteAtlasService::ConvertBundleNameToAtlasTag("Board/Tiles.x1.ab"), "board_tiles_autogenerated");
}

TEST(DeviceTiers, DependOnTheSizeOfTheMemory) {
    std::vector<int> limits{2048, 4096};
    for (auto [megabytes, tier] : {std::pair{2048, MemoryTier::Low}, {2049, MemoryTier::Medium},
             {4096, MemoryTier::Medium}, {4097, MemoryTier::High}}) {
        EXPECT_EQ(DeviceTiersService::OfMemory(megabytes, limits), tier);
    }
}
