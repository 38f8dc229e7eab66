#pragma once

#include <string>

#include "base/ref.h"
#include "core/Singleton.h"

// The protection of minors on the Chinese market: registration by name and identity number, a daily
// allowance of play, and limits on spending. The service that would decide these is not part of the game.
// Without it nobody calls the four Callback_ entries, its answers stay as below, and no limit applies.
// Game thread only. Times are seconds, amounts hundredths of a yuan.
class AntiAddictionManager : public engine::Ref, public Singleton<AntiAddictionManager> {
public:
    static constexpr int kPopupOrder = 6; // the z of its popups on the running scene

    enum State : int {
        Created,
        ServiceReady,
        Registering,
        LoggingIn,
        WaitingForTime, // a minor with none left; the service may still grant some
        LoginFailed,
        Limited, // a minor plays
        Unlimited,
        TimeOver,
    };

    // What the service says about the player.
    struct Answers {
        int userType = -1; // 1 to 3: a minor
        std::string userId;
        bool canPay = true;
        bool canPlay = true;
        int maxTime = 0;
        int leftTime = 0;
        int maxAmount = 0;
        int leftAmount = 0;
    };

    ~AntiAddictionManager() override;

    // --- Towards the service ---
    void tryCompletion(); // at the start, once channel and country are known
    void completion();
    bool tryRegistOrLogin() { return false; } // whether one was due
    void regist(const std::string& name, const std::string& idNumber);
    void login();
    void setTimeReachLimit() {}
    void pushTimeReport() {}
    void pushPayReport(int) {}

    // --- From the service ---
    void setAnswers(Answers answers) { m_answers = std::move(answers); }
    void setReRegist() { m_reRegist = true; } // the running registration repeats the stored one
    void Callback_completion(bool ok);
    void Callback_regist(bool ok); // its message carries a bool
    void Callback_login(bool ok);
    void Callback_timeReachLimit();
    void update(float dt);

    // --- For screens and store ---
    State getState() const { return m_state; }
    bool checkAtadSwitch() const { return m_state == Limited; }
    int getUserType() const { return m_answers.userType; }
    std::string getUserId() const { return m_answers.userId; }
    bool checkCanPlay() const { return m_answers.canPlay; }
    int getMaxTime() const { return m_answers.maxTime; }
    int getLeftTime() const { return m_answers.leftTime; }
    std::string getSpendTimeStr() const;
    std::string getLeftTimeStr() const;

    static int getPrice(const std::string& identifier); // 0 for an unknown product
    bool checkCanPay(int) const { return m_answers.canPay; }
    int getMaxAmount() const { return m_answers.maxAmount; }
    int getLeftAmount() const { return m_answers.leftAmount; }
    void tipPlayExceed(int price);

    // --- RealName.cpp: name and identity number, enciphered in the settings store ---
    static void saveUserInfo(const std::string& name, const std::string& idNumber);
    static void getUserInfo(std::string& name, std::string& idNumber);
    static void clearUserInfo() { saveUserInfo("", ""); }

private:
    void startLimitedPlay();
    void endPlay();

    Answers m_answers;
    State m_state = Created;
    int m_userType = 0; // of the last login
    std::string m_userId;
    float m_waitTime = 0;
    std::string m_userName; // of the running registration
    std::string m_idNumber;
    bool m_reRegist = false;
};
