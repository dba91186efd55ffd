#pragma once

class Grelmo;

/// The way out, in its order: questions, the show, what is remembered, the links.
class CCloseRoad {
public:
    explicit CCloseRoad(Grelmo &mapper) : mapper(mapper) {}

    /// False when the mapper stays: it is busy or locked, or the user cancelled.
    bool Close();
    /// Puts into the settings what only the windows and links know.
    void StoreSettings();

private:
    void EndLinks();
    void SaveSettings();

    Grelmo &mapper;
};
