import { ChevronRight } from 'lucide-react';
import { useMemo } from 'react';
import { Link, useLocation } from 'react-router';
import { apiPath } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readAllQuery } from '../core/api/readQuery.ts';
import { WorkObject } from '../core/contracts/work.ts';
import { joinFailures } from '../core/ui/joinFailures.ts';
import { QueryState } from '../core/ui/QueryState.tsx';
import { SearchField } from '../core/ui/SearchField.tsx';
import { useDraftState } from '../editing/forms/useDraftState.ts';
import { useMissingText } from '../offline/hooks/useMissingText.ts';
import { useOfflineAwareQuery } from '../offline/hooks/useOfflineAwareQuery.ts';
import { useOfflineData } from '../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../offline/packages/findStoredPackage.ts';
import { useTexts } from '../translations/useTexts.ts';
import { findQuickHits, listSearchables, type QuickHit, SearchableCable } from './findQuickHits.ts';

/** Searches a project's cabinets, closures, POPs and cables by any part of their names and addresses. */
export function ProjectQuickSearch({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  // Kept as a draft, since the server's page and the device's page replace each other. A new visit starts empty.
  const { key } = useLocation();
  const [search, setSearch] = useDraftState(`quick-search:${projectId}/${key}`, () => '');
  return (
    <section className="quick-search">
      <SearchField label={t('quickSearch.placeholder')} value={search} onChange={setSearch} />
      {search.trim() !== '' && <QuickHits projectId={projectId} search={search} />}
    </section>
  );
}

function QuickHits({ projectId, search }: { readonly projectId: string; readonly search: string }) {
  const { t } = useTexts();
  const { searchables, queries } = useSearchables(projectId);
  const offline = useOfflineData();
  const isPart = findStoredPackage(offline, projectId)?.preparation?.complete === false;
  const missingText = useMissingText(projectId, isPart ? 'deviceOffline.notLoaded' : 'quickSearch.empty');
  const hits = findQuickHits(search, searchables);
  const failure = joinFailures(queries);
  if (queries.some(({ isPending }) => isPending)) return <p role="status">{t('loading')}</p>;
  return (
    <>
      {hits.length > 0 && <Hits hits={hits} />}
      {hits.length === 0 && !failure && (
        <p role="status">{offline.localOnly ? missingText : t('quickSearch.empty')}</p>
      )}
      {failure && <QueryState query={failure} />}
    </>
  );
}

function Hits({ hits }: { readonly hits: readonly QuickHit[] }) {
  return (
    <ul className="panel rows">
      {hits.map((hit) => (
        <li key={hit.id}>
          <Link to={hit.to} className="quick-hit">
            <span className="grow">
              <b>{hit.label}</b>
              {hit.detail && <small>{hit.detail}</small>}
            </span>
            <KindChip kind={hit.kind} />
            <ChevronRight size={20} aria-hidden />
          </Link>
        </li>
      ))}
    </ul>
  );
}

function KindChip({ kind }: { readonly kind: QuickHit['kind'] }) {
  const { t } = useTexts();
  const texts = {
    Kvz: 'KVz',
    Muffe: t('network.muffe'),
    Pop: t('pop.title'),
    Cable: t('ui339.categories.cables'),
  };
  return <span className="badge">{texts[kind]}</span>;
}

/**
 * Loads the project's objects and cables. If one of the two lists fails, it counts as empty, so that the other can
 * still be searched.
 */
function useSearchables(projectId: string) {
  const objects = useOfflineAwareQuery(
    readAllQuery(
      queryKeys.quickJump('objects', projectId),
      apiPath`/projects/${projectId}/work`,
      WorkObject,
      { listField: 'objects' },
    ),
    (offline) => findStoredPackage(offline, projectId)?.objects ?? [],
  );
  const cables = useOfflineAwareQuery(
    readAllQuery(
      queryKeys.quickJump('cables', projectId),
      apiPath`/projects/${projectId}/cables`,
      SearchableCable,
    ),
    (offline) => findStoredPackage(offline, projectId)?.cables ?? [],
  );
  const searchables = useMemo(
    () => listSearchables(projectId, objects.data ?? [], cables.data ?? []),
    [projectId, objects.data, cables.data],
  );
  return { searchables, queries: [objects, cables] };
}
