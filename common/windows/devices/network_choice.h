#pragma once

#include <QString>
#include <functional>

class QWidget;

/// Asks which network interface of the computer is meant. Empty when there is none or the user cancelled. The question
/// answers itself when the computer gets the awaited address meanwhile.
QString ChooseNetworkInterface(const QString &title, QWidget *parent, const QString &awaited = {});

enum class LinkState { Open, Cancelled, Failed };
/// Opens a link at the address that the settings hold for it. When that fails, the user chooses another one, once.
LinkState OpenNetworkLink(QString &address, const QString &title, QWidget *parent,
                          const std::function<bool(const QString &address)> &open);
