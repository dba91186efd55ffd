#pragma once

#include <QLocale>
#include <QString>
#include <array>
#include <optional>

#include "common/files/settings_records.h"
#include "quorbel/link/panel_link.h"

/// A picture behind the buttons.
struct Background {
    enum Fit { Stretch, KeepProportions };  ///< any other number: its natural size

    bool isOn = false;
    QString picture;
    int fit = Stretch;
};

/// What the settings file holds. The user edits it by hand, while the panel doesn't run; only its way to the desk is
/// chosen there.
class CLiveSettings {
public:
    /// What is missing or can't be read keeps its default.
    void Load(const QString &path);
    bool Save(const QString &path) const;

    bool GuardsClosing() const { return passwordOn && !password.isEmpty(); }

    bool passwordOn = false;
    QString password;  ///< protected; one that the file has in the clear becomes so on loading
    int buttonStyle = 0;
    Background scenes, programs;
    /// In which the panel looks for its server; without an address in all. None until it has been chosen.
    std::optional<LinkCard> network;
    std::optional<CPanelLink::Server> server, standIn;

private:
    // Without an effect here; a file keeps them.
    std::array<bool, 2> keptFlags{true, false};
    std::array<bool, 5> keptOptions{true, true, true, true, true};
};

/// The column of the texts for a system's language.
int ChooseLanguage(QLocale::Language language);
