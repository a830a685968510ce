import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import { type DraftPlace, entryQuery } from './importEntries.ts';

export type HeldEntry = ReturnType<typeof useHeldEntry>;

/**
 * The entry that an editor is about, as it is now. A new one is there from its first save on. It is read by itself, so that
 * the current version is known wherever it stands.
 */
export function useHeldEntry(place: DraftPlace, entry: ImportEntry | null) {
  const cache = useQueryClient();
  const [createdId, setCreatedId] = useState<string>();
  const id = entry?.id ?? createdId;
  const query = useQuery({ ...entryQuery(place, id ?? 'new'), enabled: id !== undefined });
  const held = query.data ?? entry;

  /** The answer of a write is newer than what was read before it, also when nothing can be read after it. */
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
    /** A comparison doesn't change what an entry points to, and needn't tell it. */
    takeCompared(compared: ImportEntry) {
      const { existingOrigin, regions } = held ?? compared;
      take({ ...compared, existingOrigin, regions });
    },
    /** As it is once a write has ended. */
    readLatest: (entryId: string) => cache.getQueryData(entryQuery(place, entryId).queryKey),
  };
}
