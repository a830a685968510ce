import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { EntryReviewInput, ImportEntry } from '../../core/contracts/importEntries.ts';
import { useKeptInput } from '../../editing/forms/useKeptInput.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { type DraftPlace, entryPath, entryQuery } from './importEntries.ts';

type Decision =
  { readonly status: 'CONFIRMED'; readonly comparisonToken: string } | { readonly status: 'REJECTED' };

export type EntryReview = ReturnType<typeof useEntryReview>;

/**
 * Confirms or rejects an entry with a reason. `onDecided` is skipped if the user has typed another reason since.
 */
export function useEntryReview(place: DraftPlace, entry: ImportEntry | null, onDecided: () => void) {
  const write = useServerWrite('document');
  const [reason, setReason, forgetSent, forgetReason] = useKeptInput(
    `import-entry-reason:${place.revisionId}/${entry?.id ?? 'new'}`,
    () => '',
    Boolean,
  );

  function decide({ id, version }: ImportEntry, decision: Decision) {
    const versionOf = entryPath(place, id);
    const path = joinPaths(versionOf, apiPath`/review`);
    const body = { version, reason, ...decision };
    const search = searchChange(
      entryQuery(place, id),
      (now) => now.status === decision.status && now.version > version,
    );
    write.mutate(serverWrite<EntryReviewInput>('POST', path, body, search, { versionOf }), {
      onStored: forgetSent,
      onSuccess: onDecided,
    });
  }

  return {
    reason,
    setReason,
    forgetReason,
    decide,
    isPending: write.isPending,
    error: write.error,
    forgetFailure: write.reset,
  };
}
