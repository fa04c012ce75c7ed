#include "game/program.h"

int main() {
    return runProgram();
}
