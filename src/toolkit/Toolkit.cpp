#include "toolkit/Toolkit.h"

#include "host/Display.h"
#include "toolkit/audio/AudioManager.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/Module.h"
#include "toolkit/sprites/SheetCache.h"
#include "toolkit/text/fonts.h"
#include "toolkit/ui/TouchDispatcher.h"

void addToolkit(App& app) {
    app.add<ui::TouchDispatcher>();
    app.add<Stages>(app.get<Display>());
    app.add<SheetCache>();
    app.add<Fonts>();
    app.add<gameui::Module>();
    app.add<AudioManager>();
}
