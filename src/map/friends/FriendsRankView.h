#pragma once

#include <vector>

#include "engine/layer.h"
#include "social/FBRankData.h"

class HeadPicture;
namespace engine {
class ScrollView;
}

// A strip of heads that ranks the player's friends by their best score on one level. It is filled once, by
// updateData or by updateMyself.
class FriendsRankView : public engine::Layer {
public:
    static FriendsRankView* create(engine::Size size) { return engine::make<FriendsRankView>(size); }
    bool init(engine::Size size);

    void updateData(int level);   // stays empty until the save has the level's ranking
    void updateMyself(int level); // the player alone
    void hideVipHead();

    void update(float dt) override;

private:
    using Layer::init;
    void updateUI(std::vector<FBRankData> entries);
    void addEntry(const FBRankData& entry, size_t rank);

    int m_level = 0;
    engine::ScrollView* m_list = nullptr;
    std::vector<HeadPicture*> m_heads;
};
