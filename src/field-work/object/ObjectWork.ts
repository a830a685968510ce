import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import type { LatestFieldOperation } from '../../offline/queue/findLatestIn.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';
import type { FieldWrites } from '../workspace/FieldWrite.ts';
import type { CommentScopeKey } from './commentScopes.ts';
import type { OpenWork } from './findOpenWork.ts';

/**
 * The open object as stored in the package. Queued changes are only applied in `remaining` and `cables`, and found by
 * `latest`.
 */
export interface ObjectWork extends OpenWork {
  readonly stored: StoredPackage;
  /** The object's remaining work with queued changes applied, and the cables at the object. */
  readonly remaining: ObjectRemainingWork;
  /** All cables in the package, also those that don't end at the object. */
  readonly cables: readonly PackageCable[];
  /**
   * The queued operations whose change the package doesn't contain yet, ordered by `localSequence`. Excludes
   * refused operations and those that depend on them.
   */
  readonly operations: readonly QueuedOperation[];
  readonly latest: LatestFieldOperation;
  /** The whole queue, including refused operations and those of other projects. */
  readonly queue: readonly QueuedOperation[];
  /** Finds the latest operation in `queue`, while `latest` only searches `operations`. */
  readonly recorded: LatestFieldOperation;
}

/** The props of every block in the view of an object. */
export interface BlockProps {
  readonly work: ObjectWork;
  readonly writes: FieldWrites;
  /** Whether an action of the screen is running. */
  readonly isBusy: boolean;
  /** Starts a comment about one part of the object. A stable function. */
  readonly onComment: (scope: CommentScopeKey) => void;
}
