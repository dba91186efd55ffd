/*
 * Hands control to RunProgram, whose result becomes the exit code.
 */
#include "common/windows/shell/run_program.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/tarvik.h"

int main(int argc, char *argv[]) {
    return RunProgram<Tarvik>(argc, argv, SetupOem, ProductName);
}
