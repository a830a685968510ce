import { useEffect, useEffectEvent } from 'react';
import type { EditMode } from './editForm.ts';
import type { EditedObject } from './editObject.ts';

declare global {
  interface WindowEventMap {
    /** Opens the edit dialog of an object. `key` consists of the object's kind, "/" and its id. */
    'nrv:edit': CustomEvent<{ readonly key: string; readonly mode?: EditMode }>;
  }
}

/** Calls `onRequest` when a button elsewhere on the page requests the edit dialog of this object. */
export function useEditRequests({ kind, id }: EditedObject, onRequest: (mode: EditMode) => void): void {
  const hear = useEffectEvent(({ detail }: WindowEventMap['nrv:edit']) => {
    if (detail.key === `${kind}/${id}`) onRequest(detail.mode ?? 'technical');
  });
  useEffect(() => {
    const listener = (event: WindowEventMap['nrv:edit']) => hear(event);
    window.addEventListener('nrv:edit', listener);
    return () => window.removeEventListener('nrv:edit', listener);
  }, []);
}
