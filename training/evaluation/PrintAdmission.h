#pragma once

class QWidget;

/// False while somebody rides, and the user is told so: a print service that does not answer would
/// hold up the steering of his device. To be asked before a printer is looked for.
bool admitPrint(QWidget *parent);
