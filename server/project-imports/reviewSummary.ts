/*
 * Combines three sources into the state of a review: the recorded changes as `PlanReview`
 * interprets them, the fixed findings of the sample plan, and groups derived from the import
 * model. Statuses, acceptances and conflicts come from a single `PlanReview`, item counts and
 * details from the model. Nothing is kept between calls, so the summary follows from its arguments
 * and the sample's constants.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { DerivedGroup, ReviewSummary } from '../../src/core/contracts/projectImports.ts';
import type { ImportChange } from '../records/projectImports.ts';
import { type GroupName, PlanReview } from './PlanReview.ts';
import { planFindings, writeFinding } from './samples/planFindings.ts';
import { planPlaces } from './samples/samplePlan.ts';
import type { IssueLanguage } from './writeIssue.ts';

/** Returns the progress of the review of a plan that was recognised in a PDF. */
export function reviewSummary(
  changes: readonly ImportChange[],
  model: ImportModel,
  language: IssueLanguage,
): ReviewSummary {
  const review = new PlanReview(changes);
  // The language affects only the wording, the changes only the status. Once a finding is no
  // longer open, its warning can't be accepted, whatever its own flag says.
  const items = planFindings.map((finding) => ({
    ...writeFinding(finding, language),
    status: review.stateOf(finding.id),
    canAcceptWarning: finding.canAcceptWarning && review.stateOf(finding.id) === 'OPEN',
  }));
  // One conflict blocks a whole group. `canAcceptAllDerived` below needs just one group that is
  // neither accepted nor in conflict.
  const derivedGroups = deriveGroups(model).map((group) => {
    const accepted = review.isAccepted(group.group);
    const conflictCount = review.countConflicts(group.group);
    return { ...group, accepted, conflictCount, canGroupAccept: !accepted && conflictCount === 0 };
  });
  // Without a level, the item's level is compared with itself, so `count('RESOLVED')` covers all
  // levels.
  const count = (status: string, level?: string) =>
    items.filter((item) => item.status === status && (level ?? item.level) === item.level).length;
  const counts = {
    redOpen: count('OPEN', 'RED'),
    yellowOpen: count('OPEN', 'YELLOW'),
    yellowAccepted: count('ACCEPTED', 'YELLOW'),
    resolvedCount: count('RESOLVED'),
    derivedGroupsPending: derivedGroups.filter(({ accepted }) => !accepted).length,
  };
  return {
    reviewRevision: review.revision,
    canAcceptResult: review.isComplete,
    canAcceptAllDerived: derivedGroups.some(({ canGroupAccept }) => canGroupAccept),
    hasSourcePdf: true,
    counts,
    checks: {
      structureRecognized: true,
      cablesVerified: review.stateOf('colour-of-duct') !== 'OPEN',
      topologyReconstructed: true,
    },
    derivedGroups,
    items,
  };
}

type Derived = Omit<DerivedGroup, 'group' | 'accepted' | 'canGroupAccept' | 'conflictCount'> & {
  readonly group: GroupName;
};

/**
 * Returns the same three groups in the same order for every model; a group without content has an
 * item count of 0.
 */
function deriveGroups({ evsUnits, popPlans, muffePlans, cables, kvzs }: ImportModel): Derived[] {
  const evsSplices = popPlans.flatMap(({ assignments }) => assignments);
  const transits = muffePlans.filter(({ role }) => role === 'TRANSIT_1_TO_1');
  const transitKeys = new Set(transits.flatMap((plan) => plan.cables.map(({ cableKey }) => cableKey)));
  const reserves = [...popPlans, ...muffePlans].flatMap((plan) => plan.reserves);
  // A cabinet without a known incoming cable or without reserved tubes yields an empty array,
  // which `flatMap` drops. For a cable of 8 tubes with reserves on tubes 7 and 8, the entry has 6
  // active tubes.
  const balance = kvzs.flatMap((kvz) => {
    const cable = cables.find(({ key }) => key === kvz.incomingCableKey);
    const tubes = reserves.filter(({ cableKey }) => cableKey === cable?.key).map(({ tube }) => tube);
    if (!cable || tubes.length === 0) return [];
    return {
      kvzNumber: kvz.number,
      cableCapacityTubes: cable.tubeCount,
      activeTubes: cable.tubeCount - tubes.length,
      proposedReserveTubes: tubes,
    };
  });
  return [
    {
      group: 'DERIVED_EVS_SEQUENCE',
      titleKey: 'evsDistribution',
      itemCount: evsSplices.length,
      ...planPlaces.get('pop:P-1'),
      details: { evsCount: evsUnits.length, proposedAssignments: evsSplices.length },
    },
    {
      group: 'DERIVED_VECTOR_TRANSIT',
      titleKey: 'transitM2',
      itemCount: transits.reduce((sum, { assignments }) => sum + assignments.length, 0),
      ...planPlaces.get('muffe:M-2'),
      details: {
        muffes: transits.map(({ muffeDesignation }) => muffeDesignation),
        cables: cables.filter(({ key }) => transitKeys.has(key)).map((cable) => cable.cableDesignation),
      },
    },
    {
      group: 'DERIVED_REZIZ_BALANCE',
      titleKey: 'rezizBalanceReserves',
      itemCount: balance.reduce((sum, { proposedReserveTubes }) => sum + proposedReserveTubes.length, 0),
      ...planPlaces.get('kvz:KVz-2'),
      details: { entries: balance },
    },
  ];
}
