#include "game/ready/Action_generalCitys.h"

#include <fmt/format.h>

Action_generalCitys::Action_generalCitys(UIBase& father, int city)
    : GameAction(fmt::format("act_city_{:02}", city), father), layout_(fmt::format("act_city_{:02}", city)) {}
