#pragma once

#include <array>
#include <vector>

/// An arrangement of the training windows in three lines (0 is the top one), in shares of the room
/// there is, so that it suits any size of the main window.
class SLWindowLayout
{
public:
    /// The numbers are stored.
    enum WindowType { NoWindow, UserStatus, Training, TrainingStatus, Overview, Map2D, Map3D };

    struct LineElement
    {
        double width = 0; ///< share of the area's width
        int type = NoWindow;
    };

    static constexpr int lineCount = 3;

    /// Share of the height that the user status leaves; its own line has 0.
    double getRowHeight(int line) const { return m_heights.at(line); }
    void setRowHeight(int line, double share) { m_heights.at(line) = share; }

    const std::vector<LineElement> &getLine(int line) const { return m_lines.at(line); }
    void append(int line, const LineElement &element) { m_lines.at(line).push_back(element); }

    void clear() { *this = {}; }

private:
    std::array<double, lineCount> m_heights{};
    std::array<std::vector<LineElement>, lineCount> m_lines;
};
