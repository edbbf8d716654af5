// Players verify their phone number with a code, which comes to their inbox instead of their phone. After
// that, players who have the number in their address book can find them, unless they hide.
#include "server/social/contacts.h"

#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/random_choices.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/lexaro_errors.h"
#include "server/core/call.h"
#include "server/players/accounts.h"
#include "server/social/blocks.h"
#include "server/social/inbox.h"
#include "social/api/records/invite_routes.h"
#include "social/api/records/profile.h"

namespace Lexaro::Server {

using namespace LexaroErrors::PhoneNumbers;

static constexpr int CodeLength = 4, CodeValidityMinutes = 10, MaxCodeTries = 5;
static constexpr size_t MinPhoneDigits = 6, ComparedDigits = 9;
static constexpr size_t MaxCountryCodeLength = 7;  // such as "44-1624"

static std::string DigitsOf(std::string_view text) {
    std::string digits;
    std::ranges::copy_if(text, std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
    return digits;
}

// The digits by which numbers are compared. People write the same number in many ways, with and without the
// country code. If it is missing, it is that of the player who has written the number, `country`. The last
// digits are enough to tell numbers apart.
static Text PhoneKeyOf(std::string_view number, const Text& country) {
    std::string digits = DigitsOf(number);
    if (digits.size() < MinPhoneDigits) return "";
    const bool hasCountry = number.starts_with('+') || digits.starts_with("00");
    if (!hasCountry) {
        const size_t leadingZeros = digits.starts_with('0') ? 1 : 0;
        digits = DigitsOf(country.View().substr(0, MaxCountryCodeLength)) + digits.substr(leadingZeros);
    }
    return digits.size() > ComparedDigits ? digits.substr(digits.size() - ComparedDigits) : digits;
}

static void SetPhoneFlags(Call& call, bool isVerified, bool isConnected) {
    auto profile = FindProfile(call.database, call.userId);
    profile->IsPhoneNumberVerified = isVerified;
    profile->IsAddressBookConnected = isConnected;
    SaveProfile(call.database, *profile);
}

// How often each player has tried to enter the last code. This isn't in the database, where a refused request
// would undo it.
static std::map<int, int> codeTriesByUser;

// Whether another player has verified this number. Codes come to the inbox of the player who asks for them,
// so they don't prove who owns the phone. The number belongs to the first player who verifies it.
static bool IsVerifiedByAnother(Call& call, const Text& number) {
    const auto others = call.database.Run(
        "SELECT 1 FROM phones WHERE number = ? AND user != ? AND verified", {number, call.userId});
    return !others.empty();
}

static Ref<Response> SendCode(Call& call) {
    const auto request = call.Body<AuthenticateRequest>();
    const Text number = PhoneKeyOf(request->PhoneNumber.View(), request->CountryCode);
    if (number.Empty()) return Response::Failure(WrongNumber);
    if (IsVerifiedByAnother(call, number)) return Response::Failure(TakenNumber);
    Text code;
    for (int i = 0; i < CodeLength; ++i) {
        code = Concat(code, PickRandom(std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    }
    for (auto& row : call.database.Run("SELECT code FROM phones WHERE user = ?", {call.userId})) {
        WithdrawFromInbox(call.database, call.userId, "phone-" + row[0].ToText());
    }
    // If the player has verified this number before, it stays verified. The client may have asked again
    // before it got the answer. Any other number has to be verified first.
    const auto verifiedRows = call.database.Run(
        "SELECT 1 FROM phones WHERE user = ? AND number = ? AND verified", {call.userId, number});
    const bool isVerified = !verifiedRows.empty();
    call.database.Run(
        "INSERT OR REPLACE INTO phones (user, number, code, due, country, verified) "
        "VALUES (?, ?, ?, ?, ?, ?)",
        {call.userId, number, code, Clock::Instance()->ServerTime().AddMinutes(CodeValidityMinutes).Ticks(),
            request->CountryCode, int(isVerified)});
    if (!isVerified) SetPhoneFlags(call, /*isVerified=*/false, /*isConnected=*/false);
    codeTriesByUser.erase(call.userId);
    // If the same code was sent before, its message must go, because the inbox takes each id only once.
    call.database.Run("DELETE FROM inbox WHERE user = ? AND id = ?", {call.userId, "phone-" + code});
    PostToInbox(call.database, call.userId, InboxEntry("phone-" + code, "Lexaro: " + code, "Message"));
    return Response::Success();
}

static Ref<Response> VerifyCode(Call& call) {
    const auto rows = call.database.Run("SELECT code, due, number FROM phones WHERE user = ?", {call.userId});
    if (rows.empty()) return Response::Failure(WrongCode);
    const bool isTooOld = rows[0][1].To<int64_t>() < Clock::Instance()->ServerTime().Ticks();
    if (isTooOld) return Response::Failure(ExpiredCode);
    const int tryCount = ++codeTriesByUser[call.userId];
    if (tryCount > MaxCodeTries) return Response::Failure(ExpiredCode);
    if (call.Body<VerifyRequest>()->Code != rows[0][0].ToText()) return Response::Failure(WrongCode);
    // Another player may have verified the number since the code was sent.
    if (IsVerifiedByAnother(call, rows[0][2].ToText())) return Response::Failure(TakenNumber);
    call.database.Run("UPDATE phones SET verified = 1 WHERE user = ?", {call.userId});
    WithdrawFromInbox(call.database, call.userId, "phone-" + rows[0][0].ToText());
    SetPhoneFlags(call, /*isVerified=*/true, /*isConnected=*/false);
    return Response::Success();
}

static Ref<Response> RemovePhone(Call& call) {
    call.database.Run("DELETE FROM phones WHERE user = ?", {call.userId});
    call.database.Run("DELETE FROM contacts WHERE user = ?", {call.userId});
    SetPhoneFlags(call, /*isVerified=*/false, /*isConnected=*/false);
    return Response::Success();
}

// Clients send all contacts at each start, so usually nothing has changed.
static void SaveContacts(Call& call, const std::set<Text>& numbers) {
    std::set<Text> savedNumbers;
    for (auto& row : call.database.Run("SELECT number FROM contacts WHERE user = ?", {call.userId})) {
        savedNumbers.insert(row[0].ToText());
    }
    if (savedNumbers == numbers) return;
    call.database.Run("DELETE FROM contacts WHERE user = ?", {call.userId});
    for (auto& number : numbers) {
        call.database.Run("INSERT INTO contacts VALUES (?, ?)", {call.userId, number});
    }
}

static Ref<Response> SyncContacts(Call& call) {
    if (!FindProfile(call.database, call.userId)->IsPhoneNumberVerified) {
        return Response::Failure(Errors::General::Unauthorized);
    }
    auto answer = Make<SynchronizeResponse>();
    const auto contacts = call.Body<SynchronizeRequest>();
    std::multimap<Text, Text> numbers;  // as the player has written them, by PhoneKeyOf
    const auto ownRows =
        call.database.Run("SELECT ifnull(country, '') FROM phones WHERE user = ?", {call.userId});
    const Text country = ownRows.empty() ? Text("") : ownRows[0][0].ToText();
    for (auto& number : contacts->PhoneNumbers | std::views::take(Api::MaxContacts)) {
        const Text key = PhoneKeyOf(number.View(), country);
        if (!key.Empty()) numbers.emplace(key, number);
    }
    SaveContacts(call, {std::views::keys(numbers).begin(), std::views::keys(numbers).end()});
    const auto owners = call.database.Run(
        "SELECT number, p.user FROM contacts c JOIN phones p USING (number) "
        "WHERE c.user = ?1 AND p.user != ?1 AND verified",
        {call.userId});
    for (auto& row : owners) {
        const int ownerId = row[1].To<int>();
        const auto [first, last] = numbers.equal_range(row[0].ToText());
        if (first == last || !IsContact(call.database, call.userId, ownerId)) continue;
        for (auto& number : std::ranges::subrange(first, last) | std::views::values) {
            answer->PhoneNumbersToUserIds.Set(number, ownerId);
        }
    }
    SetPhoneFlags(call, /*isVerified=*/true, /*isConnected=*/true);
    return Response::Success<SynchronizeResponse>(answer);
}

std::set<int> ContactsOf(Database& database, int userId) {
    std::set<int> contacts;
    for (auto& row : database.Run(
             "SELECT p.user FROM contacts c JOIN phones p USING (number) WHERE c.user = ? AND p.verified",
             {userId})) {
        contacts.insert(row[0].To<int>());
    }
    return contacts;
}

bool IsContact(Database& database, int userId, int otherId) {
    const auto entries = database.Run(
        "SELECT 1 FROM contacts c JOIN phones p USING (number) "
        "WHERE c.user = ? AND p.user = ? AND p.verified",
        {userId, otherId});
    if (entries.empty()) return false;
    const auto profile = FindBriefProfile(database, otherId);  // null if the disk has damaged it
    return profile && !profile->PrivacyHideFromSearches && !HasBlocked(database, otherId, userId);
}

Routes ContactRoutes() {
    return {
        {Api::SendPhoneNumber, SendCode},
        {Api::VerifyPhoneNumber, VerifyCode},
        {Api::RevokePhoneNumber, RemovePhone},
        {Api::SyncContacts, SyncContacts},
    };
}

}
