/*
 * Lets printing go ahead unless both the application proxy and the training controller report that
 * they are running; in that case it warns the user and refuses.
 */
#include "training/evaluation/PrintAdmission.h"

#include "training/control/SLTrainingControl.h"
#include "training/plugin/ApplicationProxy.h"
#include "training/windows/common/Prompts.h"

bool admitPrint(QWidget *parent)
{
    // Only the module makes the controller.
    if (!ApplicationProxy::instance()->isRunning() || !SLTrainingControl::instance()->isRunning())
        return true;
    Prompts::warn(parent,
                  SLTrainingControl::tr("Während eines Trainings kann nicht gedruckt werden. "
                                        "Bitte beenden Sie es zuerst."));
    return false;
}
