/*
 * Puts faders side by side above one common button and reports their signals by number. A fader's
 * number is its place in the order of adding, and kAll stands for the button. Changes of state run
 * both ways: the faders' states are gathered into the button, and a press on the button is spread
 * over the faders.
 */
#include "tarvik/windows/presets/fader_row.h"

#include <QBoxLayout>

CFaderRow::CFaderRow(QWidget *parent) : QWidget(parent), row(new QHBoxLayout), commonMode(new CPresetModeCtrl(this)) {
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(CPresetFader::kSpacing);
    column->addLayout(row, 1);
    column->addWidget(commonMode);
    connect(commonMode, &CPresetModeCtrl::modeChanged, this, &CFaderRow::OnCommonModeChanged);
}

void CFaderRow::AddFader(CPresetFader *fader) {
    // Taken before the append, so the first fader is number 0.
    const int number = faders.size();
    faders.append(fader);
    row->addWidget(fader);
    connect(fader, &CPresetFader::levelMoved, this, [this, number] { emit moved(number, false); });
    connect(fader, &CPresetFader::fineMoved, this, [this, number] { emit moved(number, true); });
    connect(fader, &CPresetFader::modeChanged, this, [this, number, fader](bool on) {
        // The button is brought up to date before others hear of the change, and the fader sends
        // its values last, after directly connected listeners have acted.
        ShowCommonState();
        emit modeChanged(number, on);
        fader->SendBoth();
    });
}

void CFaderRow::SetFineShown(bool on) {
    for (CPresetFader *fader : qAsConst(faders)) {
        fader->SetFineShown(on);
    }
}

void CFaderRow::ShowStates(const QVector<PresetState> &states) {
    for (int i = 0; i < faders.size(); ++i) {
        // The caller must give at least one state for each fader, in the order of adding.
        faders[i]->ShowState(states[i]);
        faders[i]->ShowTriggerMarks();
    }
    ShowCommonState();
}

void CFaderRow::ShowEdited(int faderOrAll) {
    for (int i = 0; i < faders.size(); ++i) {
        if (faderOrAll == kAll || faderOrAll == i) {
            faders[i]->ShowEdited();
        }
    }
    ShowCommonState();
}

void CFaderRow::ShowCommonState() {
    CCommonState common;
    for (const CPresetFader *fader : qAsConst(faders)) {
        common.Add(fader->State());
    }
    commonMode->SetState(common.Get());
}

void CFaderRow::OnCommonModeChanged(bool on) {
    for (CPresetFader *fader : qAsConst(faders)) {
        // Faders driven by an effect keep their state: Off, Effect, Off becomes On, Effect, On
        // when the button goes to On.
        if (fader->State() != PresetState::Effect) {
            fader->ShowState(commonMode->State());
        }
    }
    emit modeChanged(kAll, on);
    SendFeedback();
}

void CFaderRow::SendFeedback() const {
    // The levels of all faders go out before the first fine value.
    for (const CPresetFader *fader : faders) {
        fader->SendLevel(fader->Level());
    }
    for (const CPresetFader *fader : faders) {
        fader->SendFine();
    }
}
