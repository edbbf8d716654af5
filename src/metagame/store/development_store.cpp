/*
 * Keeps each payment as a small file until it is confirmed, so that an interrupted purchase can be
 * found again after a restart. StartPurchase asks in a dialog and, if the player agrees, calls
 * Pay, which writes the file and then raises OnPaid. A cancelled or declined purchase raises
 * OnFailed. UnconfirmedPayments rebuilds the payments from the files, and ConfirmPayment deletes
 * them one by one.
 */
#include "metagame/store/development_store.h"

#include "base/culture.h"
#include "base/files.h"
#include "base/guid.h"
#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "engine/device.h"
#include "engine/dialog.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/game_console.h"
#include "metagame/api/records/store_rules.h"
#include "platform/foundation/log.h"

namespace Harbix {

// The folder with a file for each payment that hasn't been confirmed yet. The files are named after the
// transactions. They aren't part of the game's data, just as with a real store.
static std::filesystem::path PaymentsFolder() {
    return Device::DataFolder() / "development-store";
}

// Needs only the two ids, which is why a file with the transaction as its name and the product as
// its content is enough to build the payment again.
static StorePayment MakePayment(const Text& productId, const Text& transactionId) {
    return {productId, transactionId,
        ToJson(Value(Value::Map{{"Store", "Development"}, {"TransactionID", transactionId},
            {"Payload", DevelopmentReceipt::Payload(productId, transactionId)}}))};
}

// The price is the last part of the id that is a number with five or more digits.
static std::optional<int> PriceInCents(const Text& productId) {
    std::optional<int> cents;
    for (auto& part : Split(productId, "_")) {
        // In "gems_50_00099", "50" is too short to count and "00099" gives 99. A later match
        // replaces an earlier one.
        if (part.Size() >= 5 && ParseNumber<int>(part)) cents = ParseNumber<int>(part);
    }
    return cents;
}

DevelopmentStore::DevelopmentStore()
    : _declineCommand(GameConsole::AddCallback(
          "IAP-Decline-Payment-Toggle", [this] { _declinesPayments = !_declinesPayments; },
          "Toggle declining payment.")) {}

void DevelopmentStore::FetchProducts(
    const std::vector<Text>& ids, Answer<std::vector<IAPItemModel>> onFetched) {
    std::vector<IAPItemModel> products;
    for (auto& id : ids) {
        if (auto cents = PriceInCents(id)) {
            // Converted before the division, because 99 / 100 would be 0 with integers.
            const Decimal price = Decimal(*cents) / 100;
            products.push_back({id, Culture::Current().FormatMoney(price, "USD"), price, "USD"});
        } else {
            Log::Error("DevelopmentStore :: Couldnt find sku", {{"sku", id}});
        }
    }
    // Answers even if no id had a price. Such ids are just absent from the list.
    onFetched(products);
}

void DevelopmentStore::StartPurchase(const IAPItemModel& product, const Text& name) {
    // The position of the buy label in the list passed to Dialog::Show. Both have to change
    // together.
    static constexpr size_t BuyButton = 0;
    auto localize = [](const char* key) { return LocalizableString{key, key}.Localize(); };
    Dialog::Show(name, localize("DEVELOPMENT_STORE_TEXT"),
        {localize("DEVELOPMENT_STORE_BUY"), localize("GENERIC_CTA_CANCEL")},
        [self = Weak(this), id = product.sku](std::optional<size_t> button) {
            if (!self) return;
            // An empty button differs from BuyButton too, so it counts as cancelling.
            if (button == BuyButton) {
                self->Pay(id);
            } else {
                self->OnFailed.Raise(PurchaseFailureReason::UserCancelled);
            }
        });
}

void DevelopmentStore::Pay(const Text& productId) {
    const std::string transactionId = Guid::New().ToString();
    // The file has to exist before OnPaid is raised, or a payment interrupted before its
    // confirmation would be lost. If it can't be written, the purchase is declined.
    if (_declinesPayments || !WriteFile(PaymentsFolder() / transactionId, productId)) {
        return OnFailed.Raise(PurchaseFailureReason::PaymentDeclined);
    }
    OnPaid.Raise(MakePayment(productId, transactionId));
}

std::vector<StorePayment> DevelopmentStore::UnconfirmedPayments() const {
    std::vector<StorePayment> payments;
    std::error_code ignoredError;
    // If the folder doesn't exist yet, the error leaves the iterator at its end, and the result is
    // empty.
    for (auto& file : std::filesystem::directory_iterator(PaymentsFolder(), ignoredError)) {
        const std::string name = file.path().filename();
        // Skips files that can't be read or whose names aren't transaction ids.
        if (auto product = ReadFile(file); product && Guid::Parse(name)) {
            payments.push_back(MakePayment(AsChars(*product), name));
        }
    }
    return payments;
}

void DevelopmentStore::ConfirmPayment(const Text& transactionId) {
    std::error_code ignoredError;
    // An id that isn't a GUID can't belong to a payment, so nothing is removed. Confirming a
    // payment twice does no harm.
    if (auto id = Guid::Parse(transactionId)) {
        std::filesystem::remove(PaymentsFolder() / id->ToString(), ignoredError);
    }
}

}
