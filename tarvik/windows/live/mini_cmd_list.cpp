/*
 * Copies a minimised row's command id, title and 16 pixel icon into an entry of the list.
 */
#include "tarvik/windows/live/mini_cmd_list.h"

#include "tarvik/windows/live/live_cmd_wnd.h"
#include "tarvik/windows/main_wnd.h"

CMiniCmdList::CMiniCmdList(QWidget *parent) : CMiniList(kLockCommandPlaces, parent) {}

void CMiniCmdList::AddCommand(const CLiveCmdWnd &row) {
    Add(row.CommandId(), row.windowIcon().pixmap(16), row.windowTitle());
}
