#pragma once

#include <functional>

class QWidget;

/// Runs \a transfer on a thread of its own, which is asked to stop (QThread::requestInterruption)
/// when the user cancels or the program ends. Meanwhile a window keeps him from all others, and the
/// program's timers go on. False when it was asked to stop: whatever has come until then does not
/// count.
bool runTransfer(const std::function<void()> &transfer, QWidget *parent);
