import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ProjectDocument } from '../../core/contracts/documents.ts';
import type { ActivityEntry } from '../../core/contracts/history.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ChangeValue } from './ChangeValue.tsx';
import { hideSecrets } from './hideSecrets.ts';

interface Props {
  readonly projectId: string;
  readonly entry: Pick<ActivityEntry, 'changes' | 'source'>;
}

/** The values of a change in the log, and a link to the place in a document that they were taken from. */
export function ActivityDetails({ projectId, entry: { changes, source } }: Props) {
  return (
    <>
      {changes != null && <ChangeValue value={hideSecrets(changes)} />}
      {source?.documentId && (
        <SourcePlace
          projectId={projectId}
          documentId={source.documentId}
          page={source.page}
          reference={source.reference}
        />
      )}
    </>
  );
}

interface PlaceProps extends Omit<NonNullable<ActivityEntry['source']>, 'documentId'> {
  readonly projectId: string;
  readonly documentId: string;
}

function SourcePlace({ projectId, documentId, page, reference }: PlaceProps) {
  const { t } = useTexts();
  const path = apiPath`/projects/${projectId}/documents/${documentId}`;
  const { data } = useQuery(readQuery(queryKeys.document(projectId, documentId), path, ProjectDocument));
  const place = [
    data ? `${data.title} · ${data.documentVersion}` : t('editing.objects.SourceDocument'),
    page && t('documents.pageNumber', { page }),
    reference,
  ];
  return (
    <p>
      {t('stage322.source')}:{' '}
      <Link to={`/projects/${projectId}/documents/${documentId}${page ? `?page=${page}` : ''}`}>
        {place.filter(Boolean).join(' · ')}
      </Link>
    </p>
  );
}
