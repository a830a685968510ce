/*
 * Tallies an import model: issues by severity, records by the length of their lists, and splices
 * and reserves as `countPlans` works them out.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ImportCounts } from '../../src/core/contracts/projectImports.ts';
import { countPlans } from './countPlans.ts';

/**
 * Tubes are summed from `tubeCount`, so cables with 4 and 8 tubes give 12, however many of them
 * are spliced.
 */
export function countModel(model: ImportModel): ImportCounts {
  const issuesOf = (severity: string) => model.issues.filter((issue) => issue.severity === severity).length;
  // `muffeSplices` includes the transits, which are therefore subtracted below: 10 splices with 3
  // transits are shown as 7 and 3.
  const { transits, muffeSplices, popSplices, muffeReserves, popReserves } = countPlans(model);
  return {
    errorCount: issuesOf('ERROR'),
    warningCount: issuesOf('WARNING'),
    infoCount: issuesOf('INFO'),
    reviewRequiredCount: issuesOf('REVIEW_REQUIRED'),
    kvzs: model.kvzs.length,
    schachts: model.schachts.length,
    muffes: model.muffes.length,
    pops: model.pops.length,
    evsUnits: model.evsUnits.length,
    cables: model.cables.length,
    cableTubes: model.cables.reduce((sum, { tubeCount }) => sum + tubeCount, 0),
    spliceMapRows: model.spliceMapRows.length,
    muffeSpliceAssignments: muffeSplices - transits,
    muffeTransitAssignments: transits,
    // House drops are counted among the reserves.
    muffeHouseDropAssignments: 0,
    popConfirmedAssignments: popSplices,
    muffeReserves,
    popReserves,
  };
}
