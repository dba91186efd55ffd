/*
 * Supplies the constant table of updatable models together with the current product name. The
 * letters 'A' and 'E' each stand in two rows, so a letter alone doesn't identify a row. Where a
 * row has several number pairs, their first numbers rise from 0.
 */
#include "grelmo/windows/wizard/firmware_models.h"

#include "grelmo/project/settings/branding.h"

CFirmwareUpdate::Program MapperFirmwareProgram() {
    return {ProductName(),
            QStringLiteral(":/Grelmo/Images/Common/"),
            {},
            {{'A', {"Marvo 512"}, {{0, 7}}},
             {'A', {"Marvo DMX", "ZOLT4"}, {{0, 7}}},
             {'B', {"OLSA 512", "OLSA 1024"}, {{0, 12}, {1001, 13}, {7300, 12}, {7401, 13}}},
             {'E', {"VN 128"}, {{0, 5}}},
             {'E', {"OLSA E 1024"}, {{0, 15}}},
             {'F', {"KELDA 1024"}, {{0, 16}, {501, 17}}},
             {'I', {"Fenro 512"}, {{0, 14}}},
             {'J', {"Fenro 1024"}, {{0, 14}}},
             {'K', {"ZOLT16", "PRO ZOLT", "ZOLT64"}, {{0, 7}}},
             {'L', {"ZOLT32", "ZOLT128", "TAVRON 128"}, {{0, 7}}},
             {'M', {"VN 32", "KESTO 100"}, {{0, 8}}},
             {'T', {"OMBRA 512", "OMBRA 1024"}, {{0, 18}}}},
            false};
}
