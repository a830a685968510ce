import type { ApiPath } from '../../core/api/apiPath.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import type { OperationWire } from '../../core/contracts/operations.ts';
import { syncErrorCode } from '../offlineError.ts';
import type { QueuedOperation, VaultSession } from '../offlineTypes.ts';
import type { ItemChange } from '../queue/createOperationQueue.ts';
import type { SyncLease } from './createSyncLease.ts';

export interface AskTerms {
  readonly timeoutMs?: number;
  /** The operations have just been marked, and the lease was renewed with them. */
  readonly isJustMarked?: boolean;
}

/** What one run knows and has done so far. */
export interface RunProgress {
  readonly session: VaultSession;
  readonly lease: SyncLease;
  /** Sends a request while this run holds the lease and the vault is open for its user. */
  readonly ask: (path: ApiPath, init?: ApiRequest, terms?: AskTerms) => Promise<unknown>;
  /** Projects that take operations in this run. */
  readonly reachable: Set<string>;
  /** Asks anew whether the project does. */
  readonly checkProject: (projectId: string) => Promise<void>;
  /** Adds to `appliedIds` those of the operations that the server has. */
  readonly findApplied: (projectId: string, operationIds: readonly string[]) => Promise<void>;
  readonly triedIds: Set<string>;
  /** Operations whose drum has been compared with the server's. */
  readonly checkedIds: Set<string>;
  /** What the server confirmed, in that order. */
  readonly delivered: Map<string, OperationWire>;
  /** Of all operations, also of those that aren't in this queue, the ones that the server is known to have applied. */
  readonly appliedIds: Set<string>;
  /** Confirmations that are stored while the next answer is under way. */
  readonly unstored: ItemChange[];
  /** The line is too weak for photos; other operations still get through. */
  holdsPhotos: boolean;
  /** Nothing can be noted, so that only this run knows what it has tried. */
  isDiskFull: boolean;
  /** What kept something from being delivered, though the run went on. */
  failure?: string;
}

/** The rest of the project waits for the next run. */
export function leaveOut(run: RunProgress, batch: readonly QueuedOperation[], failure: unknown): void {
  for (const { wire } of batch) run.reachable.delete(wire.projectId);
  run.failure ??= syncErrorCode(failure);
}
