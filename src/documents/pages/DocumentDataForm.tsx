import { useContext } from 'react';
import { z } from 'zod';
import { searchChange } from '../../core/api/findWritten.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import { DocumentInput, type ProjectDocument } from '../../core/contracts/documents.ts';
import { DOCUMENT_STATES } from '../../core/contracts/enumerations.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { UnknownOption } from '../../core/ui/UnknownOption.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import { documentQuery } from './documentQueries.ts';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly onClose: () => void;
}

/** The state is empty, and isn't sent, if the user can't choose one. */
const DocumentForm = DocumentInput.extend({
  status: z
    .literal('')
    .transform(() => undefined)
    .or(DocumentInput.shape.status),
});

/** Edits the title, description and review state of a document. A replaced document keeps its state. */
export function DocumentDataForm({ projectId, document, onClose }: Props) {
  const { t } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const write = useServerWrite('document');
  const { id, title, description, status, isCurrent, version } = document;
  const form = useVersionedForm({
    values: { title, description: description ?? '', status: isCurrent ? status : '' },
    version,
    contract: DocumentForm,
    keptAs: `document-data:${id}`,
    write,
    send: (body, then) =>
      write.mutate(
        serverWrite<DocumentInput>(
          'PATCH',
          documentPath(projectId, id),
          body,
          searchChange(documentQuery(projectId, id)),
        ),
        then,
      ),
    onSaved: onClose,
  });
  return (
    <VersionedForm
      form={form}
      keepsInputOnCancel
      dialog={{
        title: t('documents.editMetadata'),
        onClose: () => askBefore(onClose, form.isEdited),
      }}
      // Only "Cancel" discards the input without asking.
      onCancel={() => {
        form.discard();
        onClose();
      }}
    >
      <TextField label={t('documents.title')} {...form.text('title')} required maxLength={200} />
      <label>
        {t('description')}
        <TextArea {...form.text('description')} rows={4} maxLength={4000} />
      </label>
      {isCurrent && (
        <label>
          {t('status')}
          <select {...form.text('status')}>
            {DOCUMENT_STATES.filter((state) => state !== 'REPLACED').map((state) => (
              <option key={state} value={state}>
                {t(`documents.statuses.${state}`)}
              </option>
            ))}
            <UnknownOption value={form.values.status} known={DOCUMENT_STATES} />
          </select>
        </label>
      )}
    </VersionedForm>
  );
}
