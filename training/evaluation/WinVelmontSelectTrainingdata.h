#pragma once

#include "training/windows/common/VelmontDialog.h"

#include <QList>
#include <functional>
#include <memory>
#include <vector>

class QTreeWidgetItem;
class SLTraining;
class SLUser;
class TreeItemFile;
class Ui_GUI_VelmontSelectTrainingData;
class WinVelmontExportTrainingData;

/// Lets the user pick stored trainings. For an evaluation he can also print, export and delete
/// them there, and make courses of them.
class WinVelmontSelectTrainingdata : public VelmontDialog
{
    Q_OBJECT

public:
    enum Mode { Evaluation = 0, ComparisonCurve = 1, GhostRace = 2 };

    explicit WinVelmontSelectTrainingdata(QWidget *parent = nullptr, Qt::WindowFlags flags = {});
    ~WinVelmontSelectTrainingdata() override;

    /// Runs the dialog; 1 when the user has applied a choice. A ghost race offers the trainings on
    /// that course and kind of device (0: any) that are not excluded.
    int selectTrainings(const std::vector<SLUser> &users, int mode, const QString &courseId = {},
                        int deviceKind = 0, const QList<int> *excludedIds = nullptr);
    /// Both in the order shown.
    QList<int> getSelectedTrainingIds() const;
    QList<TreeItemFile *> getAllTrainingItems() const;

public slots:
    virtual void slotDataSetSelected();
    virtual void slotSetDoubleClicked(QTreeWidgetItem *item, int column);
    virtual void slotApply();
    virtual void slotDelete();
    virtual void slotExport();
    virtual void slotNewCourse();
    virtual void slotPrint();

protected:
    void moveSelection(int step) override;

protected slots:
    void keyButton4(bool press) override;

private:
    enum class CourseOutcome { None, Stored, Cancelled, NotWritten };

    void addUser(const SLUser &user, const std::function<bool(const SLTraining &)> &isOffered);
    void selectNewest();
    QList<TreeItemFile *> selectedItems() const;
    /// What the buttons other than "apply" work on.
    QList<TreeItemFile *> itemsInHand() const;
    CourseOutcome makeCourse(int trainingId);

    std::unique_ptr<Ui_GUI_VelmontSelectTrainingData> m_ui;
    WinVelmontExportTrainingData *m_export;
    int m_mode = Evaluation;
};
