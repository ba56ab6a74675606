#pragma once

#include "training/evaluation/TrainingCsv.h"
#include "training/windows/common/VelmontDialog.h"

#include <map>
#include <memory>

class QCheckBox;
class SLTraining;
class Ui_GUI_VelmontExportTrainingData;

/// Asks where to and what of a stored training to export, and writes it as a CSV file. While it
/// is shown the panel keys do nothing.
class WinVelmontExportTrainingData : public VelmontDialog
{
    Q_OBJECT

public:
    explicit WinVelmontExportTrainingData(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontExportTrainingData() override;

    using VelmontDialog::exec;
    /// 1 when the file has been written, else 0.
    int exec(const SLTraining *training);

public slots:
    void slotChoiceFile();
    void slotExport();

protected slots:
    void keyButton1(bool) override {}
    void keyButton2(bool) override {}
    void keyButton3(bool) override {}
    void keyButton4(bool) override {}

private:
    void prepare(const StoredTraining &stored);
    bool writeCsv(const StoredTraining &stored) const;

    std::unique_ptr<Ui_GUI_VelmontExportTrainingData> m_ui;
    std::map<CsvPart, QCheckBox *> m_boxes;
    int m_trainingId = -1;
};
