import type { ApiPath } from '../../core/api/apiPath.ts';
import type { ApiRequest } from '../../core/api/createServerClient.ts';
import type { ServerSession } from '../accounts/createServerSession.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import type { VaultAccess } from '../vault/createVaultAccess.ts';
import type { RunProgress } from './runProgress.ts';

interface AskTerms {
  readonly timeoutMs?: number;
  /** The operations have just been marked, and the lease was renewed with them. */
  readonly isJustMarked?: boolean;
}

export interface RunRequests {
  /** Asks the server while the run holds the lease and the vault is open for its user. */
  readonly ask: (run: RunProgress, path: ApiPath, init?: ApiRequest, terms?: AskTerms) => Promise<unknown>;
  readonly storeConfirmations: (run: RunProgress) => Promise<void>;
}

interface Surroundings {
  readonly access: VaultAccess;
  readonly queue: OperationQueue;
  readonly serverSession: ServerSession;
}

/** What a run asks the server. While an answer is under way, the one before is stored. */
export function createRunRequests({ access, queue, serverSession }: Surroundings): RunRequests {
  async function storeConfirmations({ session, unstored }: RunProgress): Promise<void> {
    const changes = unstored.splice(0);
    if (changes.length > 0) await queue.change(session, changes, { isRepeatable: true });
  }

  return {
    ask: async (run, path, init, { timeoutMs, isJustMarked } = {}) => {
      const { session, lease } = run;
      if (!isJustMarked) await lease.renew();
      // The browser may have frozen this window for minutes since then.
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
