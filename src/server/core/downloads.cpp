// Packages of content that clients can download. They are the files in the folder "downloads" beside the
// database; each branch has a subfolder of its own. Clients unpack archives (.zip). "asset-mapping.json" can
// give packages additional names: {"season": "winter"}.
#include "app/startup/api/records/settings.h"
#include "base/encoding.h"
#include "base/hash.h"
#include "platform/foundation/api/records/content_routes.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/core/downloads.h"
#include "server/core/packing.h"
#include "server/core/site.h"

namespace Lexaro::Server {

namespace fs = std::filesystem;

static Ref<ContentItemV2> ItemOf(const fs::path& file) {
    auto item = Make<ContentItemV2>();
    const auto bytes = ReadFile(file);
    item->Item = file.stem().string();
    item->IsZipped = file.extension() == ".zip";
    item->ContentSizeBytes = int64_t(fs::file_size(file));
    item->ContentHash = bytes ? HexLower(Md5(*bytes)) : "";
    // Both change with the content.
    item->Id = item->TimeStamp = int(std::hash<std::string>()(item->ContentHash.Str()) & 0x7FFFFFFF);
    item->Flags = ContentItemFlags::PictorrUrl;
    return item;
}

static std::optional<fs::path> FolderOf(const std::string& branch) {
    const auto& downloads = Service<Site>()->downloads;
    return branch.empty() ? std::optional(downloads) : PathBelow(downloads, branch);
}

// An address is "winter/77/file", or "beta/winter/77/file" for a package of the branch "beta". 77 is the
// package's Id. It only makes clients fetch a new version, so any number is accepted.
std::optional<fs::path> FindDownload(std::string_view address) {
    const fs::path path(address);
    const auto item = path.parent_path().parent_path();
    const auto folder = path.filename() == "file" ? FolderOf(item.parent_path().string()) : std::nullopt;
    std::error_code none;
    for (auto& file : folder ? fs::directory_iterator(*folder, none) : fs::directory_iterator()) {
        if (file.is_regular_file() && file.path().stem() == item.filename()) return file.path();
    }
    return std::nullopt;
}

static constexpr const char* MappingFile = "asset-mapping.json";

static Ref<Response> GetManifest(Call& call) {
    auto answer = Make<GetContentResponseV2>();
    answer->Branch = call.query.Get("dlcBranch", "");
    answer->HandlesNonZippedContent = true;
    answer->Context = Make<ContentItemContext>();
    const auto folder = FolderOf(answer->Branch.Str());
    if (!folder || (!answer->Branch.Empty() && !fs::is_directory(*folder))) {
        return Response::Failure(Errors::General::EntityNotFound);
    }
    answer->Context->BaseUrls = {
        Concat(Service<Site>()->url, "/downloads", answer->Branch.Empty() ? "" : "/", answer->Branch)};
    std::error_code none;
    for (auto& file : fs::directory_iterator(*folder, none)) {
        if (file.is_regular_file() && file.path().filename() != MappingFile) {
            answer->Items.push_back(ItemOf(file.path()));
        }
    }
    answer->Version = HexLower(Md5(Pack(*answer)));  // changes with names and addresses, too
    return Response::Success<GetContentResponseV2>(answer);
}

// The same for clients that use the first version of this route.
static Ref<Response> GetOldManifest(Call& call) {
    const auto manifest = GetManifest(call).As<ResponseOf<GetContentResponseV2>>();
    return manifest && manifest->Data ? Response::Success<GetContentResponse>(manifest->Data->ToV1Response())
                                      : Response::Failure(Errors::General::EntityNotFound);
}

static Ref<Response> GetMapping(Call&) {
    auto answer = Make<AssetMappingManifestResponse>();
    if (const auto file = ReadFile(Service<Site>()->downloads / MappingFile)) {
        for (auto& [name, item] : FromJson<OrderedMap<Text, Text>>(AsChars(*file))) {
            auto mapping = Make<AssetMappingDto>();
            mapping->AssetKey = item;
            answer->Manifest.Set(name, mapping);
        }
    }
    return Response::Success<AssetMappingManifestResponse>(answer);
}

static Ref<Response> ListBranches(Call&) {
    auto answer = Make<ListBranchesResponse>();
    std::error_code none;
    for (auto& folder : fs::directory_iterator(Service<Site>()->downloads, none)) {
        if (folder.is_directory()) answer->Branches.push_back(folder.path().filename().string());
    }
    return Response::Success<ListBranchesResponse>(answer);
}

static Ref<Response> GetMessages(Call&) {
    auto answer = Make<DezadMessagesResponse>();
    answer->Data = Settings::InAppMessages().OrIfEmpty("");
    answer->Version = HexLower(Md5(AsBytes(answer->Data.View())));
    return Response::Success<DezadMessagesResponse>(answer);
}

Routes DownloadRoutes() {
    return {{Api::GetContentManifest, GetManifest}, {Api::GetContentManifestV1, GetOldManifest},
        {Api::GetAssetMapping, GetMapping}, {Api::ListContentBranches, ListBranches},
        {Api::GetInAppMessages, GetMessages}};
}

}
