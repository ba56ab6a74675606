/*
 * Builds an icon from an SVG in the compiled-in resources.
 */
#include "training/windows/common/Pictures.h"

QIcon trainingIcon(const QString &name)
{
    // Resources that are linked in from a static library are not registered without this.
    Q_INIT_RESOURCE(trainingPictures);
    return QIcon(":/Velmont/" + name + ".svg");
}
