#include "server/players/accounts.h"

#include "app/startup/api/records/startup_routes.h"
#include "base/guid.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/records/progression.h"
#include "platform/foundation/api/records/account_recovery.h"
#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/session.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/foundation/api/records/users.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/character_mappings.h"
#include "rules/word_filter/api/bad_word_filter.h"
#include "sdk/analytics/api/records/client_events.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/core/site.h"
#include "server/economy/trade.h"
#include "server/games/newcomers.h"
#include "server/games/opponents.h"
#include "server/players/passwords.h"
#include "server/players/settings.h"
#include "social/api/records/profile_stats.h"

namespace Lexaro::Server {

static constexpr int FirstUserId = 100'000'000;  // computer players have lower ids

bool IsPerson(int userId) {
    return userId >= FirstUserId;
}

int FindUserBySession(Database& database, const Text& token) {
    auto rows = database.Run("SELECT user FROM sessions WHERE token = ?", {token});
    return rows.empty() ? 0 : rows[0][0].To<int>();
}

// Players' pictures are on this server. Its address may have changed since a picture was uploaded.
static Text CurrentAddress(const Text& picture) {
    const size_t path = picture.View().find("/uploads/");
    return path == std::string_view::npos ? picture
                                          : Text(Concat(Service<Site>()->url, picture.View().substr(path)));
}

// Fills in what the stored profile can't know.
static void FillInCurrentValues(Database& database, ProfileDTO& profile) {
    profile.Xp = Inventory(database).CommodityCount(profile.UserId, "Stars");
    profile.PictureUrl = CurrentAddress(profile.PictureUrl);
    profile.PictureSmallUrl = CurrentAddress(profile.PictureSmallUrl);
}

Ref<ProfileDTO> FindProfile(Database& database, int userId) {
    if (auto* opponent = FindOpponent(userId)) return opponent->Profile();
    auto rows = database.Run("SELECT profile FROM accounts WHERE id = ?", {userId});
    auto profile = rows.empty() ? nullptr : UnpackStored<ProfileDTO>(rows[0][0]);
    if (profile) FillInCurrentValues(database, *profile);
    return profile;
}

Ref<ProfileDTO> FindBriefProfile(Database& database, int userId) {
    if (auto* opponent = FindOpponent(userId)) return opponent->Profile();
    auto rows = database.Run("SELECT brief FROM accounts WHERE id = ?", {userId});
    auto brief = rows.empty() || rows[0][0].None() ? nullptr : UnpackStored<ProfileDTO>(rows[0][0]);
    if (brief) FillInCurrentValues(database, *brief);
    return brief ? brief : FindProfile(database, userId);
}

// Packs the profile without its statistics, except for the average word scores. The statistics are by far the
// largest part of a profile, and grow with it.
static Bytes PackBriefly(const ProfileDTO& profile) {
    ProfileDTO brief = profile;
    brief.Stats = Make<ProfileStatsDTO>();
    for (auto& [name, value] : profile.Stats->UserStats) {
        if (name.View().starts_with("Words.AverageScore")) brief.Stats->UserStats.Set(name, value);
    }
    return Pack(brief);
}

void SaveProfile(Database& database, const ProfileDTO& profile) {
    const int hides = (profile.PrivacyHideFromSearches ? HidesFromSearches : 0) |
        (profile.PrivacyHideFromSocial ? HidesFromSocial : 0) |
        (profile.PrivacyOnlineStatus == OnlineStatus::Offline ? HidesPresence : 0);
    database.Run(
        "UPDATE accounts SET profile = ?, brief = ?, name = ?, hides = ?, created = ?, average = ? "
        "WHERE id = ?",
        {Pack(profile), PackBriefly(profile), Text(ToLower(profile.DisplayName)), hides,
            profile.Created.value_or(DateTime()).Ticks(), ProfileStats(*profile.Stats).WordAverageScore(),
            profile.UserId});
}

void CompleteAccounts(Database& database) {
    Database::Transaction change(database);
    for (auto& row : database.Run("SELECT id FROM accounts WHERE hides IS NULL")) {
        // A damaged profile must not keep the server from starting.
        ChangeSeparately(database, {{"user_id", row[0]}}, [&] {
            const auto storedProfile = database.Run("SELECT profile FROM accounts WHERE id = ?", {row[0]});
            if (auto profile = UnpackStored<ProfileDTO>(storedProfile[0][0])) SaveProfile(database, *profile);
        });
    }
    change.Commit();
}

// The ids of the people in the rows, and of the computer players whose names `matches` accepts.
static std::vector<int> WithComputerPlayers(const std::vector<Database::Row>& people, auto matches) {
    std::vector<int> userIds;
    for (auto& row : people) userIds.push_back(row[0].To<int>());
    for (auto* opponents : {&Opponents(), &Residents()}) {
        for (auto& opponent : *opponents) {
            if (matches(ToLower(opponent->Name))) userIds.push_back(opponent->UserId);
        }
    }
    return userIds;
}

std::vector<int> FindUsersNamed(Database& database, const Text& name) {
    const Text lowerName = ToLower(Trim(name));
    return WithComputerPlayers(
        database.Run("SELECT id FROM accounts WHERE name = ? ORDER BY id", {lowerName}),
        [&](const Text& other) { return other == lowerName; });
}

std::vector<int> FindUsersByNamePart(Database& database, const Text& namePart, int maxPeople) {
    static constexpr size_t MinIndexedLetters = 3;
    const Text lowerPart = ToLower(Trim(namePart));
    const bool isIndexed = CodePoints(lowerPart).size() >= MinIndexedLetters &&
        lowerPart.View().find('\0') == std::string_view::npos;
    const Text quoted = Concat('"', Replace(lowerPart, "\"", "\"\""), '"');
    const auto people = isIndexed
        ? database.Run(
              "WITH found AS MATERIALIZED "
              "(SELECT rowid AS id, name FROM names WHERE names MATCH ? LIMIT ?) "
              "SELECT id FROM found ORDER BY name",
              {quoted, maxPeople})
        : database.Run("SELECT id FROM accounts INDEXED BY accounts_by_name WHERE instr(name, ?) LIMIT ?",
              {lowerPart, maxPeople});
    return WithComputerPlayers(people,
        [&](const Text& other) { return other.View().find(lowerPart.View()) != std::string_view::npos; });
}

enum class LetterScript { None, Latin, Greek, Cyrillic };

static LetterScript ScriptOf(char32_t letter) {
    static constexpr char32_t FirstGreek = 0x370, FirstCyrillic = 0x400;
    if (letter < FirstGreek) return LetterScript::Latin;
    return letter < FirstCyrillic ? LetterScript::Greek : LetterScript::Cyrillic;
}

// Whether the name seems to speak for the game, or mixes scripts within a word. Some letters of different
// scripts look the same, so a mixed name could pass for another player's.
static bool IsMisleading(const Text& name) {
    static const std::set<std::string_view> ReservedNames{
        "admin", "administrator", "lexaro", "lexaro support", "lexaro team", "moderator", "support"};
    if (ReservedNames.contains(ToLower(Trim(name)))) return true;
    LetterScript wordScript = LetterScript::None;  // that of the last letter in this word
    for (char32_t c : CodePoints(name)) {
        if (!IsLetterOrDigit(c)) wordScript = LetterScript::None;
        if (!IsLetter(c)) continue;
        const LetterScript script = ScriptOf(c);
        if (wordScript != LetterScript::None && wordScript != script) return true;
        wordScript = script;
    }
    return false;
}

const ErrorRow* WhyNameRefused(Database& database, int userId, const Text& name) {
    auto isBadWord = [](std::string_view word) { return Service<IBadWordFilter>()->ContainsBadWord(word); };
    if (!IsUtf8(name) || !IsValidDisplayName(name, isBadWord) || IsMisleading(name)) {
        return &Errors::Users::InvalidUsername;
    }
    const bool isTaken =
        std::ranges::any_of(FindUsersNamed(database, name), [&](int other) { return other != userId; });
    return isTaken ? &Errors::Users::UsernameInUse : nullptr;
}

// ---- Signing in ----

static Text DeviceOf(const Call& call) {
    return call.query.Get("c_app_data_id", "");
}

// From now on, the device belongs to this player. If it does already, the statement changes nothing, so the
// request needn't wait while nothing may be written (Router::isReadOnly).
static void AssignDevice(const Call& call, int userId) {
    if (auto device = DeviceOf(call); !device.Empty()) {
        call.database.Run(
            "INSERT INTO devices VALUES (?, ?) ON CONFLICT DO UPDATE SET user = excluded.user "
            "WHERE user IS NOT excluded.user",
            {device, userId});
    }
}

// The token of the player's session on this device. It is valid until the player changes the password on
// another device.
static Text GetOrCreateSession(Call& call, int userId) {
    call.database.Run(
        "INSERT OR IGNORE INTO sessions VALUES (?, ?, ?)", {Guid::New().Digits(), userId, DeviceOf(call)});
    return call.database
        .Run("SELECT token FROM sessions WHERE user = ? AND device = ?", {userId, DeviceOf(call)})[0][0]
        .As<Text>();
}

void EndOtherSessions(const Call& call, bool includeRecoveryLink) {
    // The first request of a guest has no session yet, so there are no others that could end.
    if (call.session.Empty()) return;
    auto& database = call.database;
    database.Run("DELETE FROM sessions WHERE user = ? AND token != ?", {call.userId, call.session});
    database.Run("DELETE FROM devices WHERE user = ? AND device != ?", {call.userId, DeviceOf(call)});
    database.Run("DELETE FROM guests WHERE user = ?", {call.userId});
    // The player can ask for another link.
    if (includeRecoveryLink) database.Run("DELETE FROM recovery_codes WHERE user = ?", {call.userId});
    database.Run("DELETE FROM identities WHERE user = ?", {call.userId});
    call.push.CloseConnections(call.userId);
    database.Run(
        "UPDATE accounts SET device = NULL WHERE id = ? AND device != ?", {call.userId, DeviceOf(call)});
}

static Ref<Response> AnswerWithSession(Call& call, int userId, bool isNew) {
    auto profile = FindProfile(call.database, userId);
    auto version = ClientVersion::TryCreate(call.query.Get("c_version"));
    auto highest = ClientVersion::TryCreate(profile->HighestClientVersion);
    if (version && (!highest || *version > *highest)) {
        profile->HighestClientVersion = version->ToString();
        SaveProfile(call.database, *profile);
    }
    auto user = Make<UserLoginResponse>();
    CopyFields(*profile, *user);  // name and date
    user->FirstLoginDate = profile->Created;
    user->Id = userId;
    user->SecretKey = GetOrCreateSession(call, userId);
    const auto address = call.database.Run("SELECT email FROM passwords WHERE user = ?", {userId});
    if (!address.empty()) user->Email = address[0][0].ToText();
    user->IsGuest =
        address.empty() && call.database.Run("SELECT 1 FROM identities WHERE user = ?", {userId}).empty();
    user->FirstLoginForGame = isNew;
    return Response::Success<UserLoginResponse>(user);
}

static Ref<Response> SignIn(Call& call, int userId, bool isNew) {
    AssignDevice(call, userId);
    return AnswerWithSession(call, userId, isNew);
}

static Ref<Response> SignInByDevice(Call& call) {
    const Text device = DeviceOf(call);
    if (device.Empty()) return Response::Failure(Errors::Autologin::NoDeviceMatch);
    auto rows = call.database.Run(
        "SELECT ifnull((SELECT user FROM devices WHERE device = ?), "
        "(SELECT max(id) FROM accounts WHERE device = ?))",
        {device, device});
    if (rows[0][0].None()) return Response::Failure(Errors::Autologin::NoDeviceMatch);
    const int userId = rows[0][0].To<int>();
    // If the disk has damaged the profile, nobody can use the account any more.
    if (!FindProfile(call.database, userId)) return Response::Failure(Errors::Autologin::NoDeviceMatch);
    return SignIn(call, userId, false);
}

static Ref<Response> ListAccountsOfDevice(Call& call) {
    const Text device = DeviceOf(call);
    auto answer = Make<AutoLoginResponse>();
    if (device.Empty()) return Response::Success<AutoLoginResponse>(answer);
    for (auto& row :
        call.database.Run("SELECT id FROM accounts WHERE device = ? ORDER BY id DESC", {device})) {
        const int userId = row[0].To<int>();
        const auto profile = FindProfile(call.database, userId);
        if (!profile) continue;  // the disk has damaged it
        auto& match = *answer->MatchingUsers.emplace_back(Make<AutoLoginMatchedUserDto>());
        match.UserId = userId;
        match.UserLoginInfo = Make<UserLoginResponse>();
        match.UserInfo = Make<UserInfo>();
        CopyFields(*profile, *match.UserLoginInfo);
        CopyFields(*profile, *match.UserInfo);
        match.UserLoginInfo->Id = match.UserId;
        match.UserLoginInfo->SecretKey = GetOrCreateSession(call, match.UserId);
        match.UserLoginInfo->FirstLoginDate = profile->Created;
    }
    return Response::Success<AutoLoginResponse>(answer);
}

// Tells all clients of the player which device was opened last. Clients on other devices then ask the player
// where to go on.
static Ref<Response> SetDevice(Call& call) {
    AssignDevice(call, call.userId);
    MultipleDevicesDetectedEvent activeDevice;
    activeDevice.QuellonToken = call.query.Get("c_quellon_token");
    call.push.Send(call.userId, activeDevice);
    return Response::Success();
}

// ---- Recovering accounts ----

// The code gives access to the account, so only its owner gets it, and it can be used once. It is deleted
// when a client uses the session that it got for the code (FinishRecovery). So the player loses nothing if
// that answer is lost, or if the player decides against the other account.
static Ref<Response> GetRecoveryCode(Call& call) {
    call.database.Run("INSERT OR IGNORE INTO recovery_codes (user, code) VALUES (?, ?)",
        {call.userId, Guid::New().Digits()});
    auto info = Make<AccountRecoveryInfo>();
    info->Code =
        call.database.Run("SELECT code FROM recovery_codes WHERE user = ?", {call.userId})[0][0].As<Text>();
    return Response::Success<AccountRecoveryInfo>(info);
}

int FindUserByRecoveryCode(Database& database, const Text& code) {
    auto rows = database.Run("SELECT user FROM recovery_codes WHERE code = ?", {code});
    return rows.empty() ? 0 : rows[0][0].To<int>();
}

// The secret is the code of a recovery link, or the session of another profile on the player's computer.
static Ref<Response> RecoverAccount(Call& call) {
    const Text& secret = call.pathArguments[0];
    // The other profile keeps its session, and this device gets one of its own. So a new password in one of
    // them signs out the other.
    if (const int owner = FindUserBySession(call.database, secret)) {
        return AnswerWithSession(call, owner, /*isNew=*/false);
    }
    const int userId = FindUserByRecoveryCode(call.database, secret);
    if (!userId) return Response::Failure(Errors::Users::ExpiredAccountRecoveryLink);
    const Text session = GetOrCreateSession(call, userId);
    // If another device got a session for the code before, and hasn't used it, that session ends. Devices
    // that belong to the account have opened its own link. They stay signed in.
    call.database.Run(
        "DELETE FROM sessions WHERE token = (SELECT session FROM recovery_codes WHERE user = ?1) "
        "AND token != ?2 AND device NOT IN (SELECT device FROM devices WHERE user = ?1)",
        {userId, session});
    call.database.Run("UPDATE recovery_codes SET session = ? WHERE user = ?", {session, userId});
    return AnswerWithSession(call, userId, false);
}

void FinishRecovery(const Call& call) {
    const bool isRecovered =
        !call.database
             .Run("SELECT 1 FROM recovery_codes WHERE user = ? AND session = ?", {call.userId, call.session})
             .empty();
    if (!isRecovered) return;
    call.database.Run("DELETE FROM recovery_codes WHERE user = ?", {call.userId});
    AssignDevice(call, call.userId);
}

static GameLocale ChooseLanguage(Text deviceLocale) {  // such as "en_US"
    std::string code = ToLower(Replace(deviceLocale, "_", "-"));
    for (GameLocale locale : LocalesInUse()) {
        if (ToIsoString(locale) == code) return locale;
    }
    for (GameLocale locale : LocalesInUse()) {
        if (ToIsoString(locale).View().substr(0, 2) == code.substr(0, 2)) return locale;
    }
    return GameLocale::English_US;
}

static const Content<OrderedMap<Text, int>> welcomeGifts{"new_player.json"};

// Counts an account that is being created. Returns false if the settings allow no more within this hour. The
// count isn't in the database, where a refusal would undo it with everything else.
static bool TryCountNewAccount() {
    static DateTime hourStart;  // when the count began
    static int newAccounts = 0;
    const int maxAccounts = Settings::NewAccountsAnHour();
    const DateTime now = Clock::Instance()->ServerTime();
    if (std::abs((now - hourStart).TotalHours()) >= 1) {
        hourStart = now;
        newAccounts = 0;
    }
    if (maxAccounts <= 0) return true;
    ++newAccounts;
    return newAccounts <= maxAccounts;
}

// The name of a new player begins with this word. Names can't have accents.
static const char* WordForPlayer(GameLocale language) {
    switch (language) {
        case GameLocale::German: return "Spieler";
        case GameLocale::French: return "Joueur";
        case GameLocale::Spanish: return "Jugador";
        case GameLocale::Italian: return "Giocatore";
        case GameLocale::Portuguese: return "Jogador";
        case GameLocale::Turkish: return "Oyuncu";
        default: return "Player";
    }
}

static Ref<Response> CreateAccount(Call& call) {
    auto request = call.Body<UserCreateRequest>();
    Database::Transaction change(call.database);
    int userId = call.database.Run("SELECT max(?, ifnull(max(id) + 1, 0)) FROM accounts", {FirstUserId})[0][0]
                     .To<int>();

    auto profile = Make<ProfileDTO>();
    profile->UserId = userId;
    auto chooseName = [&](const Text& requestedName, const Text& defaultName) {
        return WhyNameRefused(call.database, userId, requestedName) ? defaultName : Text(Trim(requestedName));
    };
    profile->PrimaryLanguage = ChooseLanguage(call.query.Get("c_locale"));
    // The number isn't a word of its own: other players would only see its first digit.
    const Text proposedName = Concat(WordForPlayer(profile->PrimaryLanguage), userId - FirstUserId + 1);
    profile->Name = chooseName(request->Name, proposedName);
    profile->DisplayName = chooseName(request->DisplayName, profile->Name);
    profile->Level = 1;
    profile->Created = Clock::Instance()->ServerTime();
    profile->PlayedLanguages = {profile->PrimaryLanguage};
    profile->DefaultGameMode = GameMode::MODERN;
    profile->Stats = Make<ProfileStatsDTO>();
    profile->SettingIsAudioEnabled = profile->SettingIsTileTrailEnabled = true;
    call.database.Run("INSERT INTO accounts (id, device) VALUES (?, ?)", {userId, DeviceOf(call)});
    SaveProfile(call.database, *profile);
    for (Trade trade(call.database, userId); auto& [key, count] : *welcomeGifts) trade.Give(key, count);
    if (!request->Email.Empty()) {
        if (auto* refusal = SetPassword(call.database, userId, request->Email, request->Password)) {
            return Response::Failure(*refusal);
        }
    }
    if (request->SsoType) AttachIdentity(call.database, userId, *request->SsoType, request->SsoToken);
    // This comes last, because a request with a password runs several times up to here (see RunLongWork).
    if (!TryCountNewAccount()) return Response::Failure(Errors::General::TooManyRequests);
    change.Commit();
    return SignIn(call, userId, true);
}

// ---- Guests, who began to play before they reached this server ----

// A guest's client has no token yet. Its first request creates the account, and the answer brings the token.
int GetOrCreateGuestAccount(const Call& guestCall, const Text& guest) {
    if (auto existingGuest = FindGuest(guestCall.database, guest)) return existingGuest->first;
    Call call = guestCall;
    const Bytes emptyRequest = Pack(UserCreateRequest());
    call.body = emptyRequest;
    const auto answer = CreateAccount(call);
    if (!answer->IsSuccess) throw CommonException(answer->Error);
    const int userId = answer.As<ResponseOf<UserLoginResponse>>()->Data->Id;
    call.database.Run("INSERT INTO guests VALUES (?, ?)", {guest, userId});
    return userId;
}

std::optional<std::pair<int, Text>> FindGuest(Database& database, const Text& guest) {
    auto rows = database.Run(
        "SELECT user, token FROM sessions JOIN guests USING (user) WHERE guest = ? "
        "ORDER BY sessions.rowid LIMIT 1",
        {guest});
    if (rows.empty()) return std::nullopt;
    return std::pair(rows[0][0].To<int>(), rows[0][1].As<Text>());
}

static Ref<Response> OpenDevice(Call& call) {
    ChallengeReturningPlayer(call);
    auto opened = Make<OpenResponse>();
    opened->PusherKey = call.push.key;
    opened->PusherCluster = Service<Site>()->url + "/push";
    // The player may have changed the name on another device.
    if (auto profile = FindProfile(call.database, call.userId)) {
        opened->User = Make<UserDto>();
        CopyFields(*profile, *opened->User);
        opened->User->Id = call.userId;
    }
    return Response::Success<OpenResponse>(opened);
}

// ---- Identities of other providers ----

// This server can't ask the providers. It trusts every client that has the right token.

static Ref<Response> SignInByIdentity(Call& call) {
    auto request = call.Body<UserLoginRequest>();
    if (!request->SsoType && !request->Email.Empty()) {
        const int owner = FindByPassword(call, request->Email, request->Password);
        return owner ? SignIn(call, owner, false) : Response::Failure(Errors::Sessions::InvalidLogin);
    }
    if (auto valid = request->IsValid(); !valid.IsValid()) {
        return Response::Failure(
            Ref<Error>(Errors::General::ParameterValidationFailed)->WithMessage(valid.ErrorsAsString()));
    }
    auto rows = call.database.Run("SELECT user FROM identities WHERE provider = ? AND secret = ?",
        {int(request->SsoType.value_or(SsoType{})), request->SsoToken});
    if (rows.empty()) return Response::Failure(Errors::Sessions::SsoTokenHasNoAccount);
    return SignIn(call, rows[0][0].To<int>(), false);
}

void AttachIdentity(Database& database, int userId, SsoType provider, const Text& secret) {
    if (!secret.Empty()) {
        database.Run("INSERT OR IGNORE INTO identities VALUES (?, ?, ?)", {int(provider), secret, userId});
    }
}

static Ref<Response> AttachGamesService(Call& call) {
    AttachIdentity(
        call.database, call.userId, SsoType::GooglePlayGame, call.Body<GooglePlayGamesRequest>()->AuthCode);
    return Response::Success();
}

static Ref<Response> DetachIdentity(Call& call) {
    auto provider = ParseEnum<SsoType>(call.pathArguments[0]);
    if (!provider) return Response::Failure(Errors::General::EntityNotFound);
    call.database.Run(
        "DELETE FROM identities WHERE provider = ? AND user = ?", {int(*provider), call.userId});
    return Response::Success();
}

// ---- Terms of service ----

static constexpr int TermsVersion = 1;  // of content/server/pages/terms.html

static Ref<Response> GetTerms(Call& call) {
    auto terms = Make<LatestTermsOfServiceResponse>();
    terms->Version = TermsVersion;
    terms->Accepted =
        !call.database
             .Run("SELECT 1 FROM accepted_terms WHERE user = ? AND version = ?", {call.userId, TermsVersion})
             .empty();
    return Response::Success<LatestTermsOfServiceResponse>(terms);
}

static Ref<Response> AcceptTerms(Call& call) {
    call.database.Run("INSERT OR REPLACE INTO accepted_terms VALUES (?, ?)", {call.userId, TermsVersion});
    return Response::Success();
}

static Ref<Response> AllowCacheCleaning(Call&) {
    return Response::Success();
}

Routes AccountRoutes() {
    return {
        {Api::SignInByDevice, SignInByDevice, /*isForEverybody=*/true},
        {Api::ListAccountsOfDevice, ListAccountsOfDevice, /*isForEverybody=*/true},
        {Api::SignIn, SignInByIdentity, /*isForEverybody=*/true},
        {Api::GetRecoveryCode, GetRecoveryCode},
        {Api::RecoverAccount, RecoverAccount},
        {Api::AttachGamesService, AttachGamesService},
        {Api::SignOutOfIdentity, DetachIdentity},
        {Api::GetTerms, GetTerms},
        {Api::AcceptTerms, AcceptTerms},
        {Api::CreateAccount, CreateAccount, /*isForEverybody=*/true},
        {Api::SetDevice, SetDevice},
        {Api::OpenDevice, OpenDevice},
        {Api::MayCleanCache, AllowCacheCleaning, /*isForEverybody=*/true},
    };
}

}
