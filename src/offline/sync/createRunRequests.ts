import type { ApiPath } from '../../core/api/apiPath.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { RunProgress } from './runProgress.ts';

interface AskTerms {
  readonly timeoutMs?: number;
  /** Whether the operations have just been marked as in flight, which also renewed the lease. */
  readonly isJustMarked?: boolean;
}

export interface RunRequests {
  /** Sends a request. Throws if the run has lost its lease, or if the vault is no longer open for its user. */
  readonly ask: (run: RunProgress, path: ApiPath, init?: ApiRequest, terms?: AskTerms) => Promise<unknown>;
  readonly storeConfirmations: (run: RunProgress) => Promise<void>;
}

interface Dependencies {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly serverSession: ServerSession;
}

/** The requests of a run. While one is in flight, the confirmations from the previous answer are stored. */
export function createRunRequests({ access, queue, serverSession }: Dependencies): RunRequests {
  async function storeConfirmations({ session, unstored }: RunProgress): Promise<void> {
    const changes = unstored.splice(0);
    if (changes.length > 0) await queue.change(session, changes, { isRepeatable: true });
  }

  return {
    ask: async (run, path, init, { timeoutMs, isJustMarked } = {}) => {
      const { session, lease } = run;
      if (!isJustMarked) await lease.renew();
      // The browser may have frozen this window for minutes in the meantime.
      while (lease.hasRunOut()) await lease.renew();
      access.assertVaultKey(session);
      const answering = serverSession.fetchWithTimeout(path, init, timeoutMs);
      await Promise.allSettled([answering, storeConfirmations(run)]);
      access.assertVaultKey(session);
      return await answering;
    },
    storeConfirmations,
  };
}
