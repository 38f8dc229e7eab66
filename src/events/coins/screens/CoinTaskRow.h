#pragma once

#include "ui/Kit.h"

struct SorbelCoinTaskInfo;

constexpr int kCoinRowRecharge = 0; // the id of the row that leads to the shop

// Fills the row of one way to earn coins: what to do, how far it has come, and its one button.
void fillCoinTaskRow(ui::Ui<Node> row, const SorbelCoinTaskInfo& task, ui::Call click);
