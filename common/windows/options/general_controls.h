#pragma once

#include "common/widgets/form.h"

// What the general pages of all programs have.

inline constexpr int kOptionListWidth = 160;

QGroupBox *NewProductGroup(const QPixmap &logo, const QString &name, const QString &version);

/// The choice of the language.
class CLanguageBox : public QGroupBox {
public:
    CLanguageBox();

    /// Another language shows at once, in all windows.
    void Apply();

private:
    QComboBox *languages;
};

/// Whether the start wizard shows all its pages, only that of the devices, or none.
class CWizardBox : public QGroupBox {
public:
    CWizardBox(bool &showStartPage, bool &showDevicesPage);

    void Apply();

private:
    Qt::CheckState StoredState() const;

    bool &showStartPage;
    bool &showDevicesPage;
    QCheckBox *hidden;
};
