#pragma once

#include <QString>

class QLabel;
class QStatusBar;

/// What the status bar of a map window tells: a read-out, and in some editions whether map data are
/// still loading or missing.
class MapStatusBar
{
public:
    explicit MapStatusBar(QStatusBar *bar);

    /// What does not fit is left out at the front: read-outs end with their result.
    void showText(const QString &text);
    void showDataState(bool isLoading, bool isMissing);

private:
    QLabel *m_text, *m_loading, *m_missing;
};
