#pragma once

#include <span>

#include "ui/popup/PopupLayerManager.h"

// The popups that open by number, for PopupLayerManager::setTable.
std::span<const PopupRow> popupTable();
