import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { Version } from '../../core/contracts/fields.ts';
import type {
  ChecklistItemInput,
  KvzChecklistItem,
  KvzDetail,
  KvzLabelInput,
} from '../../core/contracts/kvz.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { kvzPath } from './kvzPath.ts';
import { kvzQuery } from './useKvz.ts';

/** A checklist item, or the label on the cable. */
export type Tickable = KvzChecklistItem | 'label';

export interface KvzTicks {
  /** Whether the item is checked. Includes a change that isn't saved yet. */
  readonly isTicked: (what: Tickable) => boolean;
  readonly tick: (what: Tickable, isDone: boolean) => void;
  readonly isSaving: (what: Tickable) => boolean;
  readonly isSaved: boolean;
  readonly error: unknown;
}

interface SentTick {
  readonly isDone: boolean;
  readonly isSaving: boolean;
  /** The version that the record will have when the change is stored. */
  readonly nextVersion: Version;
}

/**
 * Saves the checklist items of a cabinet. A change is shown immediately, until the cabinet has been refetched.
 * Several items can be saved at the same time, since each has a separate version.
 */
export function useKvzTicks(kvz: KvzDetail): KvzTicks {
  const write = useServerWrite('project', { isList: true });
  const [sent, setSent] = useState<Readonly<Record<string, SentTick>>>({});

  function tick(what: Tickable, isDone: boolean) {
    const id = idOf(what);
    const version = findOwn(what)?.nextVersion ?? versionOf(kvz, what);
    const keep = (isSaving: boolean) =>
      setSent((ticks) => ({ ...ticks, [id]: { isDone, isSaving, nextVersion: version + 1 } }));
    keep(true);
    write.mutate(describeTick(kvz, what, isDone, version), {
      onSuccess: () => keep(false),
      onError: () => setSent(({ [id]: _failed, ...others }) => others),
    });
  }

  /**
   * The user's own change, until the cabinet has been refetched. On a weak connection, that can be a while after
   * the save.
   */
  function findOwn(what: Tickable): SentTick | undefined {
    const own = sent[idOf(what)];
    return own && (own.isSaving || versionOf(kvz, what) < own.nextVersion) ? own : undefined;
  }

  return {
    isTicked: (what) => findOwn(what)?.isDone ?? isStoredDone(kvz, what),
    tick,
    isSaving: (what) => findOwn(what)?.isSaving ?? false,
    isSaved: write.isSuccess,
    error: write.error,
  };
}

function idOf(what: Tickable): string {
  return what === 'label' ? what : what.id;
}

function isStoredDone(kvz: KvzDetail, what: Tickable): boolean {
  return what === 'label' ? kvz.cableLabelInstalled : what.completed;
}

function versionOf(kvz: KvzDetail, what: Tickable): Version {
  return what === 'label' ? kvz.labelVersion : what.version;
}

function describeTick(kvz: KvzDetail, what: Tickable, isDone: boolean, version: Version) {
  if (what === 'label') {
    const path = joinPaths(kvzPath(kvz), apiPath`/label`);
    const input = { cableLabelInstalled: isDone, version };
    return serverWrite<KvzLabelInput>('PATCH', path, input, searchChange(kvzQuery(kvz)));
  }
  const path = joinPaths(kvzPath(kvz), apiPath`/checklist/${what.item.code}`);
  const outcome = searchChange(kvzQuery(kvz), ({ checklist }) => checklist.find(({ id }) => id === what.id));
  return serverWrite<ChecklistItemInput>('PATCH', path, { completed: isDone, version }, outcome);
}
