#pragma once

class QAction;
class QMenu;

/// Takes a command out of its menus and tool bars, with its key.
void withdraw(QAction *action);
/// Whether the menu shows more than separators.
bool hasEntries(const QMenu *menu);
