#pragma once

class Tarvik;

/// The last chance to keep work and settings, and the order in which threads and links end.
class CCloseRoad {
public:
    explicit CCloseRoad(Tarvik &desk) : desk(desk) {}

    /// False when the desk stays open.
    bool Close();
    /// Puts into the settings what only the windows and links know.
    void StoreSettings();

private:
    void SaveSettings();
    void EndLinks();

    Tarvik &desk;
};
