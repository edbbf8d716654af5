// Settings of accounts that only the server uses.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<int> NewAccountsAnHour{"new-accounts-an-hour", 60};  // 0: no limit

}
