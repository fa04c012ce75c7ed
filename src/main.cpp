#include <SDL_main.h> // on a phone the system calls the program by way of it

#include "game/program.h"

int main(int, char*[]) {
    return runProgram();
}
