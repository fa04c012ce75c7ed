#pragma once

#include <memory>
#include <string_view>

#include "toolkit/display/WheelProgress.h"
#include "toolkit/gameui/UIBase.h"
#include "toolkit/sprites/Animation.h"

// What several panels of the famous mode show.
namespace famousPictures {
std::shared_ptr<WheelProgress> newTimeWheel(UIBase& place);                    // empty
std::shared_ptr<::Sprite> newTarget(UIBase& place, std::string_view motion);   // "chip_wait"
std::shared_ptr<::Sprite> newLifeBall(UIBase& place, std::string_view motion); // "wait_all"
} // namespace famousPictures
