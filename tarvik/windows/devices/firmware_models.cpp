/*
 * Builds the tables from which the common firmware updater learns the desk's models. There is one
 * table for each of two kinds of interface, and DeskFirmwareProgram hands both over together with
 * the displayed name and the picture path. The tables are built anew on each call, so nothing is
 * shared between callers.
 */
#include "tarvik/windows/devices/firmware_models.h"

#include "tarvik/model/settings/branding.h"

namespace {

using Types = std::vector<FirmwareModel::Since>;

// Each list of pairs starts at 0 and its first numbers rise; keep that order when a pair is added.
std::vector<FirmwareModel> FtdiModels() {
    const Types early = {{0, 2}, {1500, 3}, {2799, 6}};
    const Types late = {{0, 2}, {3000, 3}, {5500, 4}};
    const Types newest = {{0, 10}};
    return {{'A', {"Marvo DMX", "ZOLT4"}, early},
            {'C', {"Pellum 512"}, late},
            {'D', {"Pellum 1024"}, early},
            {'E', {"VN 128"}, late},
            {'F', {"KELDA 1024", "DORNA TRIG"}, newest},
            {'G', {"DORNA 512"}, newest},
            {'H', {"DORNA 1024"}, newest},
            {'I', {"Fenro 512"}, newest},
            {'J', {"Fenro 1024"}, newest},
            {'K', {"ZOLT16", "ZOLT64"}, early},
            {'L', {"ZOLT32", "ZOLT128"}, early}};
}

// The letter alone does not pick a model here: E stands twice, with different names and types.
std::vector<FirmwareModel> UsbModels() {
    return {{'A', {"Marvo DMX", "ZOLT4"}, {{0, 7}}},
            {'B', {"OLSA 512", "OLSA 1024"}, {{0, 12}, {1001, 13}, {7300, 12}, {7401, 13}}},
            {'C', {"Pellum 512"}, {{0, 5}}},
            {'E', {"VN 128"}, {{0, 5}}},
            {'E', {"OLSA E 1024"}, {{0, 15}}},
            {'F', {"KELDA 1024"}, {{0, 16}, {501, 17}}},
            {'I', {"Fenro 512"}, {{0, 14}}},
            {'J', {"Fenro 1024"}, {{0, 14}}},
            {'K', {"ZOLT16", "PRO ZOLT", "ZOLT64"}, {{0, 7}}},
            {'L', {"ZOLT32", "ZOLT128"}, {{0, 7}}}};
}

}  // namespace

CFirmwareUpdate::Program DeskFirmwareProgram() {
    return {GetBranding().displayName, QStringLiteral(":/Tarvik/Images/Common/"), FtdiModels(), UsbModels()};
}
