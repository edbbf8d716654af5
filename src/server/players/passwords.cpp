#include "server/players/passwords.h"

#include "base/guid.h"
#include "base/hash.h"
#include "base/unicode.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "platform/foundation/names.h"
#include "server/core/router.h"

namespace Lexaro::Server {

// How slow new digests are, so that a thief of the database needs long for each guess. Each digest is stored
// with its number of rounds. So this number can be raised, and older passwords stay valid.
static constexpr int LatestRounds = 600'000;

static Bytes DigestOf(const Text& password, const Text& salt, int rounds) {
    return RunLongWork(Concat(rounds, ' ', salt, ' ', password),
        [=] { return SlowDigest(AsBytes(password.View()), AsBytes(salt.View()), rounds); });
}

static Text NewSalt() {
    // RunLongWork returns the same salt when the request runs again.
    return AsChars(RunLongWork("salt", [] { return Bytes(AsBytes(Guid::New().Digits())); }));
}

static bool IsTooLong(const Text& password) {
    static constexpr size_t MaxCharacters = 100, MaxBytes = 400;
    return password.Size() > MaxBytes || CodePoints(password).size() > MaxCharacters;
}

const ErrorRow* SetPassword(Database& database, int userId, const Text& email, const Text& password) {
    const auto existing = database.Run("SELECT email FROM passwords WHERE user = ?", {userId});
    const Text address = email.Empty() && !existing.empty() ? existing[0][0].ToText() : Text(ToLower(email));
    if (IsTooLong(password)) return &Errors::Users::PasswordChangeFailure;
    if (!LooksLikeEmailAddress(address)) return &Errors::Users::InvalidEmailAddress;
    const auto owner = database.Run("SELECT user FROM passwords WHERE email = ?", {address});
    if (!owner.empty() && owner[0][0].To<int>() != userId) return &Errors::Users::EmailInUse;
    if (password.Empty()) {
        if (existing.empty()) return &Errors::Users::PasswordChangeFailure;
        database.Run("UPDATE passwords SET email = ? WHERE user = ?", {address, userId});
        return nullptr;
    }
    const Text salt = NewSalt();
    database.Run("INSERT OR REPLACE INTO passwords VALUES (?, ?, ?, ?, ?)",
        {userId, address, salt, DigestOf(password, salt, LatestRounds), LatestRounds});
    return nullptr;
}

namespace {

// Wrong guesses at the password of one account. After too many of them, nobody can sign in for a minute,
// except on devices that are signed in already. So others can't lock the owner out.
struct Guesses {
    int wrongCount = 0;  // in a row
    DateTime lastGuess;

    bool MustWait(DateTime now) const {
        static constexpr int MaxInARow = 10;  // the texts EMAIL_ACCOUNT_… mention this limit
        static constexpr double RestSeconds = 60;
        // The clock may have been set back.
        return wrongCount >= MaxInARow && std::abs((now - lastGuess).TotalSeconds()) < RestSeconds;
    }
};

}

static bool IsKnownDevice(const Call& call, int userId) {
    const Text device = call.query.Get("c_app_data_id", "");
    return !device.Empty() &&
        !call.database.Run("SELECT 1 FROM sessions WHERE user = ? AND device = ?", {userId, device}).empty();
}

// A stored password may end with a blank that the player doesn't know of: the end of a pasted line. So if the
// digest of the typed password differs from the stored one, this returns that of the password with a blank.
// Both are one long work, because a request may have only a few.
static Bytes DigestToCompare(const Text& password, const Text& salt, int rounds, const Bytes& stored) {
    return RunLongWork(Concat("compare ", rounds, ' ', salt, ' ', password), [=] {
        const auto digestOf = [&](const Text& candidate) {
            return SlowDigest(AsBytes(candidate.View()), AsBytes(salt.View()), rounds);
        };
        const Bytes typed = digestOf(password);
        return SameSecret(typed, stored) ? typed : digestOf(Concat(password, ' '));
    });
}

int FindByPassword(const Call& call, const Text& email, const Text& password) {
    static std::map<int, Guesses> guessesByUser;
    if (IsTooLong(password)) return 0;
    const auto rows = call.database.Run(
        "SELECT user, salt, digest, rounds FROM passwords WHERE email = ?", {Text(ToLower(email))});
    if (rows.empty()) return 0;
    const int userId = rows[0][0].To<int>();
    const Text salt = rows[0][1].ToText();
    const int rounds = rows[0][3].To<int>();
    const DateTime now = Clock::Instance()->ServerTime();
    if (guessesByUser[userId].MustWait(now) && !IsKnownDevice(call, userId)) return 0;
    const Bytes stored = rows[0][2].As<Bytes>();
    if (!SameSecret(DigestToCompare(password, salt, rounds, stored), stored)) {
        ++guessesByUser[userId].wrongCount;
        guessesByUser[userId].lastGuess = now;
        return 0;
    }
    guessesByUser.erase(userId);
    if (rounds < LatestRounds) {
        call.database.Run("UPDATE passwords SET digest = ?, rounds = ? WHERE user = ?",
            {DigestOf(password, salt, LatestRounds), LatestRounds, userId});
    }
    return userId;
}

}
