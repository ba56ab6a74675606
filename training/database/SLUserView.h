#pragma once

/// The place of one window in a user's layout of the training windows.
class SLUserView
{
public:
    int getViewMode() const { return m_viewMode; }
    void setViewMode(int value) { m_viewMode = value; }
    int getElementType() const { return m_elementType; }
    void setElementType(int value) { m_elementType = value; }
    double getLineHeight() const { return m_lineHeight; } ///< share of the height, 0 to 1
    void setLineHeight(double value) { m_lineHeight = value; }
    int getLineNum() const { return m_lineNum; }
    void setLineNum(int value) { m_lineNum = value; }
    int getColNum() const { return m_colNum; }
    void setColNum(int value) { m_colNum = value; }
    double getColWidth() const { return m_colWidth; } ///< share of the width, 0 to 1
    void setColWidth(double value) { m_colWidth = value; }

private:
    friend struct RecordColumns;

    int m_viewMode = 0;
    int m_elementType = 0;
    double m_lineHeight = 0;
    int m_lineNum = 0;
    int m_colNum = 0;
    double m_colWidth = 0;
};

/// The place of one value in a user's status window.
class SLUserStatusView
{
public:
    SLUserStatusView() = default;
    SLUserStatusView(int position, int elementType)
        : m_position(position), m_elementType(elementType)
    {
    }

    int getPosition() const { return m_position; }
    void setPosition(int value) { m_position = value; }
    int getElementType() const { return m_elementType; }
    void setElementType(int value) { m_elementType = value; }

private:
    friend struct RecordColumns;

    int m_position = 0;
    int m_elementType = 1;
};
