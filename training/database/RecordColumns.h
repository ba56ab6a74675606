#pragma once

#include "training/database/SLCourseInfo.h"
#include "training/database/SLUserGroup.h"

/// Which field of which record is stored in which column: visit() calls its second argument with
/// the name of each column and its field. The ID is not among them.
struct RecordColumns
{
    /// Fields that are not stored as their type alone says.
    struct FontName
    {
        QFont &font;
    };
    struct FontSize
    {
        QFont &font;
    };
    struct FontStyle
    {
        QFont &font;
    };
    struct OneIsTrue
    {
        bool &flag;
    };

    enum Use { Always, NeverUpdated };

    static const char *table(const SLUser &) { return "User"; }
    static const char *table(const SLUserGroup &) { return "UserGroup"; }
    static const char *table(const SLTraining &) { return "Training"; }
    static const char *table(const SLTrainingData &) { return "TrainingData"; }
    static const char *table(const SLTrainingCoolDown &) { return "TrainingCoolDown"; }
    static const char *table(const SLContinuedTraining &) { return "ContinuedTraining"; }
    static const char *table(const SLCourseInfo &) { return "CourseInfo"; }
    static const char *table(const SLUserView &) { return "UserView"; }
    static const char *table(const SLUserStatusView &) { return "UserStatusView"; }

    /// Of the records that know their ID.
    template <class Record>
    static auto id(Record &record) -> decltype((record.m_id))
    {
        return record.m_id;
    }

    template <class Visitor>
    static void visit(SLUser &user, Visitor &&column)
    {
        column("PID", user.m_groupId);
        column("Name", user.m_name);
        column("FirstName", user.m_firstName);
        column("City", user.m_city);
        column("Street", user.m_street);
        column("Birthday", user.m_birthday);
        column("CustomName1", user.m_customName1);
        column("CustomValue1", user.m_customValue1);
        column("CustomName2", user.m_customName2);
        column("CustomValue2", user.m_customValue2);
        column("CustomName3", user.m_customName3);
        column("CustomValue3", user.m_customValue3);
        column("CustomName4", user.m_customName4);
        column("CustomValue4", user.m_customValue4);
        column("EnergyUnit", user.m_energyUnit);
        column("ExportDir", user.m_exportDir);
        column("Gender", user.m_gender);
        column("Height", user.m_height);
        column("MemorySlot", user.m_memorySlot);
        column("Password", user.m_password);
        column("RouteUnit", user.m_routeUnit);
        column("Weight", user.m_weight);
        column("FontName", FontName{user.m_font});
        column("FontSize", FontSize{user.m_font});
        column("FontStyle", FontStyle{user.m_font});
        column("LimitPower", user.m_limitPower);
        column("LimitPulse", user.m_limitPulse);
        column("realisticCalculation", user.m_realisticCalculation);
        column("PowerFactor", user.m_powerFactor);
        column("LimitSpeed", user.m_limitSpeed);
        column("FolderName", user.m_folderName);
        column("MinLimitPower", user.m_minLimitPower);
        column("EnableGradeFromPitchCross", user.m_enableGradeFromPitchCross);
    }

    template <class Visitor>
    static void visit(SLUserGroup &group, Visitor &&column)
    {
        column("Name", group.m_name);
        column("PID", group.m_parentId);
    }

    template <class Visitor>
    static void visit(SLTraining &training, Visitor &&column)
    {
        column("PID", training.m_userId);
        column("Created", training.m_created, NeverUpdated);
        column("Distance", training.m_distance);
        column("Duration", training.m_duration);
        column("EnergyUse", training.m_energyUse);
        column("Name", training.m_name);
        column("DeviceID", training.m_deviceId, NeverUpdated);
        column("CourseID", training.m_courseId, NeverUpdated);
        column("CourseType", training.m_courseType);
        column("WithPWC", training.m_withPWC);
        column("StepHeight", training.m_stepHeight);
        column("StepWidth", training.m_stepWidth);
        column("TargetPulse", training.m_targetPulse);
        column("MaxPulse", training.m_maxPulse);
        column("ResultMode", training.m_resultMode);
        column("PWCResult", training.m_pwcResult);
        column("UserWeight", training.m_userWeight);
        column("UserAge", training.m_userAge);
        column("RecoveryAvailable", training.recoveryAvailable);
        column("RecoveryStartPulse", training.recoveryStartPulse);
        column("RecoveryEndPulse", training.recoveryEndPulse);
        column("RecoveryDifference", training.recoveryDifference);
        column("RecoveryNote", training.recoveryNote);
        column("realisticCalculation", OneIsTrue{training.m_realisticCalculation});
        column("PowerFactor", training.m_powerFactor);
    }

    template <class Visitor>
    static void visit(SLTrainingData &sample, Visitor &&column)
    {
        column("PointInTime", sample.m_pointInTime);
        column("Distance", sample.m_distance);
        column("Speed", sample.m_speed);
        column("Power", sample.m_power);
        column("Energy", sample.m_energy);
        column("Grade", sample.m_grade);
        column("RPM", sample.m_rpm);
        column("Pulse", sample.m_pulse);
        column("Gear", sample.m_gear);
        column("PulsePercent", sample.m_pulsePercent);
        column("Strokes", sample.m_strokes);
        column("AvPower", sample.m_avPower);
        column("MaxPower", sample.m_maxPower);
        column("StrokesPerMinute", sample.m_strokesPerMinute);
        column("CoordX", sample.m_coordX);
        column("CoordY", sample.m_coordY);
    }

    template <class Visitor>
    static void visit(SLTrainingCoolDown &stage, Visitor &&column)
    {
        column("Start", stage.m_start);
        column("End", stage.m_end);
        column("Title", stage.m_title);
        column("Color", stage.m_color);
    }

    template <class Visitor>
    static void visit(SLContinuedTraining &mark, Visitor &&column)
    {
        column("Created", mark.m_created);
        column("StartIndex", mark.m_startIndex);
    }

    template <class Visitor>
    static void visit(SLCourseInfo &info, Visitor &&column)
    {
        column("User", info.m_userId);
        column("CourseID", info.m_courseId);
        column("LastUse", info.m_lastUse);
        column("Finished", OneIsTrue{info.m_finished});
        column("LastPoint", info.m_lastPoint);
        column("LastTime", info.m_lastTime);
        column("LastTraining", info.m_lastTraining);
    }

    template <class Visitor>
    static void visit(SLUserView &view, Visitor &&column)
    {
        column("ViewMode", view.m_viewMode);
        column("ElementType", view.m_elementType);
        column("LineHeight", view.m_lineHeight);
        column("LineNum", view.m_lineNum);
        column("ColNum", view.m_colNum);
        column("ColWidth", view.m_colWidth);
    }

    template <class Visitor>
    static void visit(SLUserStatusView &view, Visitor &&column)
    {
        column("Position", view.m_position);
        column("ElementType", view.m_elementType);
    }
};
