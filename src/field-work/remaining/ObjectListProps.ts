import type { WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';

/** The props shared by the table for wide screens and the cards for narrow ones. */
export interface ObjectListProps {
  readonly rows: readonly ObjectRemainingWork[];
  readonly projectId: string;
  /** For each object id, an operation that needs attention. */
  readonly attention: ReadonlyMap<string, QueuedOperation>;
  readonly linkTo: (object: WorkObject) => string;
  readonly onOpen: (object: WorkObject) => void;
}
