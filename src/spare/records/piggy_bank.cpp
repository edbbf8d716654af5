#include "spare/records/piggy_bank.h"

#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

const RecordType PiggyBankVisualSettingsDto::record = RecordType::Of<PiggyBankVisualSettingsDto>("PiggyBankVisualSettingsDto", nullptr, {
    {1, "PromptSilenceTimer", &PiggyBankVisualSettingsDto::PromptSilenceTimer},
    {2, "DlcKey", &PiggyBankVisualSettingsDto::DlcKey},
    {3, "ExtraData", &PiggyBankVisualSettingsDto::ExtraData},
    {4, "BankFullPromptSilenceTimer", &PiggyBankVisualSettingsDto::BankFullPromptSilenceTimer},
});

const RecordType PiggyBankDto::record = RecordType::Of<PiggyBankDto>("PiggyBankDto", nullptr, {
    {1, "Key", &PiggyBankDto::Key},
    {2, "Name", &PiggyBankDto::Name},
    {3, "Description", &PiggyBankDto::Description},
    {4, "EventKey", &PiggyBankDto::EventKey},
    {5, "OutputCommodityKey", &PiggyBankDto::OutputCommodityKey},
    {6, "MinThreshold", &PiggyBankDto::MinThreshold},
    {7, "MaxThreshold", &PiggyBankDto::MaxThreshold},
    {8, "CommoditiesConversions", &PiggyBankDto::CommoditiesConversions},
    {9, "StoreListing", &PiggyBankDto::StoreListing},
    {10, "VisualSettings", &PiggyBankDto::VisualSettings},
    {11, "MaxLevel", &PiggyBankDto::MaxLevel},
    {12, "ExpiresOn", &PiggyBankDto::ExpiresOn},
    {13, "OpenGrants", &PiggyBankDto::OpenGrants},
});

const RecordType UserPiggyBankFlagsDto::record = RecordType::Of<UserPiggyBankFlagsDto>("UserPiggyBankFlagsDto", nullptr, {
    {1, "IsPremiumActive", &UserPiggyBankFlagsDto::IsPremiumActive},
    {2, "WasPremiumActive", &UserPiggyBankFlagsDto::WasPremiumActive},
});

const RecordType UserPiggyBankDto::record = RecordType::Of<UserPiggyBankDto>("UserPiggyBankDto", nullptr, {
    {1, "PiggyBank", &UserPiggyBankDto::PiggyBank},
    {2, "Balance", &UserPiggyBankDto::Balance},
    {3, "Level", &UserPiggyBankDto::Level},
    {4, "PremiumPiggyBank", &UserPiggyBankDto::PremiumPiggyBank},
    {5, "IsPremiumActive", &UserPiggyBankDto::IsPremiumActive},
    {6, "PremiumStoreListing", &UserPiggyBankDto::PremiumStoreListing},
    {7, "PremiumExpiryDate", &UserPiggyBankDto::PremiumExpiryDate},
    {8, "Flags", &UserPiggyBankDto::Flags},
});

const RecordType OpenPiggyBankResponse::record = RecordType::Of<OpenPiggyBankResponse>("OpenPiggyBankResponse", nullptr, {
    {1, "UserPiggyBank", &OpenPiggyBankResponse::UserPiggyBank},
    {2, "Adjustments", &OpenPiggyBankResponse::Adjustments},
});

const RecordType PiggyBankPurchaseRequest::record = RecordType::Of<PiggyBankPurchaseRequest>("PiggyBankPurchaseRequest", &PurchaseRequest::record, {});

const RecordType PiggyBankPurchaseResponse::record = RecordType::Of<PiggyBankPurchaseResponse>("PiggyBankPurchaseResponse", &PurchaseResponse::record, {
    {101, "UserPiggyBank", &PiggyBankPurchaseResponse::UserPiggyBank},
});

}
