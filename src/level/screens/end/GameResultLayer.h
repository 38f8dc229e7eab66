#pragma once

#include "ui/popup/PopupLayerBase.h"

class FriendsRankView;
enum GA_Type_Enum : int;

// What the popups of a win and of a loss share: a jingle in place of the music, the friends' ranking with its
// offer to connect, and the count of the interstitial that may follow their way in.
class GameResultLayer : public PopupLayerBase {
protected:
    void initResult(ui::Name name, int level, int jingle, GA_Type_Enum interstitialEvent);
    bool stopJingle(); // whether there was one

    void makeRankPanel(ui::Name connectButtonName); // marks three nodes for the layout
    static bool boundToOtherService();              // than Facebook
    static bool hasRanking();                       // of this kind of level, store and account
    void fillRankPanel();                           // once the layout is applied

    int m_level = 0;
    ui::Ui<Node> m_rankPanel;

private:
    FriendsRankView* m_rankView = nullptr;
    ui::Ui<WbxButton> m_connectButton;
    int m_jingleId = 0;
};

constexpr int kLastChannelWithRanking = 7; // of the stores, as currentIapChannel() numbers them
