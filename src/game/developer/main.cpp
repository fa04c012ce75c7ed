#include <SDL_main.h> // on a phone the system calls the program by way of it

#include "game/developer/DeveloperTools.h"
#include "game/program.h"
#include "host/App.h"

// The developer's build, which `./play` starts: without updates, and with his tools. Add "time" or "connTest"
// to them, or enter another mode at once.
int main(int, char*[]) {
    return runProgram({.configure =
                           [](BuildConfig& config) {
                               config.NO_UPDATE = true;
                               config.debugcfg.isRegister = true;
                               config.debugcfg.developer = true;
                               config.debugcfg.tools = {"log"};
                               config.debugcfg.testLogin = "kestovatestsession";
                           },
                       .begin = [] { App::current().add<DeveloperTools>(); },
                       .enterGame = [] { the<DeveloperTools>().enterGame(); }});
}
