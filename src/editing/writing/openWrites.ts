import { useEffect, useSyncExternalStore } from 'react';

/** The stage of a write that is running or has failed, as long as its screen shows that. 'asking' is a preview. */
type Stage = 'saving' | 'asking' | 'failed';

const counts: Record<Stage, number> = { saving: 0, asking: 0, failed: 0 };
const listeners = new Set<() => void>();

function change(stage: Stage, by: number): void {
  counts[stage] += by;
  for (const listener of listeners) listener();
}

export function useOpenWrite(stage: Stage | undefined): void {
  useEffect(() => {
    if (!stage) return;
    change(stage, 1);
    return () => change(stage, -1);
  }, [stage]);
}

export function useHasOpenWrites(): boolean {
  return useSyncExternalStore(subscribe, () => counts.saving + counts.asking + counts.failed > 0);
}

/** Whether a write is in flight that is to be stored. Previews don't count. */
export function useIsSaving(): boolean {
  return useSyncExternalStore(subscribe, () => counts.saving > 0);
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
