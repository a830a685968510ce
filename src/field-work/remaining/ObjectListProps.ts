import type { WorkObject } from '../../core/contracts/work.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import type { ObjectRemainingWork } from '../../offline/work/remainingWork.ts';

/** What the table of a wide screen and the cards of a narrow one show alike. */
export interface ObjectListProps {
  readonly rows: readonly ObjectRemainingWork[];
  readonly projectId: string;
  /** Operations that somebody has to look at, by object id. */
  readonly attention: ReadonlyMap<string, QueuedOperation>;
  readonly linkTo: (object: WorkObject) => string;
  readonly onOpen: (object: WorkObject) => void;
}
