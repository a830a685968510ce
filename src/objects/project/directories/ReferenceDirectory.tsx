import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../../core/api/apiPath.ts';
import { queryKeys } from '../../../core/api/queryKeys.ts';
import { readAllQuery } from '../../../core/api/readQuery.ts';
import { SourceDocument } from '../../../core/contracts/documents.ts';
import { EmptyState } from '../../../core/ui/EmptyState.tsx';
import { ListCount } from '../../../core/ui/ListCount.tsx';
import { QueryState } from '../../../core/ui/QueryState.tsx';
import { RecordLinks } from '../../../core/ui/RecordLinks.tsx';
import { useTexts } from '../../../translations/useTexts.ts';

/** The documents that a project was planned from. */
export function ReferenceDirectory({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const query = useQuery(
    readAllQuery(
      queryKeys.referenceDocuments(projectId),
      apiPath`/projects/${projectId}/documents`,
      SourceDocument,
    ),
  );
  const { data: documents } = query;
  return (
    <>
      <h2>{t('ui339.tools.reference')}</h2>
      <ListCount count={documents?.length} />
      {documents?.length === 0 && <EmptyState />}
      {documents && documents.length > 0 && (
        <RecordLinks
          items={documents.map(({ id, title, documentVersion }) => ({
            id,
            to: `/projects/${projectId}/documents/${id}?tab=reference`,
            title,
            description: documentVersion,
          }))}
        />
      )}
      <QueryState query={query} />
    </>
  );
}
