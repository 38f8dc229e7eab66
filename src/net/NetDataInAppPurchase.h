#pragma once

#include <string>

#include "net/ServerRecords.h"

inline constexpr char Shop_Version[] = "2"; // "shop_version" of the purchase requests and the events' lists

// What Msg_PurchaseSuccess carries.
struct IapVerifyResult {
    std::string identifier; // of the product, also when nobody waits for it any more
    std::string awards;     // what was granted, joined with "+"
    int iapType = 0;        // type and id in the catalogue; 0 when it lacks the product
    int iapId = 0;
};

// The game server's side of the store. A purchase grants nothing until its receipt is verified here.
class NetDataInAppPurchase {
public:
    // --- NetDataInAppPurchase.cpp: receipts ---
    static void handleDataIapVerification(const RequestProperty* request, const MessageHttp* reply);
    static void checkIapsWithPurchaseSum(); // withdraws or changes the offers that depend on what was spent

    // --- IapOffers.cpp: the catalogue, and a subscription's free reward ---
    static void handleDataGetIAPItem(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataGetFreeIap(const RequestProperty* request, const MessageHttp* reply);

    // --- IapOrders.cpp: the stores that sell only what the game server has ordered ---
    static void handleDataCustomOrderId(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataShareItToken(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataAriesIapOrder(const RequestProperty* request, const MessageHttp* reply);
    static void handleDataNoPamentIapOrder(const RequestProperty* request, const MessageHttp* reply);
};
