import { useMemo, useState } from 'react';
import type { ActivityEntry, ObjectReference } from '../../core/contracts/history.ts';
import type { KnownCable } from '../../core/display/cableTwins.ts';
import { nameListedRecord } from '../../core/display/nameListedRecord.ts';

interface Log {
  readonly data: { readonly items: readonly ActivityEntry[] } | undefined;
  readonly isPlaceholderData: boolean;
}

type Seen = Pick<ObjectReference, 'kind' | 'id' | 'label'>;

/**
 * Collects the names of the people and objects in the log, by id. `entityId` is the object by which the log is
 * filtered. If it is only a part of a record, it gets that record's name. `cables` are all cables of the project.
 */
export function useSeenNames(
  { data, isPlaceholderData }: Log,
  cables: readonly KnownCable[],
  entityId = '',
): ReadonlyMap<string, string> {
  const [records, setRecords] = useState<ReadonlyMap<string, Seen>>(new Map());
  const entries = data?.items ?? [];
  const seen = entries.flatMap(({ actor, object }): [string, Seen][] => [
    [actor.id, { kind: '', id: actor.id, label: actor.name }],
    [object.id, object],
  ]);
  const [first] = entries;
  if (first && entityId !== '' && !isPlaceholderData) seen.push([entityId, first.object]);
  // Reversed, so that the newest entry wins: older ones may name a record that has been replaced since.
  const added = seen.filter(([id, { label }]) => label !== '' && !records.has(id)).reverse();
  if (added.length > 0) setRecords(new Map([...added, ...records]));
  return useMemo(() => {
    const names = [...records].map(([id, record]) => [id, nameListedRecord(record, '', cables)] as const);
    return new Map(names.filter(([, name]) => name !== ''));
  }, [records, cables]);
}
