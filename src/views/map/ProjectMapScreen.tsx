import { useDeferredValue, useMemo } from 'react';
import { useLocation, useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { nameProjectStatus } from '../../core/display/nameState.ts';
import { DebouncedSearchField } from '../../core/ui/DebouncedSearchField.tsx';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { useSearchParamState } from '../../core/ui/useSearchParamState.ts';
import { useHeldWhileDirty } from '../../editing/forms/useHeldWhileDirty.ts';
import { useMissingText } from '../../offline/hooks/useMissingText.ts';
import { OfflineDataContext, useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { PartialProjectContext } from '../PartialProjectContext.ts';
import type { MapFilter } from './findMapObjects.ts';
import { MapActions } from './MapActions.tsx';
import { MapObjectList } from './MapObjectList.tsx';
import { useProjectMap } from './useProjectMap.ts';
import './map.css';

interface Props {
  readonly user: Pick<User, 'role'>;
}

/**
 * Lists the objects of a project with their coordinates. If the connection is lost while there is unsaved input,
 * the screen only switches to the device's data once that has been saved or discarded.
 */
export function ProjectMapScreen({ user }: Props) {
  const offline = useOfflineData();
  const { pathname } = useLocation();
  const localOnly = useHeldWhileDirty(offline.localOnly, pathname);
  const held = useMemo(() => ({ ...offline, localOnly }), [offline, localOnly]);
  return (
    <OfflineDataContext value={held}>
      <ProjectMap user={user} />
    </OfflineDataContext>
  );
}

function ProjectMap({ user }: Props) {
  const { t } = useTexts();
  const { id: projectId = '' } = useParams();
  const { localOnly } = useOfflineData();
  const missingText = useMissingText(projectId);
  const { map, query, wholeCount } = useProjectMap(projectId);
  const [askedFilter, setFilter] = useSearchParamState('filter');
  const [search, setSearch] = useSearchParamState('search');
  // Deferred, so that typing stays responsive while the list is filtered.
  const sought = useDeferredValue(search);

  if (!map && localOnly && !query.isPending) {
    return (
      <>
        <LocalDataBanner />
        <EmptyState title={missingText} />
      </>
    );
  }
  if (!map) return <QueryState query={query} />;

  const { project, counts } = map;
  const part =
    wholeCount === undefined
      ? undefined
      : t('deviceOffline.loadedObjects', { loaded: counts.totalObjects, total: wholeCount });
  const canPlace = user.role === 'ADMIN' && !localOnly;
  const filters = [
    { value: 'ALL', label: `${t('projectMap.filterAll')} (${counts.totalObjects})` },
    { value: 'Pop', label: t('projectMap.filterPop') },
    { value: 'Muffe', label: t('projectMap.filterMuffe') },
    { value: 'Kvz', label: t('projectMap.filterKvz') },
    { value: 'MISSING', label: `${t('projectMap.filterMissing')} (${counts.missingCoordinatesObjects})` },
  ] as const;
  const filter: MapFilter = filters.find(({ value }) => value === askedFilter)?.value ?? 'ALL';
  return (
    <>
      <LocalDataBanner />
      <PageHeader
        title={t('projectMap.title', { name: project.name })}
        description={
          <>
            {part && <b className="map-part">{part}</b>}
            {t('projectMap.coverage', { geocoded: counts.geocodedObjects, total: counts.totalObjects })}{' '}
            <StatusBadge status={project.status} label={nameProjectStatus(project.status)} />
          </>
        }
      />
      <MapActions map={map} part={part} canGeocode={canPlace} />
      <div className="map-filter">
        <DebouncedSearchField value={search} onChange={setSearch} label={t('projectMap.searchPlaceholder')} />
        <FilterTabs items={filters} value={filter} onChange={setFilter} label={t('screenNav.titles.map')} />
      </div>
      <PartialProjectContext value={part !== undefined}>
        <MapObjectList
          map={map}
          filter={filter}
          search={sought}
          canPlace={canPlace}
          canMeasure={!localOnly}
        />
      </PartialProjectContext>
      {localOnly ? <p className="soft">{t('projectMap.offlineNotice')}</p> : <QueryState query={query} />}
    </>
  );
}
