#pragma once

#include <QLabel>

/// Takes the free room of a tool bar and shows its title there.
class CToolBarSpacer : public QLabel {
    Q_OBJECT

public:
    explicit CToolBarSpacer(const QString &text, QWidget *parent = nullptr) : QLabel(text, parent) {
        setFixedHeight(16);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        setAlignment(Qt::AlignCenter);
    }

    void SetText(const QString &text) { setText(text); }
};
