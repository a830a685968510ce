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
  ['a clean import', true, {}],
  ['one that didn’t pass', false, { summary: { ...summary, valid: false } }],
  ['one that the service holds back', false, { summary: { ...summary, canApply: false } }],
  ['one of which it says nothing', true, { summary: { ...summary, canApply: undefined } }],
  ['errors', false, counts({ errorCount: 1 })],
  ['rows to review', false, counts({ reviewRequiredCount: 1 })],
  ['open assignments', false, { summary: { ...summary, unresolvedAssignments: [{}] } }],
  ['warnings', false, { warnings }],
  ['known warnings', true, { warnings }, { acknowledged: true }],
  [
    'a plan that isn’t reviewed',
    false,
    { sourceType: 'PDF_RECOGNITION', reviewSummary: reviewSummary(false) },
  ],
  ['a reviewed plan', true, { sourceType: 'PDF_RECOGNITION', reviewSummary: reviewSummary(true) }],
  ['a project that exists', false, { diff: matching }],
  ['a copy without a name', false, { diff: matching }, { copy: '  ' }],
  ['a copy with the same name', false, { diff: matching }, { copy: 'LINDENHOF ' }],
  ['a copy with its own name', true, { diff: matching }, { copy: 'Lindenhof 2' }],
])(
  'tells whether an import can be approved with %s: %s',
  (...[, expected, changes, { acknowledged = false, copy } = {}]) => {
    const session = { ...testSession, ...changes };
    const separateCopy = { isChosen: copy !== undefined, name: copy ?? '' };
    expect(canConfirm(session, { warningsAcknowledged: acknowledged, separateCopy })).toBe(expected);
  },
);
