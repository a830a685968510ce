import type { ImportIssue } from '../../../src/core/contracts/importModel.ts';
import { headerMismatchOf, looseTubesOf } from '../findings.ts';
import { FIBERS_PER_TUBE } from '../readCables.ts';
import { keyOf } from '../recordKeys.ts';
import { type Survey, toCount } from '../Survey.ts';
import type { IssueCode } from '../writeIssue.ts';

/**
 * Returns whether other rows contradict the quick fix that an issue's task would offer. In that case the user has
 * to find out which of them is right.
 */
export function findContradicted(survey: Survey): (issue: ImportIssue) => boolean {
  const isHardlyReserve = findWanted(survey);
  const isHardlySlip = findMeantCounts(survey);
  return (issue) => isHardlyReserve(issue) || isHardlySlip(issue);
}

/**
 * Finds tubes that no row of a place mentions, although other rows splice them. Also finds them if as many tubes
 * are left on the other side of the closure, since both sides may belong together.
 */
function findWanted(survey: Survey): (issue: ImportIssue) => boolean {
  const spliced = listSpliced(survey);
  const describe = (issue: ImportIssue) => {
    const { cableKey = '', tubes = [] } = looseTubesOf(issue) ?? {};
    const isArriving = survey.cableOf(cableKey)?.endB.key === issue.objectKey;
    const name = (arrives: boolean) => `${issue.objectKey} ${arrives} ${tubes.length}`;
    return { cableKey, tubes, own: name(isArriving), counterpart: name(!isArriving) };
  };
  const loose = new Set(survey.model.issues.filter(looseTubesOf).map((issue) => describe(issue).own));
  return (issue) => {
    const { cableKey, tubes, counterpart } = describe(issue);
    return tubes.some((tube) => spliced.has(`${cableKey}#${tube}`)) || loose.has(counterpart);
  };
}

/** Lists the tubes that rows splice, whether these rows are valid or not. */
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

/**
 * Finds cabinets whose header states matching numbers of tubes and fibres that differ from the splices: two
 * matching numbers are hardly a typo. If they exceed the cable and no row names more tubes, the header is wrong
 * after all.
 */
function findMeantCounts(survey: Survey): (issue: ImportIssue) => boolean {
  const outOfRange: IssueCode = 'EVS_HK_BD_OUT_OF_RANGE';
  const tooShort = new Set(
    survey.model.issues.flatMap(({ code, objectKey }) => (code === outOfRange ? objectKey : [])),
  );
  return (issue) => {
    const { headerBundles = 0, headerFibers, detailBundles } = headerMismatchOf(issue) ?? {};
    const areAlike = headerBundles !== detailBundles && headerFibers === headerBundles * FIBERS_PER_TUBE;
    const cable = survey.cableOf(survey.kvzOf(issue.objectKey ?? '')?.incomingCableKey ?? '');
    return areAlike && cable !== undefined && (headerBundles <= cable.tubeCount || tooShort.has(cable.key));
  };
}
