/*
 * Checks how review decisions change the partial analysis of a PDF import, and which decisions are
 * refused. Each analysis is computed anew from a full list of changes, so a test describes a state
 * by the decisions that led to it. The first test lets that list grow, and the two tables run
 * single decisions against an analysis and compare the code of the refusal.
 */
import { expect, it } from 'vitest';
import type { ConnectionReview, PopReview } from '../../src/core/contracts/projectImports.ts';
import { PartialPdfAnalysis } from '../../src/core/contracts/projectImports.ts';
import { Refusal } from '../Refusal.ts';
import type { ImportChange } from '../records/projectImports.ts';
import { analysePartly } from './analysePartly.ts';
import { checkConnectionReview, checkPartialPopReview } from './checkPartialReview.ts';

const by = { userId: 'office', at: '2026-05-04T08:00:00.000Z' };
const analyse = (...changes: ImportChange[]) => analysePartly({ id: 'import-1', changes });
const connection = (review: ConnectionReview) => ({ ...by, kind: 'CONNECTION', review }) as const;
const pop = (review: PopReview) => ({ ...by, kind: 'POP', review }) as const;

it('applies every decision, and reports the connections as unverified until all of them are decided', () => {
  const first = analyse();
  // Parsing must give back an equal object, so a field that the schema drops or alters makes this
  // fail.
  expect(PartialPdfAnalysis.parse(first)).toEqual(first);
  const changes = [
    pop({ decision: 'EDIT', nodeId: 'pop', designation: 'MFG Ahorn', physicalType: 'MFG' }),
    pop({ decision: 'LINK_REFERENCE', nodeId: 'pop', referenceId: 'reserve' }),
    connection({ decision: 'REJECT', connectionId: 'pop-m1' }),
  ];
  const second = analyse(...changes);
  // Three changes give revision 3. The edit names no address, so the detected one must survive,
  // and editing alone doesn't confirm the node. One connection is still undecided, which keeps the
  // topology issue.
  expect(second).toMatchObject({
    reviewRevision: 3,
    issues: ['TOPOLOGY_NOT_VERIFIED', 'AMBIGUOUS_VECTOR_COMPONENTS'],
    popNodes: [
      { designation: 'MFG Ahorn', address: 'Ahornweg 1', reviewStatus: 'SOURCE_DETECTED_REVIEW_REQUIRED' },
    ],
    popReferences: [{ linkedPopNodeId: 'pop' }],
    connections: [{ reviewStatus: 'REJECTED' }, { reviewStatus: 'REVIEW_REQUIRED' }],
  });
  expect(second.modelHash).not.toBe(first.modelHash);

  // The empty cable id is deliberate: it has to arrive as null below.
  const correction = { connectionId: 'm1-kvz', targetId: 'kvz-301', cableId: '' };
  const third = analyse(...changes, connection({ decision: 'CORRECT', ...correction }));
  expect(third.connections[1]).toMatchObject({
    targetId: 'kvz-301',
    cableId: null,
    reviewStatus: 'CONFIRMED',
  });
  // One connection is rejected and the other corrected. Both count as decided, so the topology
  // issue disappears while the other issue stays.
  expect(third.issues).toEqual(['AMBIGUOUS_VECTOR_COMPONENTS']);
});

const correct = (targetId: string, cableId: string | null = null): ConnectionReview => ({
  ...{ decision: 'CORRECT', connectionId: 'm1-kvz', targetId, cableId },
});

// The second column is the expected code, where undefined means that the decision is accepted.
it.each([
  [correct('kvz-301', 'vk-301'), undefined],
  [correct('kvz-301', 'vk-9'), 'CABLE_NOT_FOUND'],
  [correct('pop'), 'REVERSED_CONNECTION_ORIENTATION'],
  [correct('m1'), 'INVALID_CONNECTION_ORIENTATION'],
  [correct('vk-301'), 'INVALID_CONNECTION_ORIENTATION'],
  [correct('kvz-9'), 'INVALID_CONNECTION_ORIENTATION'],
  [{ decision: 'CONFIRM', connectionId: 'unknown' } as const, 'NOT_FOUND'],
])('checks the decision %j about a connection: %s', (review, code) => {
  expect(refusalOf(() => checkConnectionReview(analyse(), review))).toBe(code);
});

const rejected = pop({ decision: 'REJECT', nodeId: 'pop' });
const link = { decision: 'LINK_REFERENCE', nodeId: 'pop' } as const;

// The middle column lists the changes applied beforehand. The first two rows try the same link,
// which is accepted at first but refused once the node has been rejected.
it.each([
  [{ ...link, referenceId: 'reserve' }, [], undefined],
  [{ ...link, referenceId: 'reserve' }, [rejected], 'INVALID_POP_REFERENCE'],
  [{ ...link, referenceId: 'other' }, [], 'INVALID_POP_REFERENCE'],
  [{ ...link, referenceKey: 'reserve' }, [], 'INVALID_POP_REFERENCE'],
  [{ decision: 'REJECT', nodeId: 'other' } as const, [], 'INVALID_POP_REVIEW'],
  [{ decision: 'CONFIRM_EVS', nodeId: 'pop', evsKey: 'evs:E-1' } as const, [], 'INVALID_POP_REVIEW'],
])('checks the decision %j about a node after %j: %s', (review, changes, code) => {
  expect(refusalOf(() => checkPartialPopReview(analyse(...changes), review))).toBe(code);
});

function refusalOf(check: () => void): string | undefined {
  try {
    check();
    return undefined;
  } catch (error) {
    // Only refusals are turned into a code. Any other error is thrown on, so a crash fails the
    // test with its own message.
    if (error instanceof Refusal) return error.code;
    throw error;
  }
}
