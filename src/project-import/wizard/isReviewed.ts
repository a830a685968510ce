import {
  ALL_SAFE_DERIVED,
  type ApprovalInput,
  type ConnectionReview,
  type ImportAnswer,
  type ImportSession,
  isFullSession,
  type PartialPdfAnalysis,
  type PopReview,
  type ReviewAction,
  type ReviewActionInput,
  type ReviewItem,
  type ReviewSummary,
} from '../../core/contracts/projectImports.ts';
import { toPlainLine } from '../../core/contracts/toPlainText.ts';

/*
 * The functions below tell whether the current import contains a decision whose answer was lost. Each decision
 * increments the revision that it was based on.
 */

interface Decided {
  readonly expectedRevision: number;
}

export function isConnectionReviewed(
  now: ImportAnswer,
  { expectedRevision }: Decided,
  review: ConnectionReview,
): boolean {
  if (isFullSession(now) || now.reviewRevision <= expectedRevision) return false;
  const connection = now.connections.find(({ id }) => id === review.connectionId);
  if (review.decision === 'CORRECT') {
    return connection?.targetId === review.targetId && (connection.cableId ?? '') === (review.cableId ?? '');
  }
  const statuses = { CONFIRM: 'CONFIRMED', REJECT: 'REJECTED', PENDING: 'REVIEW_REQUIRED' } as const;
  return connection?.reviewStatus === statuses[review.decision];
}

export function isPopReviewed(now: ImportAnswer, { expectedRevision }: Decided, review: PopReview): boolean {
  if (revisionOfPop(now) <= expectedRevision) return false;
  return isFullSession(now) ? isReviewedInProject(now, review) : isReviewedInPart(now, review);
}

function revisionOfPop(now: ImportAnswer): number {
  return isFullSession(now) ? (now.sourceMetadata.popReviewRevision ?? 0) : now.reviewRevision;
}

function isReviewedInPart({ popNodes, popReferences = [] }: PartialPdfAnalysis, review: PopReview): boolean {
  const node = popNodes.find(({ id }) => id === review.nodeId);
  switch (review.decision) {
    case 'EDIT':
      return holdsFields(node, review);
    case 'CONFIRM':
      return node?.reviewStatus === 'CONFIRMED' && holdsFields(node, review);
    case 'REJECT':
      return node?.reviewStatus === 'REJECTED';
    case 'LINK_REFERENCE':
      return popReferences.some(
        ({ id, linkedPopNodeId }) => id === review.referenceId && linkedPopNodeId === review.nodeId,
      );
    // These decisions exist only for a full session.
    case 'CONFIRM_CABLE':
    case 'CONFIRM_EVS':
      return false;
  }
}

function isReviewedInProject({ previewModel, sourceMetadata }: ImportSession, review: PopReview): boolean {
  const pop = previewModel?.pops.find(({ key }) => key === review.nodeId);
  const isConfirmed = pop?.recognitionStatus === 'ADMIN_CONFIRMED';
  switch (review.decision) {
    case 'EDIT':
      return holdsFields(pop, review);
    case 'CONFIRM':
      return isConfirmed && holdsFields(pop, review);
    case 'REJECT':
      return !isConfirmed;
    case 'CONFIRM_CABLE':
      return sourceMetadata.reviewedAutoPopCableKeys?.includes(review.cableKey) === true;
    case 'CONFIRM_EVS':
      return sourceMetadata.reviewedAutoPopEvsKeys?.includes(review.evsKey) === true;
    case 'LINK_REFERENCE': {
      const ends = previewModel?.cables.flatMap(({ endA, endB }) => [endA.key, endB.key]) ?? [];
      return !ends.some((key) => key === review.referenceKey);
    }
  }
}

type PopFields = Pick<Extract<PopReview, { decision: 'EDIT' }>, 'designation' | 'address' | 'physicalType'>;

function holdsFields(pop: PopFields | undefined, { designation, address, physicalType }: PopFields): boolean {
  const hasAddress = address === undefined || (pop?.address ?? '') === toPlainLine(address);
  return pop?.designation === toPlainLine(designation) && pop.physicalType === physicalType && hasAddress;
}

export function isReadingReviewed(
  now: ImportAnswer,
  { expectedReviewRevision, action }: Pick<ReviewActionInput, 'expectedReviewRevision' | 'action'>,
): boolean {
  const summary = isFullSession(now) ? now.reviewSummary : undefined;
  if (!summary || (summary.reviewRevision ?? 0) <= expectedReviewRevision) return false;
  return isTaken(summary, action);
}

function isTaken(
  { items, derivedGroups, canAcceptAllDerived }: ReviewSummary,
  action: ReviewAction,
): boolean {
  switch (action.type) {
    case 'ACCEPT_DERIVED_GROUP':
      if (action.group === ALL_SAFE_DERIVED) return !canAcceptAllDerived;
      return derivedGroups.some(({ group, accepted }) => group === action.group && accepted);
    case 'ACCEPT_ALL_WARNINGS':
      return !items.some(({ canAcceptWarning }) => canAcceptWarning);
    case 'ACCEPT_WARNING':
      return items.some(({ id, status }) => id === action.warningKey && status !== 'OPEN');
    default:
      return items.some((item) => item.status === 'RESOLVED' && isAbout(item, action));
  }
}

type CorrectingAction = Exclude<ReviewAction, { type: `ACCEPT_${string}` }>;

function isAbout({ code, objectLabel, details }: ReviewItem, action: CorrectingAction): boolean {
  switch (action.type) {
    case 'RESOLVE_EVS_CONFLICT_AS_OWNER_RESERVE':
      return (
        code === 'PDF_EVS_REFERENCE_CONFLICT' &&
        details?.cableDesignation === action.cableDesignation &&
        Number(details.tubeNumber) === action.tubeNumber
      );
    case 'UPDATE_SCHACHT_ADDRESS':
      return code === 'PDF_ADDRESS_SPELLING_ANOMALY' && objectLabel === action.schachtNumber;
    case 'UPDATE_CABLE_COLOR':
      return code === 'PDF_CABLE_COLOR_MISMATCH' && objectLabel === action.cableDesignation;
    case 'UPDATE_KVZ_ACTIVE_BUNDLES':
      return code === 'PDF_KVZ_HEADER_BUNDLE_COUNT_MISMATCH' && objectLabel === action.kvzNumber;
  }
}

export function isApprovedAs(now: ImportAnswer, input: ApprovalInput): boolean {
  if (!isFullSession(now) || (now.status !== 'APPROVED' && now.status !== 'APPLIED')) return false;
  return (
    now.normalizedModelHash === input.normalizedModelHash && now.targetPlanStatus === input.targetPlanStatus
  );
}
