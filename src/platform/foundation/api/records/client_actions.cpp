#include "platform/foundation/api/records/client_actions.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType ClientAction::record = RecordType::Of<ClientAction>("ClientAction", nullptr, {
    {1, "Id", &ClientAction::Id},
    {2, "Timestamp", &ClientAction::Timestamp},
    {3, "SecondsSinceSessionStart", &ClientAction::SecondsSinceSessionStart},
    {4, "AutoConfigGitHash", &ClientAction::AutoConfigGitHash},
}, {
    {100000, &TransactionClientAction::record},
    {100001, &InternalPurchaseAction::record},
    {100010, &ActivateQuestsClientAction::record},
    {100011, &MarkQuestsReadyToClaimClientAction::record},
    {100012, &MarkQuestMilestonesReadyToClaimClientAction::record},
    {100013, &CompleteQuestClientAction::record},
    {100014, &ClaimQuestMilestoneClientAction::record},
});

const RecordType ClientActionsRequest::record = RecordType::Of<ClientActionsRequest>("ClientActionsRequest", nullptr, {
    {1, "ClientActions", &ClientActionsRequest::ClientActions},
});

const RecordType FailedClientActionInfo::record = RecordType::Of<FailedClientActionInfo>("FailedClientActionInfo", nullptr, {
    {1, "Id", &FailedClientActionInfo::Id},
    {2, "ErrorCode", &FailedClientActionInfo::ErrorCode},
    {3, "Message", &FailedClientActionInfo::Message},
});

const RecordType ClientActionsResponse::record = RecordType::Of<ClientActionsResponse>("ClientActionsResponse", nullptr, {
    {1, "Processed", &ClientActionsResponse::Processed},
    {2, "Unprocessed", &ClientActionsResponse::Unprocessed},
    {3, "Failed", &ClientActionsResponse::Failed},
    {4, "RetryAfter", &ClientActionsResponse::RetryAfter},
    {5, "FailedDetails", &ClientActionsResponse::FailedDetails},
});

const RecordType TransactionClientAction::record = RecordType::Of<TransactionClientAction>("TransactionClientAction", &ClientAction::record, {
    {101, "Adjustments", &TransactionClientAction::Adjustments},
});

const RecordType InternalPurchaseAction::record = RecordType::Of<InternalPurchaseAction>("InternalPurchaseAction", &ClientAction::record, {
    {101, "StoreListingName", &InternalPurchaseAction::StoreListingName},
    {102, "IapSku", &InternalPurchaseAction::IapSku},
    {103, "PurchaseLimitPerCustomer", &InternalPurchaseAction::PurchaseLimitPerCustomer},
    {104, "PurchaseLimitReset", &InternalPurchaseAction::PurchaseLimitReset},
    {105, "PurchaseLimitResetFixed", &InternalPurchaseAction::PurchaseLimitResetFixed},
    {150, "Debits", &InternalPurchaseAction::Debits},
    {151, "Credits", &InternalPurchaseAction::Credits},
    {152, "ExtraCredits", &InternalPurchaseAction::ExtraCredits},
    {153, "Signature", &InternalPurchaseAction::Signature},
});

const RecordType ActivateQuestsClientAction::record = RecordType::Of<ActivateQuestsClientAction>("ActivateQuestsClientAction", &ClientAction::record, {
    {101, "Keys", &ActivateQuestsClientAction::Keys},
});

const RecordType ClaimQuestMilestoneClientAction::record = RecordType::Of<ClaimQuestMilestoneClientAction>("ClaimQuestMilestoneClientAction", &ClientAction::record, {
    {101, "Key", &ClaimQuestMilestoneClientAction::Key},
    {102, "MilestoneKey", &ClaimQuestMilestoneClientAction::MilestoneKey},
});

const RecordType CompleteQuestClientAction::record = RecordType::Of<CompleteQuestClientAction>("CompleteQuestClientAction", &ClientAction::record, {
    {101, "Key", &CompleteQuestClientAction::Key},
});

const RecordType MarkQuestMilestonesReadyToClaimClientAction::record = RecordType::Of<MarkQuestMilestonesReadyToClaimClientAction>("MarkQuestMilestonesReadyToClaimClientAction", &ClientAction::record, {
    {101, "Keys", &MarkQuestMilestonesReadyToClaimClientAction::Keys},
});

const RecordType MarkQuestsReadyToClaimClientAction::record = RecordType::Of<MarkQuestsReadyToClaimClientAction>("MarkQuestsReadyToClaimClientAction", &ClientAction::record, {
    {101, "Keys", &MarkQuestsReadyToClaimClientAction::Keys},
});

}
