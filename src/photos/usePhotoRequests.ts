import { useEffect, useEffectEvent } from 'react';
import type { PhotoRequest, PhotoTarget } from './photoRequest.ts';

/** Listens to the photo buttons of one object. */
export function usePhotoRequests(
  { projectId, objectId, kind }: PhotoTarget,
  onRequest: (request: PhotoRequest) => void,
): void {
  const hear = useEffectEvent((event: WindowEventMap['nrv:photo-add']) => {
    const { detail } = event;
    const isMeant = detail.projectId === projectId && detail.objectId === objectId && detail.kind === kind;
    if (!isMeant) return;
    event.preventDefault();
    onRequest(detail);
  });
  useEffect(() => {
    const listener = (event: WindowEventMap['nrv:photo-add']) => hear(event);
    window.addEventListener('nrv:photo-add', listener);
    return () => window.removeEventListener('nrv:photo-add', listener);
  }, []);
}
