import { useQuery } from '@tanstack/react-query';
import { FileText } from 'lucide-react';
import { Link } from 'react-router';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { useTexts } from '../../translations/useTexts.ts';

const PrimaryDocument = z.object({ document: z.object({ id: z.string(), title: z.string() }).nullish() });

/** Links to the plan by which the project is built, or to the documents if no such plan has been chosen yet. */
export function PrimaryDocumentLink({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const path = apiPath`/projects/${projectId}/documents/primary`;
  const query = useQuery(readQuery(queryKeys.primaryDocument(projectId), path, PrimaryDocument));
  if (!query.data) return query.error && <QueryState query={query} />;
  const { document } = query.data;
  const documents = `/projects/${projectId}/documents`;
  if (!document) {
    return (
      <Link className="button" to={documents}>
        {t('manualPlanning.noPrimary')}
      </Link>
    );
  }
  return (
    <Link className="button" to={`${documents}/${document.id}?tab=viewer`}>
      <FileText size={20} aria-hidden />
      {t('manualPlanning.openPdf')} · {document.title}
    </Link>
  );
}
