import { useState } from 'react';
import type { QueuedOperation } from '../offline/offlineTypes.ts';
import { LocalPhotoThumb } from './LocalPhotoThumb.tsx';
import { PhotoViewer } from './PhotoViewer.tsx';
import './photos.css';
import { isOpenUpload } from './photoUploads.ts';

/** The image of a queued photo, for the queue list. Renders nothing for operations without an accessible image. */
export function QueuedPhotoPreview({ operation }: { readonly operation: QueuedOperation }) {
  const [isOpen, setIsOpen] = useState(false);
  if (!isOpenUpload(operation) || operation.lastError === 'OFFLINE_ACCESS_REVOKED') return null;
  const { operationId, projectId } = operation.wire;
  return (
    <>
      <LocalPhotoThumb operationId={operationId} onOpen={() => setIsOpen(true)} />
      {isOpen && <PhotoViewer projectId={projectId} photo={operation} onClose={() => setIsOpen(false)} />}
    </>
  );
}
