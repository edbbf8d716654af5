/*
 * Turns the name of an asset into the loaded asset. A request first becomes a list of archives, in
 * which variants, dependencies and the shared archives of tile styles are resolved. Those that
 * need it are downloaded by routines in _routines. Then the list is opened in _bundles under the
 * caller's context, and the asset is looked up there. If no download is needed, this happens
 * before the call returns, except for scenes. Pictures from the network take their own path
 * through _textures.
 */
#include "framework/assets/asset_service.h"

#include "base/unicode.h"
#include "engine/parts.h"
#include "engine/scene.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "framework/assets/api/asset_configs.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/measured_step.h"
#include "framework/mvvm/telemetry_events.h"
#include "rules/board/character_mappings.h"

namespace Harbix {

void AssetConfig::Describe(PartFields& f) {
    PART_FIELDS(f, AssetConfig, assetName, assetBundleName);
}

void AssetService::Init() {
    _connections += _manifest->StringsChanged.Connect([this](const Text& name) {
        // The old archive has to go first, so that Initialize() below doesn't read the old texts
        // again. For a language that isn't in use, unloading is enough.
        _bundles.Unload(name);
        Service<ILocalizationService> texts;
        const auto table = Lexaro::AssetConfigs::LocalizationStringsBundle(ToIsoString(texts->Locale()));
        if (name == table.assetBundleName) {
            texts->Initialize();
        }
    });
    _connections += GameConsole::AddCallback(
        "unload-unused-assets", [] { Assets::UnloadUnused(); }, "Lets go of assets that nobody uses.");
    _connections += GameConsole::AddCallback(
        "asset-service-enable-texture-cache", [this] { SetTextureCacheUse(true); },
        "Enables AssetService saving sprites on disk.");
    _connections += GameConsole::AddCallback(
        "asset-service-disable-texture-cache", [this] { SetTextureCacheUse(false); },
        "Disables AssetService saving sprites on disk.");
}

void AssetService::UnloadAll() {
    // Routines are stopped before the caches are emptied, because a download that ends later would
    // open its archives again. Callbacks that still wait for a download are dropped without a
    // call.
    _routines.StopAll();
    _textures.UnloadAll();
    _bundles.UnloadAll();
    AssetBundlesUnloadedEvent::Raise();
}

// ---- Archives ----

Text AssetService::VariantOf(const Text& name) const {
    // Lower case comes first, so callers may write "DLC/frames/frost.ab" for
    // "dlc/frames/frost.ab".
    return _variants->ToAssetVariant(ToLower(name));
}

// An archive of a tile style, such as "dlc/tiles/seasonal/3/board.ab", also needs what all archives of this
// style share: "dlc/tiles/seasonal/shared.ab". Returns the name of the latter.
static Text SharedTileArchive(std::string_view name) {
    if (!name.starts_with(Lexaro::AssetConfigs::DLC_TILE_PATH)) return nullptr;
    constexpr int lastTile = 8;
    for (int tile = lastTile; tile >= 0; --tile) {
        for (auto* file : {"/lobby.ab", "/board.ab"}) {
            // The slash before the number belongs to the ending, so "/3/board.ab" isn't found in
            // "/13/board.ab". A shared archive has no such ending itself, which ends the recursion
            // in AddWithDependencies.
            if (auto ending = Concat('/', tile, file); name.find(ending) != name.npos) {
                return Replace(name, ending, "/shared.ab");
            }
        }
    }
    return nullptr;
}

void AssetService::AddWithDependencies(const Text& requestedName, std::vector<Text>& to) const {
    Text name = VariantOf(requestedName);
    // The variant is compared, not the requested name, so two names with the same variant give one
    // entry.
    if (name.Empty() || std::ranges::count(to, name)) return;
    // The name is entered before its dependencies are followed. Otherwise two archives that depend
    // on each other would recurse without end.
    to.push_back(name);
    for (auto& dependency : _manifest->GetDirectDependencies(name)) AddWithDependencies(dependency, to);
    AddWithDependencies(SharedTileArchive(name), to);
}

Connection AssetService::LoadAssetBundleList(
    const std::vector<Text>& requestedNames, Function<void(bool)> done, const Text& context) {
    std::vector<Text> names;
    for (auto& name : requestedNames) AddWithDependencies(name, names);
    // One archive that needs a download delays the opening of the whole list.
    bool needsDownload =
        std::ranges::any_of(names, [this](auto& name) { return _bundles.NeedsDownload(name); });
    auto openArchives = [this, names, context, done = std::move(done)] {
        bool isComplete = true;
        for (auto& name : names) {
            try {
                // This operator has no short circuit, so the other archives are still opened after
                // one has failed. An IoError is logged and only makes the result false.
                isComplete &= _bundles.Open(name, context) != nullptr;
            } catch (const IoError& broken) {
                Log().Error(broken);
                isComplete = false;
            }
        }
        done(isComplete);
    };
    if (!needsDownload) {
        // `done` runs in here, before the caller has a connection. There is nothing left to stop,
        // so the returned one is empty.
        openArchives();
        return Connection();
    }
    // Stopping the routine also keeps `openArchives` from running, so `done` isn't called after
    // that.
    return Connection([download = _routines.Start(Download(names, std::move(openArchives)))]() mutable {
        download.Stop();
    });
}

// The parameters are taken by value because the routine goes on after its caller has returned.
Routine AssetService::Download(std::vector<Text> names, Function<void()> then) {
    std::vector<RoutineHandle> downloads;
    // All downloads are started before the first is awaited, so that they overlap instead of
    // queueing.
    for (auto& name : names) downloads.push_back(_bundles.Download(name));
    for (auto& download : downloads) co_await download;
    then();
}

// ---- Assets ----

Connection AssetService::Load(const AssetConfig& config, const AssetType& type,
    Function<void(const Ref<Asset>&)> done, const Text& context) {
    // The result of the list is ignored: if only a dependency failed, the asset may still be
    // found. If it isn't, `done` gets an empty reference.
    return LoadAssetBundleList(
        {config.assetBundleName},
        [=, this, &type, done = std::move(done)](bool) { done(Find(config, type, context)); }, context);
}

Ref<Asset> AssetService::Find(const AssetConfig& config, const AssetType& type, const Text& context) {
    auto report = [&] {
        return Log()
            .WithDimension("type", type.name)
            .WithDimension("config", config.ToString())
            .WithDimension("context", context);
    };
    try {
        auto archive = _bundles.Open(VariantOf(config.assetBundleName), context);
        auto asset = archive ? archive->Load(type, config.assetName) : nullptr;
        // Types are compared by address, so this needs the very object that TypeOf returns. An
        // atlas is only tried when the archive itself has no such sprite.
        if (!asset && &type == &Archive::TypeOf(typeid(Sprite))) asset = FindInAtlas(config, context);
        if (asset) return asset;
        report().Warn("Could not load asset. Please, check the AssetConfig...");
    } catch (const Exception& e) {
        report().Error(e);
    }
    return {};
}

Ref<Asset> AssetService::FindInAtlas(const AssetConfig& config, const Text& context) {
    std::string bundle = ToLower(config.assetBundleName);
    // There are no atlases for these archives.
    for (auto* unpacked : {"kestrow", "velmora", "dlc"}) {
        // The word may stand anywhere in the name, not only at its start.
        if (bundle.find(unpacked) != bundle.npos) return nullptr;
    }
    const Text tag = SpriteAtlasService::ConvertBundleNameToAtlasTag(bundle);
    // The tier has already chosen this archive, so it doesn't go through VariantOf.
    auto atlas = _bundles.Open(ToLower(_atlases->GetAtlasByTier(tag).assetBundleName), context);
    if (!atlas) return nullptr;
    const std::string_view name = config.assetName;
    // Sprites in an atlas are looked up without the file ending: "coin.png" becomes "coin".
    // Without a dot, rfind gives npos and the whole name is kept.
    return atlas->Load<Sprite>(name.substr(0, name.rfind('.')));
}

Connection AssetService::CheckIfAssetExistsInBundle(
    const AssetConfig& config, Function<void(bool)> done, const Text& context) {
    return LoadAssetBundleList(
        {config.assetBundleName},
        [=, this, done = std::move(done)](bool loaded) {
            // This is also false when just a dependency couldn't be opened.
            if (!loaded) return done(false);
            auto archive = _bundles.Open(VariantOf(config.assetBundleName), context);
            auto isRequestedAsset = [&](const std::filesystem::path& file) {
                // The name may be the full path or the bare file name: "ui/coin.png" is found as
                // "coin" too.
                return file == config.assetName.Str() || file.stem() == config.assetName.Str();
            };
            // The sprite is loaded only if no file matches.
            done(std::ranges::any_of(archive->Files(), isRequestedAsset) ||
                archive->Load<Sprite>(config.assetName));
        },
        context);
}

Connection AssetService::CreateGameObjectAsync(
    const AssetConfig& config, Function<void(Node*)> done, Node* parent, const Text& context) {
    return LoadAsset<Template>(
        config,
        [=, name = config.assetName, parent = Weak<Node>(parent), done = std::move(done)](auto& from) {
            // The parent is held weakly, since it may be destroyed during the download. Then
            // nothing is instantiated, but `done` is still called.
            if (!from || !parent) return done(nullptr);
            Node& made = from->Instantiate(parent.Get());
            made.name = name;
            done(&made);
        },
        context);
}

void AssetService::LoadSceneAdditiveAsync(const AssetConfig& config, Answer<Scene*> done) {
    std::vector<Text> names;
    AddWithDependencies(config.assetBundleName, names);
    const Text process = Concat("AssetService.LoadSceneBundleDependencies(", config.assetName, ")");
    StartTelemetryProcessEvent::Raise(process, "service");
    // This takes the way through a routine even if nothing needs a download. The caller gets no
    // connection, so only UnloadAll() can stop it.
    _routines.Start(Download(names, [this, names, config, process, done = std::move(done)]() mutable {
        EndTelemetryProcessEvent::Raise(process);
        // The engine loads the scene itself, so its archives have to be open by then.
        for (auto& name : names) _bundles.Open(name, AssetContext::OTHER);
        std::string archive = ToLower(config.assetBundleName);
        // For the asset "Loading" in "app/loading.ab" this gives "app/loading/Loading".
        Scene::LoadAdditive(Concat(archive.substr(0, archive.rfind('.')), '/', config.assetName),
            Measured(Concat("AssetService.LoadScene(", config.assetName, ")"), std::move(done)));
    }));
}

void AssetService::UnloadScene(const AssetConfig& config) {
    // A scene that isn't loaded is ignored. The archives in _bundles are not released here.
    if (auto* scene = Scene::Named(config.assetName)) Scene::Unload(*scene);
}

// ---- Pictures from the network ----

// Always loads the original picture, because the engine can't draw compressed ones.
Connection AssetService::LoadTextureFromUrl(const Lexaro::CompressedImageDto& image,
    Function<void(const Ref<Texture>&)> done, const Text& context, const Text& cacheName) {
    return _textures.Load({image.OriginalUrl, image.Version, cacheName}, std::move(done), context);
}

void AssetService::SetTextureCacheUse(bool use) {
    // Pictures loaded under the former setting are let go before it changes.
    _textures.UnloadAll();
    _textures.Enabled = use;
}

}
