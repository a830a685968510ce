import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { ImportCounts } from '../../src/core/contracts/projectImports.ts';

export function countModel(model: ImportModel): ImportCounts {
  const issuesOf = (severity: string) => model.issues.filter((issue) => issue.severity === severity).length;
  const splices = model.muffePlans.flatMap(({ assignments }) => assignments);
  const isTransit = (splice: (typeof splices)[number]) => splice.targetKind === 'TUBE' && splice.isTransit;
  const isPlain = (splice: (typeof splices)[number]) => splice.targetKind === 'TUBE' && !splice.isTransit;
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
    muffeSpliceAssignments: splices.filter(isPlain).length,
    muffeTransitAssignments: splices.filter(isTransit).length,
    muffeHouseDropAssignments: splices.filter(({ targetKind }) => targetKind === 'HOUSE_DROP').length,
    popConfirmedAssignments: model.popPlans.reduce((sum, { assignments }) => sum + assignments.length, 0),
    muffeReserves: model.muffePlans.reduce((sum, { reserves }) => sum + reserves.length, 0),
    popReserves: model.popPlans.reduce((sum, { reserves }) => sum + reserves.length, 0),
  };
}
