import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { LONG_REQUEST_TIMEOUT_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import { EntryComparison, type ImportEntry } from '../../core/contracts/importEntries.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { isStaleWrite } from '../../editing/forms/useVersionedForm.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { type DraftPlace, entryPath } from './importEntries.ts';
import type { HeldEntry } from './useHeldEntry.ts';

/** Looks for existing objects that may be the same as the one that an entry proposes. */
export function useEntryComparison(place: DraftPlace, { entry, takeCompared, readLatest }: HeldEntry) {
  const write = useServerWrite('document');
  const [compared, setCompared] = useState<EntryComparison>();

  function compare({ id, version }: ImportEntry) {
    const versionOf = entryPath(place, id);
    const path = joinPaths(versionOf, apiPath`/compare`);
    const options = { timeoutMs: LONG_REQUEST_TIMEOUT_MS, versionOf, changesNothing: true };
    write.mutate(serverWrite<VersionInput>('POST', path, { version }, 'repeatable', options), {
      onSuccess(answer) {
        const result = readAnswer(EntryComparison, answer);
        takeCompared(result.entry);
        setCompared(result);
      },
      onError(error) {
        // Since a comparison decides nothing, it is simply repeated with the entry as a colleague has changed it.
        const now = readLatest(id);
        if (isStaleWrite(error) && now && now.version !== version) compare(now);
      },
    });
  }

  return {
    /** Undefined if the entry has changed since the comparison. */
    comparison: compared?.entry.version === entry?.version ? compared?.comparison : undefined,
    compare,
    isPending: write.isPending,
    error: write.error,
  };
}
