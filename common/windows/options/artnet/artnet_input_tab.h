#pragma once

#include <QWidget>

#include "common/windows/options/artnet/artnet_setup.h"

class CArtNetPortRows;
class QLineEdit;

/// The program as an Art-Net node that takes levels: on or off, the names that it announces, and which universe of the
/// show each of its ports feeds.
class CArtNetInputTab : public QWidget {
    Q_OBJECT

public:
    explicit CArtNetInputTab(const ArtNetSetup &setup);

    void ApplyNames();
    std::vector<const QWidget *> NameFields() const;

signals:
    void switched();

private:
    void OnArtNetOnOff(bool on);
    void ShowPorts(int current);

    const ArtNetSetup setup;
    QLineEdit *shortName;
    QLineEdit *longName;
    CArtNetPortRows *portRows;
};
