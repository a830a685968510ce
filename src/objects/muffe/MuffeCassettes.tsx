import { useRef, useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { MuffeCassettesInput, MuffeDetail } from '../../core/contracts/muffe.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import {
  MuffeCassetteChoice,
  type MuffeCassetteCount,
  readMuffeCassetteCount,
} from '../../editing/MuffeCassetteChoice.tsx';
import { SavingNote } from '../../editing/SavingNote.tsx';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { muffePath } from './muffePath.ts';
import { muffeQuery } from './useMuffe.ts';

/** Which size of closure is built in. The choice shows at once and holds until the server's state is back. */
export function MuffeCassettes({ muffe }: { readonly muffe: MuffeDetail }) {
  const write = useServerWrite('closure');
  const [pending, setPending] = useState<{ readonly count: MuffeCassetteCount | null }>();
  const content = useRef<HTMLDivElement>(null);
  const isBusy = pending !== undefined;
  useReturningFocus(content, isBusy);

  function choose(count: MuffeCassetteCount | null) {
    setPending({ count });
    const path = joinPaths(muffePath(muffe), apiPath`/cassettes`);
    const body = { installedCassettes: count, version: muffe.cassettesVersion ?? 0 };
    const outcome = searchChange(muffeQuery(muffe), (now) => ({
      installedCassettes: readMuffeCassetteCount(now.installedCassettes),
    }));
    write.mutate(serverWrite<MuffeCassettesInput>('PATCH', path, body, outcome), {
      onSettled: () => setPending(undefined),
    });
  }

  return (
    <div ref={content}>
      <MuffeCassetteChoice
        chosen={pending ? pending.count : readMuffeCassetteCount(muffe.installedCassettes)}
        disabled={isBusy}
        onChoose={choose}
        state={isBusy && <SavingNote />}
      />
      <ErrorAlert error={write.error} />
    </div>
  );
}
