import { apiPath } from '../../core/api/apiPath.ts';
import { searchRowIn } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { SourceDocumentInput } from '../../core/contracts/documents.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { useFibreWrite } from '../../editing/writing/useFibreWrite.ts';
import { sourceDocumentsQuery } from '../../splice-plans/sourceDocumentsQuery.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** Records the title and version of a document that splices can refer to. */
export function SourceDocumentForm({ projectId }: { readonly projectId: string }) {
  const { t } = useTexts();
  const write = useFibreWrite();
  const form = useVersionedForm({
    values: { title: '', documentVersion: '' },
    contract: SourceDocumentInput,
    keptAs: `source-document:${projectId}/new`,
    write,
    send: (body, then) => write.mutate(addSourceDocument(projectId, body), then),
    nameOfCreated: ({ title }) => title,
  });
  return (
    <CollapsibleSection title={t('pop.sourceDocuments')}>
      <p className="soft">{t('pop.sourceHint')}</p>
      <RepeatableForm form={form} write={write}>
        <TextField label={t('pop.documentTitle')} {...form.text('title')} required maxLength={200} />
        <TextField
          label={t('pop.documentVersion')}
          {...form.text('documentVersion')}
          required
          maxLength={100}
        />
      </RepeatableForm>
    </CollapsibleSection>
  );
}

function addSourceDocument(projectId: string, body: SourceDocumentInput) {
  const path = apiPath`/projects/${projectId}/source-documents`;
  const { title, documentVersion } = body;
  return serverWrite<SourceDocumentInput>(
    'POST',
    path,
    body,
    searchRowIn(
      sourceDocumentsQuery(projectId, 1),
      (row) => row.title === title && row.documentVersion === documentVersion,
    ),
  );
}
