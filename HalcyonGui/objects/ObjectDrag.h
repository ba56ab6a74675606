#pragma once

#include <memory>
#include <vector>

class GvGeoObject;
class QMimeData;

/// What is carried when the selected rows are dragged out of the object list.
namespace ObjectDrag {

/// For all other targets it is a text: the names, separated by tabs.
std::unique_ptr<QMimeData> make(const std::vector<GvGeoObject *> &selected);
/// Whether \a data stands for the selected objects of this very program.
bool carriesSelection(const QMimeData &data);

} // namespace ObjectDrag
