import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { headerMismatchOf, looseTubesOf } from '../findings.ts';
import { FIBERS_PER_TUBE } from '../readCables.ts';
import { keyOf } from '../recordKeys.ts';
import { type Survey, toCount } from '../Survey.ts';
import type { IssueCode } from '../writeIssue.ts';

/**
 * Tells of which findings other rows say something else than their tasks would settle at once, so that somebody has to find
 * out which of them is right.
 */
export function findContradicted(survey: Survey): (issue: ImportIssue) => boolean {
  const spliced = listSpliced(survey);
  const tooLong: IssueCode = 'EVS_HK_BD_OUT_OF_RANGE';
  const tooShort = new Set(
    survey.model.issues.flatMap(({ code, objectKey }) => (code === tooLong ? objectKey : [])),
  );
  return (issue) => {
    // What is spliced elsewhere is hardly a reserve here.
    const loose = looseTubesOf(issue);
    if (loose) return loose.tubes.some((tube) => spliced.has(`${loose.cableKey}#${tube}`));
    const counts = headerMismatchOf(issue);
    if (counts === undefined) return false;
    // One wrong count is a slip. Two that agree are none, unless the cable hasn't got so many tubes.
    const { headerBundles = 0, headerFibers, detailBundles } = counts;
    const isSlip = headerBundles === detailBundles || headerFibers !== headerBundles * FIBERS_PER_TUBE;
    const cable = survey.cableOf(survey.kvzOf(issue.objectKey ?? '')?.incomingCableKey ?? '');
    return !isSlip && cable !== undefined && (headerBundles <= cable.tubeCount || tooShort.has(cable.key));
  };
}

/** The tubes that rows splice, be it right or wrong there. */
function listSpliced(survey: Survey): ReadonlySet<string> {
  const atMuffes = survey.rows('SpliceMap').flatMap(({ text }) =>
    text('SpliceType').toUpperCase() === 'RESERVE'
      ? []
      : [
          { cableKey: keyOf('Cables', text('IncomingCableId')), tube: toCount(text('IncomingHkBd')) },
          { cableKey: keyOf('Cables', text('OutgoingCableId')), tube: toCount(text('OutgoingBd')) },
        ],
  );
  const atPop = survey.evsUses.flatMap(({ cable, hkBd, status }) =>
    status === 'ACTIVE' && cable ? { cableKey: cable.key, tube: hkBd } : [],
  );
  return new Set([...atMuffes, ...atPop].map(({ cableKey, tube }) => `${cableKey}#${tube}`));
}
