#pragma once

#include "documents/FileDialogs.h"
#include "documents/HoldsChanges.h"
#include "ui_ProjectFileDialog.h"

#include <QTimer>

/// The chooser for project files. A panel below the files shows name, number of objects and
/// description of the highlighted project; when saving, the user enters them there.
class ProjectFileDialog : public FileDialog, public HoldsChanges, private Ui::ProjectFileDialog
{
    Q_OBJECT

public:
    static constexpr const char *extension = ".lft";

    /// Both begin at \a start, a folder or a file, and give a null name when the user cancels.
    static QString getOpenProjectFileName(const QString &start, const QString &filter,
                                          QWidget *parent, const QString &caption);
    /// The panel begins with \a description and \a projectName; accepting hands them back. Once one
    /// of them is the user's own, no highlighted file replaces them. An existing file is only named
    /// with his consent.
    static QString getSaveProjectFileName(const QString &start, const QString &filter,
                                          QWidget *parent, const QString &caption,
                                          QString &description, QString &projectName);

    bool settleChanges() override; ///< a description that was written here
    void reject() override;

public slots:
    void slotEditDescription();
    QString getDescription() const { return m_description; }
    QString getProjectname() const { return nameLineEdit->text(); }

protected slots:
    void slotFileSelected(const QString &path);
    virtual void languageChange() { retranslateUi(this); }

private:
    ProjectFileDialog(const QString &start, const QString &filter, QWidget *parent,
                      const QString &caption);
    void buildPanel();
    void setEditEnabled(bool on);
    void showSelectedProject();
    void setDescription(const QString &description);
    QString run();
    QString getFileToWrite();

    QString m_description; ///< as it came: the text box would rewrite it
    QTimer m_pause;        ///< then it is shown: a step through the files waits for no pictures
    bool m_hasOwnTexts = false;
    bool m_hasNewDescription = false;
};
