/*
 * Keeps uploaded pictures as files, and records a player's picture address and worn items in the
 * profile. An upload is checked and written to the uploads directory first, and only then does its
 * address go into the profile. Deleting goes the other way: the profile loses the address, and the
 * files go after the commit. Putting on and taking off items both end in SetWornItem.
 */
#include "server/players/appearance.h"

#include "base/encoding.h"
#include "base/files.h"
#include "base/hash.h"
#include "metagame/api/records/vanity.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/errors.h"
#include "server/core/site.h"
#include "server/economy/metagame.h"
#include "server/players/accounts.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/players.h"

namespace Lexaro::Server {

// A picture of exactly this size is still accepted.
static constexpr size_t MaxPictureBytes = 2'000'000;

static void SetPicture(Call& call, const Text& url) {
    auto profile = FindProfile(call.database, call.userId);
    profile->PictureUrl = profile->PictureSmallUrl = url;
    SaveProfile(call.database, *profile);
}

// The files that were stored under this name, the newest last. Clients cache pictures by their address, so
// each picture has a file name of its own, such as "12-DIGEST.png".
static std::vector<std::filesystem::path> FindPictures(const Text& name) {
    // JPEG files get this ending too, as StorePicture uses it for whatever IsPicture accepts.
    static constexpr std::string_view Extension = ".png";
    static constexpr size_t DigestLength = 32;  // an MD5 sum in hexadecimal digits
    const std::string beginning = Concat(name, '-');
    // For the name "12" this is 3 + 32 + 4 = 39 characters. The exact length keeps out files of
    // longer names that begin alike, such as "12-3-DIGEST.png" with 41.
    const size_t length = beginning.size() + DigestLength + Extension.size();
    std::vector<std::filesystem::path> pictures;
    for (auto& file : std::filesystem::directory_iterator(Service<Site>()->uploads)) {
        const std::string fileName = file.path().filename().string();
        const bool hasDigest = fileName.starts_with(beginning) && fileName.size() == length;
        if (hasDigest || fileName == Concat(name, Extension)) pictures.push_back(file.path());
    }
    std::ranges::sort(pictures, {}, [](auto& file) { return std::filesystem::last_write_time(file); });
    return pictures;
}

// Looks only at the first bytes, which mark a PNG or a JPEG file. The rest isn't decoded.
static bool IsPicture(const Bytes& file) {
    return AsChars(file).starts_with("\x89PNG") || AsChars(file).starts_with("\xFF\xD8\xFF");
}

// Unsuitable input gives nullopt, but a failed write throws, so that callers don't store an
// address without a file.
std::optional<Text> StorePicture(const Text& name, const Bytes& picture) {
    if (!IsPicture(picture) || picture.size() > MaxPictureBytes) return std::nullopt;
    const Text file = Concat(name, '-', HexLower(Md5(picture)), ".png");
    auto otherPictures = FindPictures(name);
    // The same picture sent again has the same file name. If it stayed in the list, the loop below
    // could remove the file that has just been written.
    std::erase(otherPictures, Service<Site>()->uploads / file.Str());
    if (!WriteFile(Service<Site>()->uploads / file.Str(), picture)) throw IoError("Cannot keep a picture");
    // The previous picture stays. It is still in use if the database can't store the new address.
    if (!otherPictures.empty()) otherPictures.pop_back();
    // With A and B stored, in this order, uploading C removes A and leaves B and C.
    for (auto& other : otherPictures) std::filesystem::remove(other);
    return Concat("/uploads/", UrlEscape(file));
}

static Ref<Response> UploadPicture(Call& call) {
    const Bytes picture = call.Body<ImageUpload>()->ImageStream;
    const auto address = StorePicture(Concat(call.userId), picture);
    if (!address) return Response::Failure(Errors::General::ParameterValidationFailed);
    auto answer = Make<ImageUploadResponse>();
    answer->Url = Concat(Service<Site>()->url, *address);
    SetPicture(call, answer->Url);
    return Response::Success<ImageUploadResponse>(answer);
}

static Ref<Response> DeletePicture(Call& call) {
    // The null address clears both picture fields. The list of files is made now, but they are
    // removed only after the commit.
    SetPicture(call, nullptr);
    // If the change is undone, the pictures are still in use.
    Database::Transaction::AfterCommit([pictures = FindPictures(Concat(call.userId))] {
        std::error_code missing;
        for (auto& picture : pictures) std::filesystem::remove(picture, missing);
    });
    return Response::Success();
}

// Items are kept by category, and an empty key takes off what is worn in that category.
static Ref<Response> SetWornItem(Call& call, const Text& category, const Text& keyOrNone) {
    auto profile = FindProfile(call.database, call.userId);
    if (!profile->VanityItems) profile->VanityItems = Make<EquippedVanityItems>();
    if (keyOrNone.Empty()) {
        profile->VanityItems->Items.Remove(category);
    } else {
        profile->VanityItems->Items.Set(category, keyOrNone);
    }
    SaveProfile(call.database, *profile);
    return Response::Success();
}

static Ref<Response> EquipItem(Call& call) {
    const Text key = call.Body<EquipVanityItemRequest>()->CommodityKey;
    const auto object = FindMetagameObject(key);
    // An unknown key gives no object, so this test must come before the object is used. Unknown
    // and unowned items get the same error.
    const bool isOwned = object &&
        UpdateObjectState(call.database, call.userId, *object)->Status == MetagameObjectStatus::OWNED;
    return isOwned ? SetWornItem(call, object->CommodityCategory, key)
                   : Response::Failure(Errors::Economy::InsufficientFunds);
}

static Ref<Response> UnequipItem(Call& call) {
    // The request's VanityItem is used as the category here, not as the key of an item.
    return SetWornItem(call, call.Body<RemoveVanityItemRequest>()->VanityItem, nullptr);
}

Routes LooksRoutes() {
    return {
        {Api::SetPicture, UploadPicture},
        {Api::DeletePicture, DeletePicture},
        {Api::EquipVanity, EquipItem},
        {Api::RemoveVanity, UnequipItem},
    };
}

}
