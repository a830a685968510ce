import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { apiPath, joinPaths, withQuery } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import {
  DocumentComparison,
  type ProjectDocument,
  ProjectDocumentPage,
} from '../../core/contracts/documents.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { shortenUuid } from '../../core/display/shortenUuid.ts';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { RecordLinks } from '../../core/ui/RecordLinks.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import { currencyOf, nameDocument } from '../pages/describeDocument.ts';
import { FileSummary } from '../pages/FileSummary.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

/** Lists the versions of a document, and compares the file of another version with the current document's file. */
export function DocumentVersionsPanel({ projectId, document }: Props) {
  const { t } = useTexts();
  const [page, setPage] = useState(1);
  const [otherId, setOtherId] = useState('');
  const ownPath = documentPath(projectId, document.id);
  const listPath = withQuery(joinPaths(ownPath, apiPath`/versions`), { page });
  const versions = useQuery({
    ...readQuery(queryKeys.documentPart(projectId, listPath), listPath, ProjectDocumentPage),
    placeholderData: keepPreviousData,
  });
  const comparedPath = joinPaths(ownPath, apiPath`/compare/${otherId || 'none'}`);
  const comparison = useQuery({
    ...readQuery(queryKeys.documentPart(projectId, comparedPath), comparedPath, DocumentComparison),
    enabled: otherId !== '',
  });

  const others = versions.data?.items.filter(({ id }) => id !== document.id) ?? [];
  const isListed = otherId === '' || others.some(({ id }) => id === otherId);
  const other = comparison.data?.documents.find(({ id }) => id === otherId);
  return (
    <>
      <section className="panel">
        <h2>{t('documents.compareVersions')}</h2>
        <div className="fields">
          <label>
            {t('documents.version')}
            <select value={otherId} onChange={({ target }) => setOtherId(target.value)}>
              <option value="">{t('reziz.choose')}</option>
              {!isListed && (
                <option value={otherId}>{other?.documentVersion ?? shortenUuid(otherId).primary}</option>
              )}
              {others.map((version) => (
                <option key={version.id} value={version.id}>
                  {nameDocument(version)}
                </option>
              ))}
            </select>
          </label>
        </div>
        {comparison.data && <ComparedFiles comparison={comparison.data} />}
        {otherId !== '' && <QueryState query={comparison} />}
        <p className="soft">{t('documents.comparisonLimit')}</p>
      </section>
      <PagedList query={versions} page={page} onPage={setPage}>
        {(rows) => (
          <RecordLinks
            items={rows.map((version) => ({
              id: version.id,
              to: `/projects/${projectId}/documents/${version.id}`,
              title: nameDocument(version),
              description: t(currencyOf(version)),
              isCurrent: version.id === document.id,
            }))}
          />
        )}
      </PagedList>
    </>
  );
}

function ComparedFiles({ comparison }: { readonly comparison: DocumentComparison }) {
  const { t, locale } = useTexts();
  const { identical, documents } = comparison;
  return (
    <>
      <p role="status" className={identical ? 'done-note' : 'work-warning'}>
        {t(identical ? 'documents.identical' : 'documents.different')}
      </p>
      <ul className="compared-files">
        {documents.map((file) => (
          <li key={file.id}>
            <b>{nameDocument(file)}</b>
            <span>{formatDateTime(file.createdAt, locale)}</span>
            <span>
              <FileSummary {...file} />
            </span>
            <span>
              {t('documents.compareCounts', { linked: file.linkedObjects, entries: file.entryCount })}
            </span>
            <code>{file.sha256}</code>
          </li>
        ))}
      </ul>
    </>
  );
}
