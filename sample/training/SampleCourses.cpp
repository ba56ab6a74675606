/*
 * Holds the standard programs as a table of stages and saves each one as a course with one point
 * per minute. writeSampleCourses walks the table, courseOf sets a course's properties and asks
 * minuteOf for its points, and writeStandardCourse numbers and saves the result. The position in
 * the table decides the id and the file name, so an entry put in the middle renumbers those after
 * it.
 */
#include "sample/training/SampleCourses.h"

#include "training/courses/SLPath.h"
#include "training/plugin/ModuleFiles.h"

#include <QDir>

namespace {

// A stretch of equal load, in whole minutes. What its value sets is decided in minuteOf from the
// type and special of the program.
struct Stage
{
    int minutes;
    double value; ///< watts, the level of a rowing machine, the pulse or km/h
    double incline = 0;
};

using Stages = std::vector<Stage>;

// Takes the first list by value, so the operands stay unchanged. A bare braced list can't stand
// beside a plus sign, which is why the table spells out Stages{...} there.
Stages operator+(Stages first, const Stages &second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

// Recursion ends only at 0, so times must not be negative. With 6 and the two stages of
// "Intervalle" it gives 12 stages, or 24 minutes.
Stages repeated(int times, const Stages &round)
{
    return times == 0 ? Stages() : round + repeated(times - 1, round);
}

/// Two minutes each, from one step up to 400 W.
Stages staircase(int step)
{
    // The step must be above 0 for the loop to end. Steps of 25 give 16 stages (25 to 400 W, 32
    // minutes), steps of 50 give 8 stages and 16 minutes.
    Stages stages;
    for (int watt = step; watt <= 400; watt += step)
        stages.push_back({2, double(watt)});
    return stages;
}

// The order counts: courseOf compares these values. Whatever stands before HeldPulse is
// customizable, and the three Pwc values must stay adjacent and ascending, as the target pulse is
// computed from their distance.
enum Special { Plain, NoEnd, PulseCurve, HeldPulse, Pwc130, Pwc150, Pwc170, Exhaustion };

// One row of the table. The texts are pointers to string literals, so copying a row is harmless to
// them.
struct Program
{
    int type;
    const char *folder, *name, *remark;
    Stages stages;
    // With this default, rows for ordinary courses can leave out the last field.
    Special special = Plain;
};

std::vector<Program> programs()
{
    using namespace CourseType;
    const char *test =
        "Stufentest. Er endet mit der Stufe, in der der Puls des Tests erreicht wird.";
    return {
        {Fitness, "", "Probefahrt", "Drei Minuten zum Kennenlernen.", {{1, 75}, {1, 125}, {1, 90}}},
        {Fitness,
         "",
         "Einstieg",
         "Sanft hinauf und wieder hinunter.",
         {{3, 50}, {3, 70, 1}, {3, 90, 2}, {4, 110, 3}, {3, 90, 2}, {2, 70, 1}, {2, 50}}},
        {Fitness,
         "",
         "Hügelland",
         "Drei Anstiege, jeder etwas steiler als der vorige.",
         {{3, 70},
          {2, 110, 2},
          {2, 140, 4},
          {3, 90},
          {2, 130, 3},
          {3, 165, 6},
          {3, 95},
          {2, 140, 4},
          {2, 170, 6},
          {2, 195, 8},
          {3, 100, 1},
          {3, 60}}},
        {Fitness,
         "",
         "Freies Fahren",
         "Ohne Ende; die Leistung stellen Sie mit den Tasten ein.",
         {{5, 80}},
         NoEnd},
        {Fitness,
         "Rudern",
         "Ruhiges Wasser",
         "Für das Ruder-Ergometer: Werte sind Bremsstufen.",
         {{3, 3}, {5, 5}, {5, 7}, {4, 5}, {3, 3}}},
        {Sport, "", "Intervalle", "Sechsmal zwei harte Minuten, dazwischen Erholung.",
         Stages{{5, 100}, {3, 140}} + repeated(6, {{2, 260, 6}, {2, 120}}) + Stages{{5, 90}}},
        {Sport,
         "",
         "Passhöhe",
         "Ein langer Anstieg mit steilem Schluss.",
         {{5, 110}, {8, 160, 3}, {10, 200, 5}, {4, 170, 3}, {10, 230, 7}, {3, 290, 10}, {5, 100}}},
        {Sport, "Rudern", "Regatta", "Für das Ruder-Ergometer: Werte sind Bremsstufen.",
         Stages{{4, 5}} + repeated(4, {{2, 12}, {2, 7}}) + Stages{{4, 4}}},
        {Pulse,
         "",
         "Grundlage",
         "Die Belastung folgt Ihrem Puls.",
         {{4, 100}, {4, 112}, {16, 122}, {4, 110}, {2, 100}},
         PulseCurve},
        {Pulse, "", "Pulswellen", "Der Zielpuls steigt und fällt dreimal.",
         Stages{{4, 105}} + repeated(3, {{4, 125}, {4, 145}, {2, 120}}) + Stages{{4, 105}},
         PulseCurve},
        {Pulse,
         "",
         "Wunschpuls",
         "Hält den Puls, den Sie vor dem Start wählen.",
         {{20, 50}},
         HeldPulse},
        {Pulse, "Leistungstests", "PWC 130", test, staircase(25), Pwc130},
        {Pulse, "Leistungstests", "PWC 150", test, staircase(25), Pwc150},
        {Pulse, "Leistungstests", "PWC 170", test, staircase(50), Pwc170},
        {Pulse, "Leistungstests", "Ausbelastung", "Stufentest bis zu Ihrem Maximalpuls.",
         staircase(50), Exhaustion},
        {Running,
         "",
         "Dauerlauf",
         "Eine halbe Stunde in ruhigem Tempo.",
         {{3, 6.5, 1}, {10, 9, 1}, {6, 9.5, 2}, {8, 9, 1}, {3, 6, 1}}},
        {Running, "", "Tempowechsel", "Fünf schnelle Abschnitte mit Trabpausen.",
         Stages{{5, 8, 1}} + repeated(5, {{2, 13.5, 1}, {2, 8, 1}}) + Stages{{4, 6.5, 1}}},
        {Running,
         "",
         "Berglauf",
         "Je steiler, desto langsamer.",
         {{4, 8, 1}, {5, 9, 4}, {5, 8.5, 7}, {4, 7.5, 10}, {4, 9, 3}, {3, 6, 1}}},
        {Walking,
         "",
         "Spaziergang",
         "Zwanzig Minuten in der Ebene.",
         {{3, 3.5, 1}, {14, 4.8, 1}, {3, 3.5, 1}}},
        {Walking,
         "",
         "Almwanderung",
         "Zügig bergauf bis zur Hütte.",
         {{4, 4.5, 1}, {6, 5.5, 4}, {6, 5, 8}, {4, 4.5, 11}, {5, 5.5, 3}, {3, 4, 1}}},
    };
}

// Makes the point for one minute. Running and walking take the value as speed; the other types
// take it as watts, including the rowing courses, whose values are brake levels.
SLPathPoint minuteOf(const Program &program, const Stage &stage)
{
    SLPathPoint point;
    // A pulse curve sets the pulse alone and returns early, so an incline in its stages would have
    // no effect.
    if (program.special == PulseCurve) {
        point.setPulse(stage.value);
        return point;
    }
    if (program.type == CourseType::Running || program.type == CourseType::Walking)
        point.setSpeed(stage.value);
    else
        point.setWatt(stage.value);
    point.setInclination(stage.incline);
    return point;
}

SLPath courseOf(const Program &program)
{
    SLPath course;
    course.setCourseType(program.type);
    course.setVirtualDirectory(program.folder);
    course.setName(program.name);
    course.setRemark(program.remark);
    course.setNoEnd(program.special == NoEnd);
    course.setFixTargetPulse(program.special == HeldPulse);
    course.setMaxPulse(program.special == Exhaustion);
    // True for Plain, NoEnd and PulseCurve; a held pulse and the tests keep their fixed form.
    course.setCustomizable(program.special < HeldPulse);
    // Pwc130 is the base: Pwc150 lies one further, giving 130 + 20 * 1 = 150, and Pwc170 gives
    // 170. Exhaustion is left out, since it has no fixed target and uses the maximum pulse set
    // above.
    if (program.special >= Pwc130 && program.special <= Pwc170) {
        course.setWithTargetPulse(true);
        course.setTargetPulse(130 + 20 * (program.special - Pwc130));
    }
    // Length is expressed by repetition: a stage {3, 50} becomes three equal points.
    for (const Stage &stage : program.stages) {
        for (int minute = 0; minute < stage.minutes; ++minute)
            course.addPoint(minuteOf(program, stage));
    }
    return course;
}

} // namespace

// The course isn't const because its id is set here, replacing one it may have had.
bool writeStandardCourse(const QString &installDir, SLPath &course, int number)
{
    const QString folder = installDir + ModuleFiles::standardCourses;
    course.setId(1000 + number);
    // Number 7 gives id 1007 and "Kurs007.krs". mkpath also succeeds if the folder exists, and
    // nothing is saved if it fails.
    return QDir().mkpath(folder) && course.save(folder + QString::asprintf("Kurs%03i.krs", number));
}

bool writeSampleCourses(const QString &installDir)
{
    int number = 0;
    for (const Program &program : programs()) {
        SLPath course = courseOf(program);
        // Counting up before the call makes the first course number 1. The first failure ends the
        // loop, and courses saved earlier stay.
        if (!writeStandardCourse(installDir, course, ++number))
            return false;
    }
    return true;
}
