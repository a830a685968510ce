import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type {
  ChecklistItemInput,
  KvzChecklistItem,
  KvzDetail,
  KvzLabelInput,
} from '../../core/contracts/kvz.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { kvzPath } from './kvzPath.ts';
import { kvzQuery } from './useKvz.ts';

/** An entry of the checklist, or the label at the cable. */
export type Tickable = KvzChecklistItem | 'label';

export interface KvzTicks {
  /** As it is stored, or as it was just ticked. */
  readonly isTicked: (what: Tickable) => boolean;
  readonly tick: (what: Tickable, isDone: boolean) => void;
  readonly isSaving: (what: Tickable) => boolean;
  readonly isSaved: boolean;
  readonly error: unknown;
}

/**
 * Ticks at a cabinet. Each shows at once and holds until the server's state is back; meanwhile the others can be ticked,
 * each of which has a version of its own.
 */
export function useKvzTicks(kvz: KvzDetail): KvzTicks {
  const write = useServerWrite('project');
  const [pending, setPending] = useState<Readonly<Record<string, boolean>>>({});

  function tick(what: Tickable, isDone: boolean) {
    const id = idOf(what);
    setPending((ticks) => ({ ...ticks, [id]: isDone }));
    write.mutate(describeTick(kvz, what, isDone), {
      onSettled: () => setPending(({ [id]: _ended, ...others }) => others),
    });
  }

  return {
    isTicked: (what) => pending[idOf(what)] ?? isStoredDone(kvz, what),
    tick,
    isSaving: (what) => idOf(what) in pending,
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

function describeTick(kvz: KvzDetail, what: Tickable, isDone: boolean) {
  if (what === 'label') {
    const path = joinPaths(kvzPath(kvz), apiPath`/label`);
    const input = { cableLabelInstalled: isDone, version: kvz.labelVersion };
    return serverWrite<KvzLabelInput>('PATCH', path, input, searchChange(kvzQuery(kvz)));
  }
  const path = joinPaths(kvzPath(kvz), apiPath`/checklist/${what.item.code}`);
  const outcome = searchChange(kvzQuery(kvz), ({ checklist }) => checklist.find(({ id }) => id === what.id));
  return serverWrite<ChecklistItemInput>(
    'PATCH',
    path,
    { completed: isDone, version: what.version },
    outcome,
  );
}
