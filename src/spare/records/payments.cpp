/*
 * Defines the record descriptors that payments.h declares, with an explicit number for each field.
 */
#include "spare/records/payments.h"

namespace Kindrel {

RECORD(StoreTabDto, Id = 1, Name = 2, DisplayName = 3, Placement = 4, StoreFrontContext = 5, Order = 6,
    Metadata = 7);
RECORD(ClaimPaymentRequest, PaymentId = 1);
// The struct has no fields, but recordType() still needs a descriptor to return.
RECORD(ClaimPaymentResponse);
RECORD(CreatePaymentRequest, Sku = 1, UserId = 2, DeviceToken = 3, TrackingId = 4, Metadata = 5);
RECORD(CreatePaymentResponse, PaymentId = 1, Provider = 2);
RECORD(PendingPaymentsResponse, PendingPayments = 1);

}
