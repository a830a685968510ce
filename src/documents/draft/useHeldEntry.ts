import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import { type DraftPlace, entryQuery } from './importEntries.ts';

export type HeldEntry = ReturnType<typeof useHeldEntry>;

/**
 * Returns the current state of the entry in the editor, or null for a new one until its first save. The entry is
 * fetched separately, so that its version is up to date whichever list it was opened in.
 */
export function useHeldEntry(place: DraftPlace, entry: ImportEntry | null) {
  const cache = useQueryClient();
  const [createdId, setCreatedId] = useState<string>();
  const id = entry?.id ?? createdId;
  const query = useQuery({ ...entryQuery(place, id ?? 'new'), enabled: id !== undefined });
  const held = query.data ?? entry;

  /** Caches the answer of a write, so that the entry is up to date even if it can't be refetched. */
  function take(answer: ImportEntry) {
    const { queryKey } = entryQuery(place, answer.id);
    cache.setQueryData<ImportEntry>(queryKey, (known) =>
      known && known.version >= answer.version ? known : answer,
    );
    setCreatedId(answer.id);
  }

  return {
    entry: held,
    take,
    /**
     * The answer to a comparison may lack the linked object and the regions. Both are unchanged, so the known ones
     * are kept.
     */
    takeCompared(compared: ImportEntry) {
      const { existingOrigin, regions } = held ?? compared;
      take({ ...compared, existingOrigin, regions });
    },
    /** Returns the cached entry, which is up to date once a write has ended. */
    readLatest: (entryId: string) => cache.getQueryData(entryQuery(place, entryId).queryKey),
  };
}
