/*
 * Ties scenes, devices and views together: the scene list is filled before the devices start, and
 * a modification reaches the host before the views redraw.
 */
#include "common/windows/standalone/sa_session.h"

#include "common/widgets/form.h"

void CSaSession::Start() {
    scenes.Reload();
    scenes.ChooseFirst();
    devices.Start();
}

void CSaSession::Stop() {
    devices.Stop();
    scenes.Clear();
}

void CSaSession::Follow(QObject *view, const std::function<void()> &show) {
    Form::Follow(view, show);
    connect(this, &CSaSession::changed, view, show);
}

void CSaSession::SetModified() {
    host.SetModified();
    emit changed();
}
