/*
 * Defines the field tables of the offline actions, and of the request and answer that carry them.
 * ClientAction's table also lists the derived actions by number, so the base type leads to the
 * table of each kind.
 */
#include "platform/foundation/api/records/client_actions.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

// The second list pairs a number with the address of each derived table. Since only addresses are
// taken, it can name tables that are constructed further down. A new kind of action needs an entry
// here besides its own RECORD.
const RecordType ClientAction::record = RecordType::Of<ClientAction>("ClientAction", {
    RECORD_FIELDS(ClientAction, Id = 1, Timestamp = 2, SecondsSinceSessionStart = 3, AutoConfigGitHash = 4)
}, {
    {100000, &TransactionClientAction::record},
    {100001, &InternalPurchaseAction::record},
    {100010, &ActivateQuestsClientAction::record},
    {100011, &MarkQuestsReadyToClaimClientAction::record},
    {100012, &MarkQuestMilestonesReadyToClaimClientAction::record},
    {100013, &CompleteQuestClientAction::record},
    {100014, &ClaimQuestMilestoneClientAction::record},
});

RECORD(ClientActionsRequest, ClientActions = 1);
RECORD(FailedClientActionInfo, Id = 1, ErrorCode = 2, Message = 3);
RECORD(ClientActionsResponse, Processed = 1, Unprocessed = 2, Failed = 3, RetryAfter = 4, FailedDetails = 5);
// Own fields start at 101, clear of the 1 to 4 that ClientAction uses for the inherited ones.
RECORD(TransactionClientAction, Adjustments = 101);
RECORD(InternalPurchaseAction, StoreListingName = 101, IapSku = 102, PurchaseLimitPerCustomer = 103, PurchaseLimitReset = 104,
    PurchaseLimitResetFixed = 105, Debits = 150, Credits = 151, ExtraCredits = 152, Signature = 153);
RECORD(ActivateQuestsClientAction, Keys = 101);
RECORD(ClaimQuestMilestoneClientAction, Key = 101, MilestoneKey = 102);
RECORD(CompleteQuestClientAction, Key = 101);
RECORD(MarkQuestMilestonesReadyToClaimClientAction, Keys = 101);
RECORD(MarkQuestsReadyToClaimClientAction, Keys = 101);

}
