import { useState } from 'react';
import type { ActivityEntry } from '../../core/contracts/history.ts';
import { nameListedRecord } from '../../core/display/nameListedRecord.ts';

interface Log {
  readonly data: { readonly items: readonly ActivityEntry[] } | undefined;
  readonly isPlaceholderData: boolean;
}

/**
 * What the people and objects of the log are called, by their ids. A log about one thing names it too, where the thing is
 * shown on the page of another record.
 */
export function useSeenNames({ data, isPlaceholderData }: Log, entityId = ''): ReadonlyMap<string, string> {
  const [names, setNames] = useState<ReadonlyMap<string, string>>(new Map());
  const entries = data?.items ?? [];
  const seen = entries.flatMap(({ actor, object }) => [
    [actor.id, actor.name] as const,
    [object.id, nameListedRecord(object.kind, object.label, '')] as const,
  ]);
  const [first] = entries;
  if (first && entityId !== '' && !isPlaceholderData)
    seen.push([entityId, nameListedRecord(first.object.kind, first.object.label, '')]);
  // Older entries may tell of what this one has replaced.
  const added = seen.filter(([id, name]) => name !== '' && !names.has(id)).reverse();
  if (added.length > 0) setNames(new Map([...added, ...names]));
  return names;
}
