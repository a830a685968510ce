/*
 * Combines the work that `readWork` finds in the log into one report with three sorted lists and
 * their totals. The work is grouped by object id without the object's kind, so each id is looked
 * up among the KVz, Muffen and POPs of the project. The summary is calculated from the finished
 * lists and therefore agrees with them.
 */
import type { MeasuredCable, PeriodReport } from '../../src/core/contracts/periodReport.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import type { ReportPeriod } from './ReportPeriod.ts';
import { readWork } from './readWork.ts';
import { reportKvz } from './reportKvz.ts';
import { reportMuffe } from './reportMuffe.ts';
import { reportPop } from './reportPop.ts';

/**
 * Reports the work done in a project during a period, and what is left now. Objects without work in the period are
 * omitted.
 */
export function makePeriodReport(store: Store, project: ProjectRecord, period: ReportPeriod): PeriodReport {
  const { workByObject, measureThen } = readWork(project, period);
  // Adds `measureThen` to each item, so that it can be passed on as the `WorkHere` that the three
  // functions expect.
  const worked = [...workByObject].flatMap(([id, work]) => ({ id, work, measureThen }));
  // An id that isn't a KVz gives an empty list, which `flatMap` drops. The next two steps do the
  // same for their kinds.
  const kvz = worked.flatMap((at) => {
    const record = project.kvz.get(at.id);
    return record === undefined ? [] : reportKvz(store, project, record, at);
  });
  const muffen = worked.flatMap((at) => {
    const record = project.muffen.get(at.id);
    return record === undefined ? [] : reportMuffe(store, project, record, at);
  });
  const pops = worked.flatMap((at) => {
    const record = project.pops.get(at.id);
    return record === undefined ? [] : reportPop(project, record, at);
  });

  const spliceCounts = [
    ...muffen.map(({ doneInPeriod }) => doneInPeriod.splicesCompletedInPeriod),
    ...pops.map(({ completedWorkOnly }) => completedWorkOnly.splicesCompletedInPeriod),
  ];
  // Contains a cable twice if it was measured at both ends.
  const measured = [
    ...kvz.flatMap(({ doneInPeriod }) => doneInPeriod.cablesMeasured),
    ...muffen.flatMap(({ doneInPeriod }) => doneInPeriod.cablesMeasuredInPeriod),
    ...pops.flatMap(({ completedWorkOnly }) => completedWorkOnly.cablesMeasuredInPeriod),
  ];
  return {
    projectName: project.name,
    summary: {
      activeKvzCount: kvz.length,
      activeMuffeCount: muffen.length,
      activePopCount: pops.length,
      totalSplicesDoneInPeriod: spliceCounts.reduce((sum, count) => sum + count, 0),
      totalCableMetersInPeriod: sumLengths(measured),
    },
    kvz: kvz.sort((a, b) => naturalCompare(a.number, b.number)),
    muffen: muffen.sort(
      (a, b) => naturalCompare(a.designation, b.designation) || naturalCompare(a.address, b.address),
    ),
    pops: pops.sort((a, b) => naturalCompare(a.designation, b.designation)),
  };
}

/** A cable that was measured at both ends counts once. */
function sumLengths(measured: readonly MeasuredCable[]): number {
  // The map keeps one length for each cable id, the last one listed. A cable of 30.3 m reported at
  // a Muffe and a KVz adds 30.3, and one without a length adds 0.
  const lengths = new Map(measured.map(({ cableId, lengthMeters }) => [cableId, lengthMeters ?? 0]));
  const sum = [...lengths.values()].reduce((total, length) => total + length, 0);
  // Removes rounding errors of the addition.
  return Number(sum.toFixed(6));
}
