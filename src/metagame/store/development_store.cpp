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
static std::filesystem::path Payments() {
    return Device::DataFolder() / "development-store";
}

static StorePayment Payment(const Text& productId, const Text& transactionId) {
    return {productId, transactionId,
        ToJson(Value(Value::Map{{"Store", "Development"}, {"TransactionID", transactionId},
            {"Payload", DevelopmentReceipt::Payload(productId, transactionId)}}))};
}

// The price is the last part of the id that is a number with five or more digits.
static std::optional<int> CentsOf(const Text& productId) {
    std::optional<int> cents;
    for (auto& part : Split(productId, "_")) {
        if (part.Size() >= 5 && ParseNumber<int>(part)) cents = ParseNumber<int>(part);
    }
    return cents;
}

DevelopmentStore::DevelopmentStore()
    : _command(GameConsole::AddCallback(
          "IAP-Decline-Payment-Toggle", [this] { _declines = !_declines; }, "Toggle declining payment.")) {}

void DevelopmentStore::FetchProducts(const std::vector<Text>& ids, Answer<std::vector<IAPItemModel>> known) {
    std::vector<IAPItemModel> products;
    for (auto& id : ids) {
        if (auto cents = CentsOf(id)) {
            const Decimal price = Decimal(*cents) / 100;
            products.push_back({id, Culture::Current().Money(price, "USD"), price, "USD"});
        } else {
            Log::Error("DevelopmentStore :: Couldnt find sku", {{"sku", id}});
        }
    }
    known(products);
}

void DevelopmentStore::StartPurchase(const IAPItemModel& product, const Text& name) {
    static constexpr size_t BuyButton = 0;
    auto localize = [](const char* key) { return LocalizableString{key, key}.Localize(); };
    Dialog::Show(name, localize("DEVELOPMENT_STORE_TEXT"),
        {localize("DEVELOPMENT_STORE_BUY"), localize("GENERIC_CTA_CANCEL")},
        [self = Weak(this), id = product.sku](std::optional<size_t> button) {
            if (!self) return;
            if (button == BuyButton) {
                self->Pay(id);
            } else {
                self->OnFailed.Raise(PurchaseFailureReason::UserCancelled);
            }
        });
}

void DevelopmentStore::Pay(const Text& productId) {
    const std::string transactionId = Guid::New().ToString();
    if (_declines || !WriteFile(Payments() / transactionId, productId)) {
        return OnFailed.Raise(PurchaseFailureReason::PaymentDeclined);
    }
    OnPaid.Raise(Payment(productId, transactionId));
}

std::vector<StorePayment> DevelopmentStore::Unconfirmed() const {
    std::vector<StorePayment> payments;
    std::error_code none;
    for (auto& file : std::filesystem::directory_iterator(Payments(), none)) {
        const std::string name = file.path().filename();
        if (auto product = ReadFile(file); product && Guid::Parse(name)) {
            payments.push_back(Payment(AsChars(*product), name));
        }
    }
    return payments;
}

void DevelopmentStore::Confirm(const Text& transactionId) {
    std::error_code none;
    if (auto id = Guid::Parse(transactionId)) std::filesystem::remove(Payments() / id->ToString(), none);
}

}
