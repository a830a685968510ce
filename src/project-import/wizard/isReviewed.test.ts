import { expect, it } from 'vitest';
import type {
  ConnectionReview,
  ImportSession,
  PopReview,
  ReviewAction,
  ReviewItem,
} from '../../core/contracts/projectImports.ts';
import { testPreview } from '../previewFixtures.ts';
import { testSession } from '../sessionFixture.ts';
import { testAnalysis } from './analysisFixture.ts';
import { isConnectionReviewed, isPopReviewed, isReadingReviewed } from './isReviewed.ts';

const [pop] = testPreview.pops;
const nodeId = pop?.key ?? '';
const named = { nodeId, designation: ' PoP Nord ', physicalType: 'POP' } as const;

/** A partial analysis, one revision after the state on which the tests base their decisions. */
const partly = {
  ...testAnalysis,
  popNodes: [
    { id: nodeId, designation: 'PoP Nord', physicalType: 'POP', reviewStatus: 'CONFIRMED' } as const,
  ],
  popReferences: [{ id: 'r', text: 'PoP 1', page: 1, linkedPopNodeId: nodeId }],
  connections: [{ id: 'c', sourceId: 'a', targetId: 'b', page: 1, segmentIds: [], cableId: null }].map(
    (connection) => ({ ...connection, reviewStatus: 'REJECTED' as const }),
  ),
};
const whole: ImportSession = {
  ...testSession,
  previewModel: {
    ...testPreview,
    pops: pop ? [{ ...pop, designation: 'PoP Nord', recognitionStatus: 'ADMIN_CONFIRMED' }] : [],
  },
  sourceMetadata: { popReviewRevision: 4, reviewedAutoPopCableKeys: ['k'] },
};

it.each<[isDone: boolean, now: 'partly' | 'whole', review: PopReview]>([
  [true, 'partly', { decision: 'CONFIRM', ...named }],
  [false, 'partly', { decision: 'CONFIRM', ...named, designation: 'PoP Süd' }],
  [false, 'partly', { decision: 'REJECT', nodeId }],
  [true, 'partly', { decision: 'LINK_REFERENCE', nodeId, referenceId: 'r' }],
  [false, 'partly', { decision: 'LINK_REFERENCE', nodeId: 'other', referenceId: 'r' }],
  [true, 'whole', { decision: 'EDIT', ...named }],
  [false, 'whole', { decision: 'EDIT', ...named, physicalType: 'MFG' }],
  [true, 'whole', { decision: 'CONFIRM_CABLE', nodeId, cableKey: 'k' }],
  [false, 'whole', { decision: 'CONFIRM_EVS', nodeId, evsKey: 'k' }],
  [true, 'whole', { decision: 'LINK_REFERENCE', nodeId, referenceKey: 'pop:P-9' }],
])(
  'tells whether a decision about a POP has been stored: %s if the import was read %s, for %o',
  (isDone, kind, review) => {
    const now = kind === 'partly' ? partly : whole;
    expect(isPopReviewed(now, { expectedRevision: 2 }, review)).toBe(isDone);
    // The revision is the same as before the request, so no decision has been stored since.
    expect(isPopReviewed(now, { expectedRevision: 4 }, review)).toBe(false);
  },
);

it.each<[boolean, ConnectionReview]>([
  [true, { decision: 'REJECT', connectionId: 'c' }],
  [false, { decision: 'CONFIRM', connectionId: 'c' }],
  [true, { decision: 'CORRECT', connectionId: 'c', targetId: 'b', cableId: '' }],
  [false, { decision: 'CORRECT', connectionId: 'c', targetId: 'b', cableId: 'k' }],
])('tells whether a decision about a connection has been stored: %s for %o', (isDone, review) => {
  expect(isConnectionReviewed(partly, { expectedRevision: 2 }, review)).toBe(isDone);
});

const finding: ReviewItem = {
  ...{ id: 'f', level: 'YELLOW', status: 'RESOLVED', category: '', reason: '', canAcceptWarning: false },
  ...{ code: 'PDF_CABLE_COLOR_MISMATCH', objectLabel: 'VK 1' },
};

it.each<[boolean, ReviewAction]>([
  [true, { type: 'UPDATE_CABLE_COLOR', cableDesignation: 'VK 1', color: 'RED' }],
  [false, { type: 'UPDATE_CABLE_COLOR', cableDesignation: 'VK 2', color: 'RED' }],
  [false, { type: 'UPDATE_SCHACHT_ADDRESS', schachtNumber: 'VK 1', address: 'Ahornweg 1' }],
  [true, { type: 'ACCEPT_ALL_WARNINGS' }],
  [false, { type: 'ACCEPT_DERIVED_GROUP', group: 'DERIVED_EVS_SEQUENCE' }],
])('tells whether a decision about a finding has been stored: %s for %o', (isDone, action) => {
  const reviewSummary = {
    ...{ reviewRevision: 1, canAcceptResult: false, canAcceptAllDerived: true, hasSourcePdf: false },
    counts: { redOpen: 0, yellowOpen: 0, yellowAccepted: 0, resolvedCount: 1, derivedGroupsPending: 1 },
    checks: { structureRecognized: true, cablesVerified: true, topologyReconstructed: true },
    ...{ derivedGroups: [], items: [finding] },
  };
  const state = { expectedReviewRevision: 0, action };
  expect(isReadingReviewed({ ...testSession, reviewSummary }, state)).toBe(isDone);
});
