import { Camera, ChevronDown, ChevronUp } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { User } from '../core/contracts/accounts.ts';
import type { PhotoScope } from '../core/contracts/photos.ts';
import type { ServerPhoto } from '../core/contracts/workPhotos.ts';
import { useFocusWhenLost } from '../core/ui/useFocusWhenLost.ts';
import { useLayerState } from '../offline/hooks/useLayerState.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import { useTexts } from '../translations/useTexts.ts';
import { PhotoDraft } from './PhotoDraft.tsx';
import { PhotoGallery } from './PhotoGallery.tsx';
import { PhotoVaultGate } from './PhotoVaultGate.tsx';
import { PhotoViewer } from './PhotoViewer.tsx';
import type { OfflinePhotoContext } from './packagePhotoContext.ts';
import type { PhotoTarget } from './photoRequest.ts';
import './photos.css';
import type { PhotoUpload } from './photoUploads.ts';
import { useObjectPhotos } from './useObjectPhotos.ts';
import { usePhotoDrafts } from './usePhotoDrafts.ts';
import { usePhotoRequests } from './usePhotoRequests.ts';

interface Props extends PhotoTarget {
  readonly user: Pick<User, 'id' | 'role'>;
  /** The object's data from its offline package, on screens that show the device's data. */
  readonly offlineContext?: OfflinePhotoContext;
  /** The subject that is selected first: the work that the screen is about. */
  readonly initialScope?: PhotoScope;
  readonly defaultExpanded?: boolean;
  /** Whether to hide the section until the user takes a photo with a button elsewhere on the screen. */
  readonly hiddenUntilPhotoAdd?: boolean;
  /** Id of what the page is about, if the user can switch between several objects there. */
  readonly pageId?: string;
}

/** Shows an object's photos, on the server and still on the device, and lets the user add one. */
export function PhotoSection(props: Props) {
  const { projectId, objectId, kind, user, offlineContext, initialScope } = props;
  const target: PhotoTarget = { projectId, objectId, kind };
  const { t } = useTexts();
  const layer = useOfflineLayer();
  const section = useRef<HTMLElement>(null);
  const { draft, drafts } = usePhotoDrafts(props.pageId ?? objectId);
  // A draft can be older than the section, since it is kept while the user signs in again.
  const [wasAskedFor, setWasAskedFor] = useState(draft !== undefined);
  const [chosenExpansion, setIsExpanded] = useState(draft ? true : undefined);
  const isExpanded = chosenExpansion ?? props.defaultExpanded ?? false;
  const [opened, setOpened] = useState<ServerPhoto | PhotoUpload>();
  const photos = useObjectPhotos(target, { userId: user.id, isExpanded, offlineContext, initialScope });
  const { context, queue } = photos;

  const isVaultOpen = useVaultOpen(user.id, () => setOpened(undefined));
  useEffect(() => layer.startSyncScheduler(), [layer]);

  usePhotoRequests(target, (request) => {
    const { key, selection } = request;
    drafts.replace({ key, work: request, selection }, () => {
      setWasAskedFor(true);
      setIsExpanded(true);
    });
  });
  const draftKey = draft?.key;
  const adding = useRef<HTMLButtonElement>(null);
  useFocusWhenLost(adding, draftKey ?? '');
  const isRequested = draft?.work !== undefined;
  useEffect(() => {
    if (draftKey === undefined) return;
    if (isRequested) section.current?.focus({ preventScroll: true });
    section.current?.scrollIntoView({ behavior: 'smooth' });
  }, [draftKey, isRequested]);

  if (photos.isDenied) {
    return (
      <section className="panel work-photos" id={`photos-${objectId}`}>
        <h2>{t('photos.title')}</h2>
        <p role="alert">{t('photos.accessDenied')}</p>
      </section>
    );
  }
  if (props.hiddenUntilPhotoAdd && !wasAskedFor) return null;
  return (
    <section ref={section} className="panel work-photos" id={`photos-${objectId}`} tabIndex={-1}>
      <div className="heading">
        <h2>{t('photos.title')}</h2>
        <button
          type="button"
          aria-expanded={isExpanded}
          onClick={() => drafts.replace(undefined, () => setIsExpanded(!isExpanded))}
        >
          {isExpanded ? <ChevronUp size={20} aria-hidden /> : <ChevronDown size={20} aria-hidden />}
          {t(isExpanded ? 'photos.hide' : 'photos.show')}
        </button>
      </div>
      {isExpanded && (
        <>
          {!isVaultOpen && <PhotoVaultGate userId={user.id} />}
          {isVaultOpen && context && (
            <button
              ref={adding}
              type="button"
              className={draft ? undefined : 'primary'}
              aria-expanded={draft !== undefined}
              onClick={() => drafts.replace(draft ? undefined : { key: crypto.randomUUID() })}
            >
              <Camera size={20} aria-hidden />
              {t('photos.add')}
            </button>
          )}
          {isVaultOpen && context && draft && (
            <PhotoDraft
              key={draft.key}
              draft={draft}
              drafts={drafts}
              target={target}
              userId={user.id}
              context={context}
              initialScope={initialScope}
            />
          )}
          {context?.hasMoreAssignments && <small>{t('photos.moreAssignments')}</small>}
          {queue.isSpaceLow && (
            <p role="status" className="work-warning">
              {t('photos.errors.OFFLINE_QUOTA')}
            </p>
          )}
          <PhotoGallery
            target={target}
            user={user}
            isVaultOpen={isVaultOpen}
            photos={photos}
            onOpen={setOpened}
          />
          {opened && (
            <PhotoViewer projectId={projectId} photo={opened} onClose={() => setOpened(undefined)} />
          )}
        </>
      )}
    </section>
  );
}

/** Whether this user's vault is open. `onClosed` is called when it closes. */
function useVaultOpen(userId: string, onClosed: () => void): boolean {
  const isOpen = useLayerState((layer) => layer.getVaultUserId()) === userId;
  const close = useEffectEvent(onClosed);
  useEffect(() => {
    if (!isOpen) close();
  }, [isOpen]);
  return isOpen;
}
