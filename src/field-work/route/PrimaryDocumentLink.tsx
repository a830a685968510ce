import { useQuery } from '@tanstack/react-query';
import { FileText } from 'lucide-react';
import { Link } from 'react-router';
import { z } from 'zod';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { apiFetch } from '../../core/api/serverClient.ts';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { useTexts } from '../../translations/useTexts.ts';

const PrimaryDocument = z.object({ document: z.object({ id: z.string(), title: z.string() }).nullish() });

/** Leads to the plan that the project is built by, or to the documents where one can be chosen. */
export function PrimaryDocumentLink({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const { data, error } = useQuery({
    queryKey: queryKeys.primaryDocument(projectId),
    queryFn: async ({ signal }) =>
      PrimaryDocument.parse(await apiFetch(apiPath`/projects/${projectId}/documents/primary`, { signal })),
  });
  if (error) return <ErrorAlert error={error} />;
  if (!data) return null;
  const { document } = data;
  const path = `/projects/${projectId}/documents`;
  if (!document) {
    return (
      <Link className="button" to={path}>
        {t('manualPlanning.noPrimary')}
      </Link>
    );
  }
  return (
    <Link className="button" to={`${path}/${document.id}?tab=viewer`}>
      <FileText size={20} aria-hidden />
      {t('manualPlanning.openPdf')} · {document.title}
    </Link>
  );
}
