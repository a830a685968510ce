import { useState } from 'react';
import type { User } from '../core/contracts/accounts.ts';
import { canonicalJson } from '../core/contracts/canonicalJson.ts';
import type { PhotoScopeChoice, ServerPhoto } from '../core/contracts/workPhotos.ts';
import { EmptyState } from '../core/ui/EmptyState.tsx';
import { ErrorState } from '../core/ui/ErrorState.tsx';
import { LoadingIndicator } from '../core/ui/LoadingIndicator.tsx';
import { Pagination } from '../core/ui/Pagination.tsx';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import { listPhotosBeingRemoved } from '../offline/queue/photoRemovals.ts';
import { useTexts } from '../translations/useTexts.ts';
import { LocalPhotoCard } from './LocalPhotoCard.tsx';
import { PhotoErrorMessage } from './PhotoErrorMessage.tsx';
import type { PhotoTarget } from './photoRequest.ts';
import { photoScopeLabel } from './photoScopeLabel.ts';
import { choosePhotoPolicy } from './photoSettings.ts';
import { isOpenUpload, type PhotoUpload } from './photoUploads.ts';
import { type PhotoRemoval, queuePhotoDelete } from './queuePhotoDelete.ts';
import { ServerPhotoCard } from './ServerPhotoCard.tsx';
import type { ObjectPhotos } from './useObjectPhotos.ts';

const PAGE_SIZE = 12;

interface Props {
  readonly target: PhotoTarget;
  readonly user: Pick<User, 'id' | 'role'>;
  readonly isVaultOpen: boolean;
  readonly photos: ObjectPhotos;
  readonly onOpen: (photo: ServerPhoto | PhotoUpload) => void;
}

/** Lists an object's photos: first those still on the device, then a page of those on the server. */
export function PhotoGallery({ target, user, isVaultOpen, photos, onOpen }: Props) {
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const [error, setError] = useState<unknown>();
  const { place, setPlace, queue, serverPage, context } = photos;
  const arrived = serverPage?.items ?? [];
  const policy = choosePhotoPolicy(context?.policy, undefined);
  const beingRemoved = listPhotosBeingRemoved(queue.operations);
  const uploads = queue.operations
    .filter(isOpenUpload)
    .filter(({ wire }) => !arrived.some(({ id }) => id === wire.operationId))
    .filter(({ wire }) => place.filter === '' || canonicalJson(wire.payload.scope) === place.filter);

  async function tryTo(act: () => Promise<void>, isAskedFor = false) {
    setError(undefined);
    try {
      await act();
      void layer.runSync(isAskedFor);
    } catch (failure) {
      setError(failure);
    }
  }

  function remove(removal: Pick<PhotoRemoval, 'photoId' | 'version' | 'upload'>) {
    if (!window.confirm(t('photos.removeConfirm'))) return;
    void tryTo(() => queuePhotoDelete(layer, { ...target, ...removal }));
  }

  function retry({ wire }: PhotoUpload) {
    void tryTo(() => layer.retryQueuedOperation(wire.operationId, wire.projectId), true);
  }

  return (
    <>
      <ScopeFilter
        choices={context?.scopes ?? []}
        value={place.filter}
        onChange={(filter) => setPlace({ ...place, page: 1, filter })}
      />
      <PhotoErrorMessage error={error ?? queue.error} />
      {photos.lacksContext && <p role="status">{t('photos.prepareOffline')}</p>}
      <ul className="photo-grid">
        {uploads.map((upload) => (
          <LocalPhotoCard
            key={upload.wire.operationId}
            upload={upload}
            policy={policy}
            isBeingRemoved={beingRemoved.has(upload.wire.operationId)}
            onOpen={() => onOpen(upload)}
            onCancel={() => remove({ photoId: upload.wire.operationId, version: 0, upload })}
            onRetry={() => retry(upload)}
          />
        ))}
        {arrived.map((photo) => (
          <ServerPhotoCard
            key={photo.id}
            projectId={target.projectId}
            photo={photo}
            isBeingRemoved={beingRemoved.has(photo.id)}
            onOpen={() => onOpen(photo)}
            onRemove={
              isVaultOpen && (user.role === 'ADMIN' || photo.authorId === user.id)
                ? () => remove({ photoId: photo.id, version: photo.version })
                : undefined
            }
          />
        ))}
      </ul>
      {place.filter !== '' && serverPage?.total === 0 && uploads.length === 0 && <EmptyState isNarrowed />}
      {photos.isLoading && <LoadingIndicator />}
      {photos.serverError && <ErrorState error={photos.serverError} onRetry={photos.askAgain} />}
      {serverPage && (
        <Pagination
          page={place.page}
          total={serverPage.total}
          pageSize={PAGE_SIZE}
          onPage={(page) => setPlace({ ...place, page })}
          isEmpty={arrived.length === 0 && !photos.isFormerPage}
        />
      )}
      {!photos.canAskServer && <small role="status">{t('photos.offlineHint')}</small>}
    </>
  );
}

interface ScopeFilterProps {
  readonly choices: readonly PhotoScopeChoice[];
  readonly value: string;
  readonly onChange: (filter: string) => void;
}

function ScopeFilter({ choices, value, onChange }: ScopeFilterProps) {
  const { t } = useTexts();
  if (choices.length < 2) return null;
  return (
    <label>
      {t('photos.filter')}
      <select value={value} onChange={({ target }) => onChange(target.value)}>
        <option value="">{t('photos.all')}</option>
        {choices.map(({ scope, caption }) => (
          <option key={canonicalJson(scope)} value={canonicalJson(scope)}>
            {photoScopeLabel(scope, caption)}
          </option>
        ))}
      </select>
    </label>
  );
}
