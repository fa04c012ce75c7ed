/*
 * Registers the toolkit's parts in an App. The host's parts must be there first: `Stages` is
 * handed the `Display`, and `AudioManager` looks up `Input` while it is constructed.
 */
#include "toolkit/Toolkit.h"

#include <ctime>

#include "host/Display.h"
#include "toolkit/audio/AudioManager.h"
#include "toolkit/core/algorithm.h"
#include "toolkit/display/Stages.h"
#include "toolkit/gameui/Module.h"
#include "toolkit/sprites/SheetCache.h"
#include "toolkit/text/fonts.h"
#include "toolkit/ui/TouchDispatcher.h"

void addToolkit(App& app, bool mute) {
    // The seed is the clock in whole seconds, so two starts within one second draw the same
    // numbers.
    app.add<Random>(static_cast<unsigned>(std::time(nullptr)));
    app.add<Stages>(app.get<Display>());
    app.add<ui::TouchDispatcher>();
    app.add<Fonts>();
    app.add<SheetCache>();
    app.add<gameui::Module>();
    app.add<AudioManager>(mute);
}
