import { type ReactNode, useState } from 'react';
import { useLocation } from 'react-router';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { useDraftState } from '../../editing/forms/useDraftState.ts';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import type { OfflineIdentity } from '../../offline/offlineTypes.ts';
import { describeExpiry } from '../../offline/packages/describeExpiry.ts';
import { isExpiredCopy } from '../../offline/packages/isExpiredCopy.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CablePlaces } from '../object/CablePlaces.tsx';
import type { WorkIds } from '../object/findOpenWork.ts';
import type { BlockProps, ObjectWork } from '../object/ObjectWork.ts';
import { useObjectWork } from '../object/useObjectWork.ts';
import { WaitingWorkLink } from '../remaining/WaitingWorkLink.tsx';
import { SteadyView } from './SteadyView.tsx';
import type { FieldActions } from './useFieldActions.ts';
import type { FieldDevice } from './useFieldDevice.ts';
import { useFieldWrites } from './useFieldWrites.ts';

export interface OpenProps {
  readonly identity: OfflineIdentity;
  readonly device: FieldDevice;
  readonly actions: FieldActions;
}

interface Props extends Omit<OpenProps, 'identity'> {
  readonly projectId: string | undefined;
  readonly ids: WorkIds;
  readonly missingText: string;
  readonly children: (props: Omit<BlockProps, 'onComment'>) => ReactNode;
}

/** Opens the work at an object of a stored project, or says why that isn't possible. */
export function OpenWorkspace({ device, actions, projectId, ids, missingText, children }: Props) {
  const { t } = useTexts();
  const { packages, operations, isRead, errorCode } = device;
  const stored = packages.find(({ project }) => project.id === projectId);
  const isDeleted = Boolean(stored?.deleted);
  // If a colleague deletes the project, a photo that has just been taken must stay on the screen.
  const { pathname } = useLocation();
  const isClosed = useHeldWhileDirty(isDeleted, pathname);
  const isOpen = stored && !isClosed && !stored.revoked;
  const { cableId, objectId } = ids;
  // Stored as a draft, so that the chosen end is restored together with a comment that was begun there.
  const [placeId, setPlaceId] = useDraftState(`cable-place:${cableId} ${objectId}`, () => objectId);
  const place = { ...ids, objectId: placeId };
  // The office may remove the work, for example with a new splice plan, or move the cable to another cabinet. What the
  // crew has begun must stay, and still belongs to the same object.
  const begunWith = useHeldWhileDirty(stored, [projectId, ...Object.values(ids)].join());
  const present = useObjectWork(isOpen ? stored : undefined, operations, place, begunWith);
  const removed = useObjectWork(present ? undefined : begunWith, operations, place, begunWith);
  const work = present ?? removed;
  const writes = useFieldWrites(stored, actions.runFieldWrite, begunWith);
  const blocked = isDeleted && <p role="alert">{t('trash.offlineBlocked')}</p>;
  if (isClosed) return blocked;
  if (!work && !isRead && errorCode === undefined) return <LoadingState />;
  if (!work) return <p role="alert">{missingText}</p>;
  return (
    <>
      {blocked}
      {stored && isExpiredCopy(stored) && (
        <p role="status" className="work-warning">
          {describeExpiry(stored)}
        </p>
      )}
      <CablePlaces {...work} onChoose={setPlaceId} />
      <SteadyView basis={stored}>{children({ work, writes, isBusy: actions.isBusy })}</SteadyView>
      <WorkAtFormerPlaces key={cableId} {...work} />
    </>
  );
}

/**
 * Links to undelivered entries at the object where the cable ended when the page was opened. Once the office has moved
 * the cable, the page shows the photos and comments of another object.
 */
function WorkAtFormerPlaces({ places, queue }: ObjectWork) {
  const [former] = useState(places);
  const isAmong = (all: typeof places, objectId: string) => all.some(({ id }) => id === objectId);
  const left = queue.filter(
    ({ wire: { objectId } }) => isAmong(former, objectId) && !isAmong(places, objectId),
  );
  return <WaitingWorkLink operations={left} />;
}
