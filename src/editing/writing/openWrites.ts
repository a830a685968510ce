import { useEffect, useSyncExternalStore } from 'react';

/** What a write on the page is at: its screen has yet to tell what became of it. */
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

/** Whether something is on its way to the server that is to be stored there. */
export function useIsSaving(): boolean {
  return useSyncExternalStore(subscribe, () => counts.saving > 0);
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
