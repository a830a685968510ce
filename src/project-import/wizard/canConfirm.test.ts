import { expect, it } from 'vitest';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { testSession } from '../sessionFixture.ts';
import { canConfirm } from './canConfirm.ts';

const { summary } = testSession;
const counts = (changes: Partial<typeof summary.counts>) => ({
  summary: { ...summary, counts: { ...summary.counts, ...changes } },
});
const warnings: ImportSession['warnings'] = [
  { severity: 'WARNING', code: 'HOUSE_DROP', message: 'Hausanschluss', requiresResolutionBeforeApply: false },
];
const matching = {
  canApply: false,
  blockingReasons: [],
  matchedProjects: [
    {
      projectId: 'p',
      name: ' Lindenhof',
      locality: '',
      existingCounts: { kvzs: 0, muffes: 0, pops: 0, cables: 0 },
    },
  ],
};
const reviewSummary = (canAcceptResult: boolean): ImportSession['reviewSummary'] => ({
  canAcceptResult,
  canAcceptAllDerived: false,
  hasSourcePdf: true,
  counts: { redOpen: 0, yellowOpen: 0, yellowAccepted: 0, resolvedCount: 0, derivedGroupsPending: 0 },
  checks: { structureRecognized: true, cablesVerified: true, topologyReconstructed: true },
  derivedGroups: [],
  items: [],
});

it.each<[string, boolean, Partial<ImportSession>, { acknowledged?: boolean; copy?: string }?]>([
  ['no issues', true, {}],
  ['an invalid model', false, { summary: { ...summary, valid: false } }],
  ['a refusal by the service', false, { summary: { ...summary, canApply: false } }],
  ['no statement by the service', true, { summary: { ...summary, canApply: undefined } }],
  ['errors', false, counts({ errorCount: 1 })],
  ['rows to review', false, counts({ reviewRequiredCount: 1 })],
  ['open assignments', false, { summary: { ...summary, unresolvedAssignments: [{}] } }],
  ['unacknowledged warnings', false, { warnings }],
  ['acknowledged warnings', true, { warnings }, { acknowledged: true }],
  ['an unreviewed PDF', false, { sourceType: 'PDF_RECOGNITION', reviewSummary: reviewSummary(false) }],
  ['a reviewed PDF', true, { sourceType: 'PDF_RECOGNITION', reviewSummary: reviewSummary(true) }],
  ['a matching project', false, { diff: matching }],
  ['a separate project without a name', false, { diff: matching }, { copy: '  ' }],
  ['a separate project with the same name', false, { diff: matching }, { copy: 'LINDENHOF ' }],
  ['a separate project with a different name', true, { diff: matching }, { copy: 'Lindenhof 2' }],
])(
  'tells whether an import can be approved with %s: %s',
  (...[, expected, changes, { acknowledged = false, copy } = {}]) => {
    const session = { ...testSession, ...changes };
    const separateCopy = { isChosen: copy !== undefined, name: copy ?? '' };
    expect(canConfirm(session, { warningsAcknowledged: acknowledged, separateCopy })).toBe(expected);
  },
);
