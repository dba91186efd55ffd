#pragma once

#include "common/base/connection.h"

#include <QRect>

class Tarvik;

/// Opens the options dialog, and passes on what it changed.
class COptionsRoad {
public:
    explicit COptionsRoad(Tarvik &mainWindow) : desk(mainWindow) {}

    void OnOptions();
    void OnErrorClicked(Connection connection);  // opens the page on which it can be mended

private:
    void ShowOptions(int row);
    void FollowAddresses();

    Tarvik &desk;
    QRect place;  // of its last closing
};
