#pragma once

#include <functional>
#include <memory>
#include <string>

#include "host/Own.h"
#include "toolkit/display/Stages.h"
#include "toolkit/text/Text.h"

// A stage of plain text buttons above everything that stands when it is made, for the developer's panels.
class ButtonStage : public Removable {
public:
    ButtonStage(std::string name, Point origin);
    void remove() override;

    struct Look {
        Size size;
        double grey; // of the background
        int font;
    };
    // Centred at its place; a label may have colour marks. A tap between them ends there.
    std::shared_ptr<Text> add(Point place, const Look& look, const std::string& label,
                              std::function<void()> tapped = {});

private:
    RtAgent agent_;
    Stage2DPtr stage_;
    NodePtr list_;
    Box area_; // of all buttons
};
