import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { FileText } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { countQuery, repeatAfterFailure } from '../../core/api/readQuery.ts';
import type { EntityKind } from '../../core/contracts/enumerations.ts';
import type { ObjectSource } from '../../core/contracts/objectSearch.ts';
import { nameNote } from '../../core/display/nameNote.ts';
import { Pagination } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { loadObjectSources } from './loadObjectSources.ts';
import './sources.css';

interface Props {
  readonly projectId: string;
  readonly kind: EntityKind;
  readonly id: string;
}

const REGIONS_PER_PAGE = 5;
const rarelyChanging = { staleTime: 60_000, refetchOnWindowFocus: false } as const;

/**
 * Links to the places in the project's documents that an object was taken from. Renders nothing if there are none.
 */
export function ObjectSourceLinks({ projectId, kind, id }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const documents = useQuery({
    ...countQuery(queryKeys.documentsPresence(projectId), apiPath`/projects/${projectId}/documents?page=1`),
    ...rarelyChanging,
  });
  const sources = useQuery({
    queryKey: queryKeys.objectSources(projectId, kind, id, page),
    queryFn: () => loadObjectSources(projectId, kind, id, page),
    enabled: (documents.data ?? 0) > 0,
    retry: false,
    refetchInterval: repeatAfterFailure,
    placeholderData: keepPreviousData,
    ...rarelyChanging,
  });
  if (!sources.data?.total) return null;
  const { regions, total } = sources.data;
  return (
    <details className="source-links" open={total === 1}>
      <summary>
        {t('documents.sourceLinks')} · {total}
      </summary>
      <ul>
        {regions.map((region) => (
          <li key={region.id}>
            <RegionLink projectId={projectId} region={region} />
          </li>
        ))}
      </ul>
      <Pagination
        page={page}
        total={total}
        pageSize={REGIONS_PER_PAGE}
        onPage={setPage}
        isEmpty={regions.length === 0}
      />
    </details>
  );
}

function RegionLink({ projectId, region }: { readonly projectId: string; readonly region: ObjectSource }) {
  const { t } = useTexts();
  const { id, documentId, pageNumber, title, documentVersion, note, isCurrent } = region;
  const place = [`${title} ${documentVersion}`, t('documents.pageNumber', { page: pageNumber })];
  if (!isCurrent) place.push(t('documents.previousVersion'));
  return (
    <Link to={`/projects/${projectId}/documents/${documentId}?page=${pageNumber}&region=${id}`}>
      <FileText size={18} aria-hidden />
      <span>
        {[t('documents.showSource'), ...place].join(' · ')}
        {note && <small>{nameNote(note)}</small>}
      </span>
    </Link>
  );
}
