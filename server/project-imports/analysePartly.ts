/*
 * Replays the recorded decisions of an import over a fixed draft reading and returns the outcome
 * together with a revision and a hash. The changes are folded in the order they were made, so a
 * later decision about the same node or connection builds on the earlier one. Every step copies
 * what it alters, because the draft is shared by all calls and must stay as it is.
 */
import { createHash } from 'node:crypto';
import { canonicalJson } from '../../src/core/contracts/canonicalJson.ts';
import type {
  ConnectionReview,
  PartialPdfAnalysis,
  PopNode,
  PopReview,
  PresumedConnection,
} from '../../src/core/contracts/projectImports.ts';
import type { ImportChange, ImportRecord } from '../records/projectImports.ts';
import { draftReading } from './samples/draftPlan.ts';

type PartialReading = typeof draftReading;

/** Analyses a plan that isn't complete enough for a project, and applies the user's decisions about it. */
export function analysePartly({ id, changes }: Pick<ImportRecord, 'id' | 'changes'>): PartialPdfAnalysis {
  const reviewed = changes.reduce(decide, draftReading);
  // A rejected connection counts as settled, and so does a reading without connections; only
  // REVIEW_REQUIRED keeps the issue in the list.
  const isVerified = reviewed.connections.every(({ reviewStatus }) => reviewStatus !== 'REVIEW_REQUIRED');
  const reading = {
    ...reviewed,
    issues: isVerified ? reviewed.issues : ['TOPOLOGY_NOT_VERIFIED', ...reviewed.issues],
  };
  // The hash covers the reading with its issues, but neither the id nor the revision. Two
  // different histories that end in the same reading therefore share a hash and differ only in
  // their revision if their lengths differ.
  return {
    sessionId: id,
    reviewRevision: changes.length,
    modelHash: createHash('sha256').update(canonicalJson(reading)).digest('hex'),
    ...reading,
  };
}

function decide(reading: PartialReading, change: ImportChange): PartialReading {
  if (change.kind === 'CONNECTION') {
    const { review } = change;
    const decided = (connection: PresumedConnection) =>
      connection.id === review.connectionId ? reviewConnection(connection, review) : connection;
    return { ...reading, connections: reading.connections.map(decided) };
  }
  if (change.kind !== 'POP') return reading;
  const { review } = change;
  if (review.decision === 'LINK_REFERENCE') {
    const popReferences = reading.popReferences?.map((reference) =>
      reference.id === review.referenceId ? { ...reference, linkedPopNodeId: review.nodeId } : reference,
    );
    // The key is left out, not set to undefined, if the draft has no references.
    return { ...reading, ...(popReferences && { popReferences }) };
  }
  const popNodes = reading.popNodes.map((node) =>
    node.id === review.nodeId ? reviewNode(node, review) : node,
  );
  return { ...reading, popNodes };
}

function reviewNode(node: PopNode, review: PopReview): PopNode {
  if (review.decision === 'REJECT') return { ...node, reviewStatus: 'REJECTED' };
  if (review.decision !== 'EDIT' && review.decision !== 'CONFIRM') return node;
  // An address that the review leaves undefined falls back to the node's own, while an empty text
  // replaces it. EDIT keeps the present status; only CONFIRM settles the node.
  const { designation, physicalType, address = node.address } = review;
  return {
    ...node,
    designation,
    physicalType,
    ...(address !== undefined && { address }),
    reviewStatus: review.decision === 'CONFIRM' ? 'CONFIRMED' : node.reviewStatus,
  };
}

function reviewConnection(connection: PresumedConnection, review: ConnectionReview): PresumedConnection {
  if (review.decision === 'CORRECT') {
    const { targetId, cableId } = review;
    // A correction also confirms the connection. An empty or missing cable id is stored as null,
    // which detaches the cable.
    return { ...connection, targetId, cableId: cableId || null, reviewStatus: 'CONFIRMED' };
  }
  const statuses = { CONFIRM: 'CONFIRMED', REJECT: 'REJECTED', PENDING: 'REVIEW_REQUIRED' } as const;
  return { ...connection, reviewStatus: statuses[review.decision] };
}
