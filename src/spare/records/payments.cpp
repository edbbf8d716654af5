#include "spare/records/payments.h"

namespace Kindrel {

const RecordType StoreTabDto::record = RecordType::Of<StoreTabDto>("StoreTabDto", nullptr, {
    {1, "Id", &StoreTabDto::Id},
    {2, "Name", &StoreTabDto::Name},
    {3, "DisplayName", &StoreTabDto::DisplayName},
    {4, "Placement", &StoreTabDto::Placement},
    {5, "StoreFrontContext", &StoreTabDto::StoreFrontContext},
    {6, "Order", &StoreTabDto::Order},
    {7, "Metadata", &StoreTabDto::Metadata},
});

const RecordType ClaimPaymentRequest::record = RecordType::Of<ClaimPaymentRequest>("ClaimPaymentRequest", nullptr, {
    {1, "PaymentId", &ClaimPaymentRequest::PaymentId},
});

const RecordType ClaimPaymentResponse::record = RecordType::Of<ClaimPaymentResponse>("ClaimPaymentResponse", nullptr, {});

const RecordType CreatePaymentRequest::record = RecordType::Of<CreatePaymentRequest>("CreatePaymentRequest", nullptr, {
    {1, "Sku", &CreatePaymentRequest::Sku},
    {2, "UserId", &CreatePaymentRequest::UserId},
    {3, "DeviceToken", &CreatePaymentRequest::DeviceToken},
    {4, "TrackingId", &CreatePaymentRequest::TrackingId},
    {5, "Metadata", &CreatePaymentRequest::Metadata},
});

const RecordType CreatePaymentResponse::record = RecordType::Of<CreatePaymentResponse>("CreatePaymentResponse", nullptr, {
    {1, "PaymentId", &CreatePaymentResponse::PaymentId},
    {2, "Provider", &CreatePaymentResponse::Provider},
});

const RecordType PendingPaymentsResponse::record = RecordType::Of<PendingPaymentsResponse>("PendingPaymentsResponse", nullptr, {
    {1, "PendingPayments", &PendingPaymentsResponse::PendingPayments},
});

}
