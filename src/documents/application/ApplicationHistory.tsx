import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { type PastApplication, PastApplicationPage } from '../../core/contracts/importApplication.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { ariaDisabledWhile } from '../../core/ui/ariaDisabledWhile.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { HistoryRow } from '../../editing/history/HistoryRow.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import type { ImportWork } from './useImportWork.ts';

export function historyQuery(projectId: string, documentId: string, page: number) {
  const below = apiPath`/import-applications?page=${page}`;
  const path = joinPaths(documentPath(projectId, documentId), below);
  return readQuery(queryKeys.importApplication(projectId, path), path, PastApplicationPage);
}

interface Props {
  readonly work: ImportWork;
  readonly document: ProjectDocument;
}

/** Lists all imports of a document. The section is expanded until the user opens one of them. */
export function ApplicationHistory({ work, document }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const query = useQuery({
    ...historyQuery(work.projectId, document.id, page),
    placeholderData: keepPreviousData,
  });
  return (
    <CollapsibleSection title={t('importApplication.history')} open={work.applicationId === undefined}>
      <PagedList query={query} page={page} onPage={setPage}>
        {(past) => (
          <ul className="rows">
            {past.map((entry) => (
              <PastImport key={entry.id} entry={entry} work={work} document={document} />
            ))}
          </ul>
        )}
      </PagedList>
    </CollapsibleSection>
  );
}

function PastImport({ entry, work, document }: Props & { readonly entry: PastApplication }) {
  const { t } = useTexts();
  const { id, createdAt, actor, status, errors, jobId, previewSnapshot } = entry;
  const source = previewSnapshot?.document;
  return (
    <HistoryRow
      title={`${source?.title ?? document.title} · ${source?.label ?? document.documentVersion}`}
      person={actor.name}
      date={createdAt}
      place={<small title={jobId}>{shortenUuid(jobId).primary}</small>}
      actions={
        <button type="button" onClick={() => work.open(id)} {...ariaDisabledWhile(work.isWriting)}>
          {t('documents.openDocument')}
        </button>
      }
      details={errors.length > 0 ? () => <PastErrors errors={errors} /> : undefined}
    >
      <span className={`badge ${status === 'APPLIED' ? 'completed' : 'pending'}`}>
        {t(`importApplication.states.${status}`)}
      </span>
    </HistoryRow>
  );
}

function PastErrors({ errors }: Pick<PastApplication, 'errors'>) {
  const { t, tFirst, locale } = useTexts();
  return (
    <>
      <b>{t('importApplication.operationErrors', { count: errors.length })}</b>
      <ul className="rows">
        {errors.map(({ at, actor, code }) => (
          <li key={`${at} ${code}`}>
            {formatDateTime(at, locale)} · {typeof actor === 'string' ? actor : actor.name} ·{' '}
            {tFirst([`errors.${code}`]) ?? t('errors.SERVER_ERROR')}
          </li>
        ))}
      </ul>
    </>
  );
}
