// The account that this device plays with, and its links to identities by which other devices find it.
#pragma once
#include "framework/mvvm/base_service.h"
#include "platform/foundation/api/records/errors_and_events.h"

namespace Lexaro {

struct LexaroProfileModel;

class IAccountService : public virtual IBaseService {
public:
    static constexpr int NO_ACCOUNT = 0;

    virtual int UserId() const = 0;
    bool IsComplete() const { return UserId() != NO_ACCOUNT; }
    virtual bool IsNewUser() const = 0;  // the account was made in this start
    virtual bool IsBanned() const = 0;   // and he is being told so
    virtual bool IsSolvingAccountConflict() const = 0;

    // When the identity belongs to another account the player chooses one; the client starts anew with that.
    virtual void ConnectFacebook(Answer<bool> onFinish) = 0;
    virtual void DisconnectFacebook() = 0;

    virtual void PostAccountRecovery(const Text& secret, Answer<Ref<Error>> callback) = 0;  // with success the client starts anew
    virtual void LogUserOut() = 0;
};

// What the player has to be asked or told about his account.
class IAccountPopups {
public:
    virtual ~IAccountPopups() = default;
    virtual void ShowConflict(Ref<LexaroProfileModel> /*current*/, Ref<LexaroProfileModel> /*conflict*/, Answer<bool> /*switched*/) {}
    virtual void ShowBan(std::optional<DateTime> /*bannedUntilUtc*/, Answer<> /*over*/) {}
};

}
