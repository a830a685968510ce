import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type {
  ChecklistItemInput,
  KvzChecklistItem,
  KvzDetail,
  KvzLabelInput,
} from '../../core/contracts/kvz.ts';
import { useServerWrite } from '../../editing/useServerWrite.ts';
import { kvzPath } from './kvzPath.ts';

/** An entry of the checklist, or the label at the cable. */
export type Tickable = KvzChecklistItem | 'label';

export interface KvzTicks {
  /** As it is stored, or as it was just ticked. */
  readonly isTicked: (what: Tickable) => boolean;
  readonly tick: (what: Tickable, isDone: boolean) => void;
  readonly isBusy: boolean;
  readonly isSaved: boolean;
  readonly error: unknown;
}

/** Ticks at a cabinet, one after the other; each shows at once and holds until the server's state is back. */
export function useKvzTicks(kvz: KvzDetail): KvzTicks {
  const write = useServerWrite('project');
  const [pending, setPending] = useState<{ readonly id: string; readonly isDone: boolean }>();

  function tick(what: Tickable, isDone: boolean) {
    setPending({ id: idOf(what), isDone });
    write.mutate(describeTick(kvz, what, isDone), { onSettled: () => setPending(undefined) });
  }

  return {
    isTicked: (what) => (pending?.id === idOf(what) ? pending.isDone : isStoredDone(kvz, what)),
    tick,
    isBusy: pending !== undefined,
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
    const { labelVersion: version } = kvz;
    return serverWrite<KvzLabelInput>('PATCH', path, { cableLabelInstalled: isDone, version });
  }
  const path = joinPaths(kvzPath(kvz), apiPath`/checklist/${what.item.code}`);
  return serverWrite<ChecklistItemInput>('PATCH', path, { completed: isDone, version: what.version });
}
