/*
 * Hands the main window class, branding setup and product name to RunProgram.
 */
#include "common/windows/shell/run_program.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/shell/grelmo.h"

int main(int argc, char *argv[]) {
    return RunProgram<Grelmo>(argc, argv, SetupOem, ProductName);
}
