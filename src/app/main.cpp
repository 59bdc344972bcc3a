/*
 * Hands the command line to RunProgram, with the log and debug flags set in FOR_DEVELOPERS builds.
 */
#include "app/Program.h"

int main(int count, char** words) {
#ifdef FOR_DEVELOPERS
    return Zelk::RunProgram({.ZelkLog = true, .ZelkDebug = true}, count, words);
#else
    return Zelk::RunProgram({}, count, words);
#endif
}
