#pragma once

#include <map>
#include <string>

// The one door to the store of this copy of the app. A success that it reports is kept as a receipt until
// the game server has verified it and granted the goods; nothing is granted on the word of the device. The
// player follows a purchase on the IapLayer, screens by its messages.
class IapManager {
public:
    static IapManager* getInstance();

    // --- IapPurchase.cpp: to the store. Game thread ---

    // The partner stores want an order of the game server first, whose reply calls again with the rest.
    void purchase(const std::string& identifier, std::string customOrderId = "", std::string token = "",
                  std::string callbackUrl = "");
    // Whether the player began to buy the product, or with "" to restore, at that running time or later.
    bool begunSince(double runTime, const std::string& identifier) const;
    static bool canRestore(); // Google Play and Amazon
    void restorePurchase();   // elsewhere the player gets a notice
    void breakPlaying();      // back in the foreground: ends a purchase screen that still runs

    // Prices as Google Play writes them for this player. It answers a request with an entry from Java,
    // which has them copied into the catalogue. Each holds until the store names another, also over a new
    // catalogue and a restart.
    void requestProducts();
    std::string getLocalizePrice(const std::string& identifier);
    void setLocalizePrice();
    static std::string knownPrice(const std::string& identifier); // empty: the store has named none

    // --- IapManager.cpp: from the store, on any thread. A paid receipt is on disk when its operation
    // returns; everything else follows on the game thread ---

    void purchaseSuccess_android(std::string identifier, std::string orderId, std::string receipt);
    void purchaseFailed_android(std::string identifier, int code, std::string message);
    void restoreSuccess_android(std::string identifier, std::string orderId, std::string receipt);
    void restoreFaild_android();

    void purchaseSuccess_TaVik(std::string orderId, std::string identifier);
    void purchaseFailed_TaVik(std::string, std::string, std::string);
    void purchaseSuccess_ShareIt(std::string orderId, std::string identifier);
    void purchaseFailed_ShareIt(std::string, std::string, std::string);
    void purchaseSuccess_Aries(std::string orderId, std::string identifier);
    void purchaseFailed_Aries(std::string, std::string, std::string);

    void purchaseSuccess_Amazon(std::string orderId, std::string identifier, std::string userId,
                                std::string receipt, int sandbox);
    void purchaseFailed_Amazon(std::string, std::string);
    void restoreSuccess_Amazon(std::string orderId, std::string identifier, std::string userId,
                               std::string receipt, int sandbox);
    void restoreFaild_Amazon();

private:
    IapManager() = default;

    std::map<std::string, double> m_begun; // running time of each product's latest purchase; "" is a restore
};
