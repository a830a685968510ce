import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import type { LatestFieldOperation } from '../../offline/queue/findLatestIn.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import type { FieldWrites } from '../workspace/FieldWrite.ts';
import type { CommentScopeKey } from './commentScopes.ts';
import type { OpenWork } from './findOpenWork.ts';

/** The open object as stored, with what the queue adds to it. */
export interface ObjectWork extends OpenWork {
  readonly stored: StoredPackage;
  /** With the queued changes laid over; its cables are those at the object. */
  readonly remaining: ObjectRemainingWork;
  /** The queued operations that the package doesn't show yet, in local order. */
  readonly operations: readonly QueuedOperation[];
  readonly latest: LatestFieldOperation;
  /** The whole queue, also what the server has refused. */
  readonly queue: readonly QueuedOperation[];
  /** Like `latest`, but in the whole queue. */
  readonly recorded: LatestFieldOperation;
}

/** What every block of the object's view gets. */
export interface BlockProps {
  readonly work: ObjectWork;
  readonly writes: FieldWrites;
  /** An action of the screen runs. */
  readonly isBusy: boolean;
  /** Begins a comment on one thing of the object. Stays the same function. */
  readonly onComment: (scope: CommentScopeKey) => void;
}
