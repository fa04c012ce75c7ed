#pragma once

class App;

// From now on `the<...>()` means the parts of this one: for two programs in one process, as when two players
// meet in a test.
void makeCurrent(App& app);
