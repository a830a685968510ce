import { memo, useCallback, useState } from 'react';
import { useLocation } from 'react-router';
import type { MapModel } from '../../core/contracts/mapModel.ts';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useInfiniteScroll } from '../../core/ui/useInfiniteScroll.ts';
import { useRetainedIds } from '../../core/ui/useRetainedIds.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useEmptyText } from '../PartialProjectContext.ts';
import { findMapObjects, type MapFilter } from './findMapObjects.ts';
import { MapObjectCard } from './MapObjectCard.tsx';

interface Props {
  readonly map: MapModel;
  readonly filter: MapFilter;
  readonly search: string;
  /** Whether the device's position can be saved for an object. */
  readonly canMeasure: boolean;
  /** Whether coordinates can be typed. */
  readonly canPlace: boolean;
}

/**
 * The objects that match the filter and the search. An object that stops matching, for example because it got
 * coordinates, stays in the list until the filter or the search changes.
 */
export const MapObjectList = memo(function MapObjectList(props: Props) {
  const { map, filter, search, canMeasure, canPlace } = props;
  const { t } = useTexts();
  const emptyText = useEmptyText('projectMap.empty');
  const list = `${filter} ${search}`;
  const found = findMapObjects(map.objects, filter, search);
  const retainedIds = useRetainedIds(
    found.map(({ id }) => id),
    list,
  );
  const [count, watchEnd] = useInfiniteScroll(list, useLocation().key);
  const [typedId, setTypedId] = useState<string>();
  const { report, askBefore } = useGuardedPart();
  const open = useCallback((id?: string) => askBefore(() => setTypedId(id)), [askBefore]);
  const close = useCallback(() => setTypedId(undefined), []);

  // The object whose coordinates are being typed stays visible, whatever the filter and the search.
  const kept = map.objects.filter(({ id }) => retainedIds.has(id) || id === typedId);
  const shown = kept.filter(({ id }, index) => index < count || id === typedId);

  if (kept.length === 0) return <EmptyState title={t(emptyText)} />;
  return (
    <DirtyFlagContext value={report}>
      <div className="card-grid map-objects">
        {shown.map((object) => (
          <MapObjectCard
            key={object.id}
            projectId={map.project.id}
            object={object}
            canMeasure={canMeasure}
            canPlace={canPlace}
            isTyping={object.id === typedId}
            onType={open}
            onTyped={close}
          />
        ))}
      </div>
      {shown.length < kept.length && <div ref={watchEnd} />}
    </DirtyFlagContext>
  );
});
