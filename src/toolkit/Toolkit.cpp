#include "toolkit/Toolkit.h"

#include "toolkit/ui/TouchDispatcher.h"

void addToolkit(App& app) {
    app.add<ui::TouchDispatcher>();
}
