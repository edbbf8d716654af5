#include "app/options/known_accounts.h"

#include "app/options/api/privacy_popups.h"
#include "base/files.h"
#include "base/strings.h"
#include "engine/device.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/games/api/deep_link_route.h"
#include "platform/services/disk_based_cache.h"

namespace Lexaro {

namespace fs = std::filesystem;

static std::string ReadText(const fs::path& file) {
    const auto content = ReadFile(file);
    return content ? std::string(AsChars(*content)) : "";
}

// Whether somebody has got past the first screen with this profile. The preferences belong to another player,
// so they are only searched: Engine::Preferences would rename a damaged file.
static bool HasBeenPlayed(const fs::path& profile) {
    return ReadText(profile / "preferences.json").find(TermsAcceptedKey) != std::string::npos;
}

// Returns the file that says who is signed in with this profile.
static fs::path UserFileOf(const fs::path& profile) {
    const fs::path ownFile = Service<DiskBasedCache>()->FilePath(CacheKey::UserKey());
    const fs::path file = profile / ownFile.lexically_relative(Device::DataFolder());
    // Old installations have it in the folder of the cache. DiskBasedCache moves it when the profile is used.
    std::error_code missing;
    return fs::exists(file, missing) ? file : profile / "DiskBasedCacheDirectory" / file.filename();
}

static void AddRecoveryCodes(const fs::path& profile, std::vector<Text>& codes) {
    for (auto& line : Split(ReadText(profile / "recovery.txt"), "\n")) {
        const size_t link = line.View().find("lexaroqz://account/recovery?");
        if (link == std::string_view::npos) continue;
        const Text code = DeepLinkRoute(Trim(line.View().substr(link))).GetNamedParam("s");
        if (!code.Empty()) codes.push_back(code);
    }
}

std::vector<Text> FindAccountSecrets() {
    std::multimap<fs::file_time_type, Text, std::greater<>> sessionsByDate;
    std::vector<Text> recoveryCodes;
    std::error_code failure;
    for (auto& profile : fs::directory_iterator(Device::DataFolder().parent_path(), failure)) {
        AddRecoveryCodes(profile, recoveryCodes);
        const bool isOwn = profile.path() == Device::DataFolder();
        if (isOwn || !HasBeenPlayed(profile)) continue;
        const fs::path file = UserFileOf(profile);
        const auto user = Service<LocalStorage>()->GetObject<Ref<DeviceUserDto>>(file);
        if (user && !user->SecretKey.Empty()) {
            sessionsByDate.emplace(fs::last_write_time(file, failure), user->SecretKey);
        }
    }

    std::vector<Text> secrets;
    for (auto& [date, session] : sessionsByDate) secrets.push_back(session);
    secrets.insert(secrets.end(), recoveryCodes.begin(), recoveryCodes.end());
    return secrets;
}

}
