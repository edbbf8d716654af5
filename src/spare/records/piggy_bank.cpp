/*
 * Builds the descriptors for the piggy bank records, from the bank's settings to a player's
 * balance and the purchase messages. The last two structs extend the purchase types of the store.
 */
#include "spare/records/piggy_bank.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

RECORD(PiggyBankVisualSettingsDto, PromptSilenceTimer = 1, DlcKey = 2, ExtraData = 3,
    BankFullPromptSilenceTimer = 4);
RECORD(PiggyBankDto, Key = 1, Name = 2, Description = 3, EventKey = 4, OutputCommodityKey = 5,
    MinThreshold = 6, MaxThreshold = 7, CommoditiesConversions = 8, StoreListing = 9, VisualSettings = 10,
    MaxLevel = 11, ExpiresOn = 12, OpenGrants = 13);
RECORD(UserPiggyBankFlagsDto, IsPremiumActive = 1, WasPremiumActive = 2);
RECORD(UserPiggyBankDto, PiggyBank = 1, Balance = 2, Level = 3, PremiumPiggyBank = 4, IsPremiumActive = 5,
    PremiumStoreListing = 6, PremiumExpiryDate = 7, Flags = 8);
RECORD(OpenPiggyBankResponse, UserPiggyBank = 1, Adjustments = 2);
RECORD(PiggyBankPurchaseRequest);
// Lists just the field added here, under 101 instead of 1; what comes from PurchaseResponse isn't
// named.
RECORD(PiggyBankPurchaseResponse, UserPiggyBank = 101);

}
