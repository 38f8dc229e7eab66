#pragma once

#include "board/items/ItemBase.h"

#include <array>
#include <optional>

DropAvailableEnum transformElementTypeToDropAvailable(MyElement element);

// Marks a cell where new pieces enter. Its level is the mask of what it drops; a request holds a kind
// back until the creator has made some more pieces.
class ItemPiecesCreate final : public ItemBase {
public:
    ItemPiecesCreate(int column, int row);
    void setItemLevel(int mask) override;

    bool checkDropAvailable(DropAvailableEnum kind) const;
    bool checkCreateElementOnly(MyElement element) const;
    bool checkCreateElementAvailaable(MyElement element) const;
    void requestCreateElement(MyElement element, int gap);
    void increaseCreateEleCount(int n) { m_createEleCount += n; }

private:
    struct Request {
        int countThen; // pieces made when it came
        int gap;
    };
    struct DropKind {
        bool allowed = false;
        std::optional<Request> request;
    };
    DropKind* findKind(DropAvailableEnum kind);
    const DropKind* findKind(DropAvailableEnum kind) const;

    std::array<DropKind, TotalDropAvailableList.size()> m_kinds;
    int m_createEleCount = 0;
};
