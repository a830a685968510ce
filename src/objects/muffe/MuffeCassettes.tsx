import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { MuffeCassettesInput, MuffeDetail } from '../../core/contracts/muffe.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import {
  MuffeCassetteChoice,
  type MuffeCassetteCount,
  readMuffeCassetteCount,
} from '../../editing/pickers/MuffeCassetteChoice.tsx';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useOptimisticChoice } from '../../editing/writing/useOptimisticChoice.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { muffePath } from './muffePath.ts';
import { muffeQuery } from './useMuffe.ts';

/**
 * Selects how many cassettes a closure has. The choice is shown immediately, until the closure has been refetched.
 */
export function MuffeCassettes({ muffe }: { readonly muffe: MuffeDetail }) {
  const write = useServerWrite('closure');
  const sent = useOptimisticChoice<{ readonly count: MuffeCassetteCount | null }>(
    write,
    muffe.cassettesVersion ?? 0,
  );

  function choose(count: MuffeCassetteCount | null) {
    sent.remember({ count });
    const path = joinPaths(muffePath(muffe), apiPath`/cassettes`);
    const body = { installedCassettes: count, version: sent.version };
    const outcome = searchChange(muffeQuery(muffe), (now) => ({
      installedCassettes: readMuffeCassetteCount(now.installedCassettes),
    }));
    write.mutate(serverWrite<MuffeCassettesInput>('PATCH', path, body, outcome));
  }

  return (
    <div>
      <MuffeCassetteChoice
        chosen={sent.choice ? sent.choice.count : readMuffeCassetteCount(muffe.installedCassettes)}
        disabled={write.isPending}
        onChoose={choose}
        state={write.isPending && <SavingNote />}
      />
      <ErrorAlert error={write.error} />
    </div>
  );
}
