#pragma once

#include "popups/guide/NoviceGuideManager.h"

// The HUD or the pre-level popup; null when it isn't there.
engine::Node* guideHost(NoviceGuideType type);

// Fills an overlay, which lies on the host, with the holes, tips and text of a step.
void showGuideStep(NewGuideLayer& overlay, NoviceGuideType type, const NoviceGuideNode& step);
