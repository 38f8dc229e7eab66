/*
 * Answers the game's store calls on the desktop in place of Java classes. installStore puts a
 * handler for each purchase method into the Java table; a purchase runs through sell, which writes
 * the order into a small text file and then reports it by the callbacks in JavaEntries. The file
 * is the memory between runs: a paid order that has not been delivered waits there for
 * deliverPurchases, and subscriptions stay for the restore calls. installStore sets the shared
 * state, so it has to run before the game asks for anything.
 */
#include "platform/DesktopServices.h"

#include <algorithm>
#include <sstream>

#include "base/files.h"
#include "core/JavaSide.h"
#include "core/text/Text.h"
#include "gamedata/DataGame.h"
#include "platform/JavaEntries.h"
#include "store/SorbelSubscribeManager.h"

using namespace JavaEntries;
using Purchases = DesktopJava::Purchases;

namespace {

// Adjacent literals join, so "(" TEXT "I)V" becomes (Ljava/lang/String;I)V, a method that takes a
// text and an int and returns nothing.
#define TEXT "Ljava/lang/String;"

constexpr char GooglePlay[] = "org/IapGooglePlay";
constexpr char Amazon[] = "org/IapAmazon";
constexpr char kAmazonUser[] = "store_user";

// The books separate the fields by blanks, so id and product must neither be empty nor hold white
// space.
struct Order {
    std::string id;
    std::string product;
    bool subscription = false;
    bool delivered = false; // the game has taken its receipt

    std::string receipt() const { return "receipt." + id; }
    std::string token() const { return "token." + id; }
};

// How one store is asked, and how it answers.
struct Store {
    const char* name; // that of the device's store begins with it
    const char* classPath;
    const char* method;
    const char* signature;
    bool ownOrders; // else the first argument is the game server's order
    // Counted from 0: ShareIt's 2 is the third text, with the order in argument 0.
    size_t productArgument;
    void (*succeed)(const Order&);
    void (*fail)(const std::string& product, bool cancelled);
};
const Store kStores[] = {
    {"GooglePlay", GooglePlay, "Purchase", "(" TEXT "I)V", true, 0,
     [](const Order& order) {
         if (order.subscription) UpdateToken(order.product, order.token());
         PurchaseSuccess(order.product, order.id, order.receipt());
     },
     [](const std::string& product, bool cancelled) {
         // Google Play is the one store here that tells a cancelled purchase, code 1, from a
         // failed one, code 6; the others ignore the flag.
         PurchaseFailed(product, cancelled ? 1 : 6, "not paid");
     }},
    {"Amazon", Amazon, "Purchase", "(" TEXT ")V", true, 0,
     [](const Order& order) {
         NativePurchaseSuccessAmazon(order.id, order.product, kAmazonUser, order.receipt(), 0);
     },
     [](const std::string& product, bool) { NativePurchaseFailedAmazon(product, "not paid"); }},
    {"ShareIt", "org/IapShareIt", "Purchase", "(" TEXT TEXT TEXT TEXT TEXT TEXT "I)V", false, 2,
     [](const Order& order) { PurchaseSuccessShareIt(order.id, order.product); },
     [](const std::string& product, bool) { PurchaseFailedShareIt("", product, "not paid"); }},
    {"Aries", "org/IapAries", "Purchase", "(" TEXT TEXT "I)V", false, 1,
     [](const Order& order) { PurchaseSuccessAries(order.id, order.product); },
     [](const std::string& product, bool) { PurchaseFailedAries("", product, "not paid"); }},
    {"TaVik", AppActivity, "Purchase_Tavik", "(" TEXT TEXT TEXT TEXT TEXT "II)V", false, 1,
     [](const Order& order) { PurchaseSuccessTaVik(order.id, order.product); },
     [](const std::string& product, bool) { PurchaseFailedTaVik("", product, "not paid"); }},
};

const Store* s_store = kStores;
std::string s_books;
Purchases s_answer = Purchases::Succeed;

// --- The books: one line for each order that is still to be delivered or can be restored ---

std::string booksPath() {
    return s_books.empty() ? engine::Files::writablePath() + "desktop_store.txt" : s_books;
}

std::vector<Order> readBooks() {
    engine::Files::forget(booksPath());
    if (!engine::Files::exists(booksPath())) return {};
    std::istringstream lines(engine::Files::readText(booksPath()));
    std::vector<Order> orders;
    // Reading ends at the first line that doesn't parse. "order.7 gems 0 0" is a single purchase
    // still to be delivered.
    for (Order order; lines >> order.id >> order.product >> order.subscription >> order.delivered;)
        orders.push_back(order);
    return orders;
}

// Rewrites the books with this order's new state, at most one line for its id. A single purchase
// is written as "0 0" by sell and drops out when deliver books it again, while a subscription
// stays as "1 1".
void book(const Order& changed) {
    std::vector<Order> orders = readBooks();
    std::erase_if(orders, [&](const Order& order) { return order.id == changed.id; });
    if (changed.subscription || !changed.delivered) orders.push_back(changed);
    std::ostringstream lines;
    for (const Order& order : orders)
        lines << order.id << ' ' << order.product << ' ' << order.subscription << ' ' << order.delivered
              << '\n';
    engine::Files::write(booksPath(), lines.str());
}

std::vector<Order> subscriptions() {
    std::vector<Order> orders = readBooks();
    std::erase_if(orders, [](const Order& order) { return !order.subscription; });
    return orders;
}

// --- Selling ---

// Killed before the second step, the store delivers the order again.
void deliver(Order order) {
    // The game comes first: the other way round, a kill in between would leave an order marked as
    // delivered that the game has not got.
    s_store->succeed(order);
    order.delivered = true;
    book(order);
}

void sell(const Store& store, const desktop::Arguments& arguments) {
    const std::string product = desktop::textAt(arguments, store.productArgument);
    if (s_answer == Purchases::Unanswered) return;
    if (s_answer == Purchases::Cancelled || s_answer == Purchases::Failed)
        return store.fail(product, s_answer == Purchases::Cancelled);

    // A product that the game's data doesn't know has a null entry and is sold as a single
    // purchase.
    const IapConfigData* entry = CDataGame::getInstance()->getFixedIdentifierIapData(product);
    const Order order{store.ownOrders ? "order." + dk::randStr(16) : desktop::textAt(arguments, 0), product,
                      entry && entry->type == kSubscriptionType};
    // Booked before any report, so PaidUnreported leaves a line that a later deliverPurchases
    // finds.
    book(order);
    if (s_answer != Purchases::PaidUnreported) deliver(order);
    // deliver took a copy, so this order still counts as undelivered and goes out with the same id
    // and receipt.
    if (s_answer == Purchases::ReportedTwice) deliver(order);
}

void restoreOnGooglePlay() {
    const std::vector<Order> orders = subscriptions();
    if (orders.empty()) RestoreFaild();
    for (const Order& order : orders) {
        UpdateToken(order.product, order.token());
        RestoreSuccess(order.product, order.id, order.receipt());
    }
}

void restoreOnAmazon() {
    const std::vector<Order> orders = subscriptions();
    if (orders.empty()) NativeRestoreFaildAmazon();
    for (const Order& order : orders)
        NativeRestoreSuccessAmazon(order.id, order.product, kAmazonUser, order.receipt(), 0);
}

void tellToken(const std::string& product) {
    for (const Order& order : subscriptions())
        if (order.product == product) UpdateToken(product, order.token());
}

} // namespace

void desktop::installStore(const DesktopJava::Device& device) {
    s_books = device.storeBooks;
    s_answer = Purchases::Succeed;
    s_store = kStores;
    for (const Store& store : kStores) {
        // A prefix decides, and a name that matches no row leaves Google Play. All stores get
        // their handlers, whichever is chosen.
        if (device.store.starts_with(store.name)) s_store = &store;
        onCall(store.classPath, store.method, store.signature,
               [&store](const Arguments& arguments) { sell(store, arguments); });
    }
    // Orders left from an earlier run are delivered when the game makes this call, unless the
    // device's store waits; then they lie in the books until deliverPurchases is called.
    onCall(AppActivity, "loadAfterOnCreate", "()V", [waits = device.storeWaits](const Arguments&) {
        if (!waits) DesktopJava::deliverPurchases();
    });
    onCall(GooglePlay, "restorePurchase", "()V", [](const Arguments&) { restoreOnGooglePlay(); });
    onCall(GooglePlay, "CheckToken", "(" TEXT ")V",
           [](const Arguments& arguments) { tellToken(textAt(arguments, 0)); });
    onCall(GooglePlay, "RequestProducts", "(Ljava/lang/Object;)V",
           [](const Arguments&) { RequestProductSuccess(); });
    onCall(GooglePlay, "breakPlaying", "()V", [](const Arguments&) {});
    engine::JavaTable::set(GooglePlay, "GetLocalizePrice", "(" TEXT ")" TEXT,
                           [price = device.price](const Arguments&) { return price; });
    onCall(Amazon, "RestorePurchase", "()V", [](const Arguments&) { restoreOnAmazon(); });
    onCall(Amazon, "GetUserId", "()V", [](const Arguments&) { NativeReturnUserIdAmazon(kAmazonUser, 0); });
}

void DesktopJava::setPurchases(Purchases answer) {
    s_answer = answer;
}

void DesktopJava::deliverPurchases() {
    // Walks over a copy of the books, as deliver rewrites the file at each step.
    for (const Order& order : readBooks())
        if (!order.delivered) deliver(order);
}
