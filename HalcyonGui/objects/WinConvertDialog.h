#pragma once

#include "HalcyonGui/objects/ConvertDialog.h"

#include <vector>

class GvGeoObject;

/// Asks for the kind into which an object is converted: a point into another point, a line into an
/// area and back.
class WinConvertDialog : public ConvertDialog
{
    Q_OBJECT

public:
    /// An ObjectKind, or -1 when the user has cancelled. A point without a 2D sign stays what it
    /// is, without a question.
    static int getTargetKind(const GvGeoObject *object, QWidget *parent);

public slots:
    void slotChooseDestination(int index) override;

private:
    explicit WinConvertDialog(QWidget *parent);
    void setSourceKind(int kind);

    std::vector<int> m_targetKinds; ///< of the entries of the combo box
};
