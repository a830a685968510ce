import { useContext, useState } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import { apiPath } from '../../core/api/apiPath.ts';
import { holds, searchAllIn } from '../../core/api/findWritten.ts';
import { LONG_REQUEST_TIMEOUT_MS, SLOWEST_UPLOAD_BYTES_PER_MS } from '../../core/api/requestTimeout.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import {
  DocumentUploadForm,
  type DocumentUploadInput,
  type ProjectDocument,
  UploadedDocument,
} from '../../core/contracts/documents.ts';
import { readAnswer } from '../../core/contracts/readAnswer.ts';
import { toPlainLine } from '../../core/contracts/toPlainText.ts';
import { TextArea } from '../../core/ui/TextArea.tsx';
import { TextField } from '../../core/ui/TextField.tsx';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { RepeatableForm } from '../../editing/forms/RepeatableForm.tsx';
import { useVersionedForm } from '../../editing/forms/useVersionedForm.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { allDocumentsQuery } from './documentQueries.ts';
import { sendPdf } from './sendPdf.ts';

interface Props {
  readonly projectId: string;
  /** The document that the uploaded file replaces. Absent for a new document. */
  readonly previous?: ProjectDocument;
  readonly onDone: (document: UploadedDocument) => void;
  readonly onCancel: () => void;
}

/** Uploads a plan to a project, or a new version of a plan. */
export function UploadPdf({ projectId, previous, onDone, onCancel }: Props) {
  const { t } = useTexts();
  const { askBefore } = useContext(LeaveGuardContext);
  const [file, setFile] = useState<File>();
  const write = useServerWrite('document', {
    send({ path, timeoutMs }) {
      if (!file) throw new ApiError(400, 'PDF_TYPE_INVALID');
      const { title, documentVersion, description } = form.values;
      return sendPdf({ path, timeoutMs }, file, {
        title,
        documentVersion,
        description: description || null,
        originalName: file.name,
        // The record's current version, since a colleague may have edited the title while this form was open.
        ...(previous && { previousId: previous.id, previousVersion: previous.version }),
      });
    },
  });
  const form = useVersionedForm({
    values: { title: previous?.title ?? '', documentVersion: '', description: '', chosenFile: '' },
    contract: DocumentUploadForm,
    keptAs: `pdf-upload:${projectId}/${previous?.id ?? 'new'}`,
    // The file itself can't be kept as a draft, so its name isn't kept either.
    secrets: ['chosenFile'],
    write,
    send: (body, then) => write.mutate(nameUpload(projectId, { ...body, file, previous }), then),
    onSaved: (answer) => onDone(readAnswer(UploadedDocument, answer)),
    nameOfCreated: ({ title }) => title,
    pathOfCreated: (answer) => `/projects/${projectId}/documents/${readAnswer(UploadedDocument, answer).id}`,
  });

  function choose(input: HTMLInputElement) {
    // The browser's file dialog may have been open when the upload began. Show the file that is being uploaded.
    if (form.isSaving) return showFile(input, file);
    const chosen = input.files?.[0];
    setFile(chosen);
    // Represents the file among the form's values, so that another choice counts as new input.
    form.change({ chosenFile: chosen ? `${chosen.name}/${chosen.size}/${chosen.lastModified}` : '' });
  }

  return (
    <RepeatableForm
      form={{ ...form, key: `pdf-upload/${projectId}` }}
      keepsInputOnCancel
      write={write}
      canSave={file !== undefined}
      saveLabel={t('documents.upload')}
      dialog={{
        title: t(previous ? 'documents.uploadVersion' : 'documents.upload'),
        onClose: () => askBefore(onCancel, form.isEdited),
      }}
    >
      <label>
        {t('documents.pdfFile')}
        <input
          type="file"
          accept="application/pdf,.pdf"
          required
          disabled={form.isSaving}
          onChange={({ target }) => choose(target)}
        />
      </label>
      <TextField label={t('documents.title')} {...form.text('title')} required maxLength={200} />
      <TextField label={t('documents.version')} {...form.text('documentVersion')} required maxLength={100} />
      <label>
        {t('description')}
        <TextArea {...form.text('description')} rows={3} maxLength={2000} />
      </label>
      <p className="soft">{t('documents.uploadHint')}</p>
      {previous && <p className="work-warning">{t('documents.versionWarning')}</p>}
    </RepeatableForm>
  );
}

function showFile(input: HTMLInputElement, file: File | undefined): void {
  const shown = new DataTransfer();
  if (file) shown.items.add(file);
  input.files = shown.files;
}

interface Upload extends DocumentUploadForm {
  readonly file: File | undefined;
  readonly previous: ProjectDocument | undefined;
}

/** Identifies an upload, so that a second attempt is recognized as the same. */
type UploadName = Omit<DocumentUploadInput, 'previousVersion'> & { readonly byteSize: number };

function nameUpload(projectId: string, { title, documentVersion, description, file, previous }: Upload) {
  const name = {
    title: toPlainLine(title),
    documentVersion: toPlainLine(documentVersion),
    description: description || null,
    originalName: file?.name ?? '',
    byteSize: file?.size ?? 0,
  };
  return serverWrite<UploadName>(
    'POST',
    apiPath`/projects/${projectId}/documents/upload`,
    { ...name, previousId: previous?.id },
    searchAllIn(allDocumentsQuery(projectId), (row) => holds(row, name)),
    { timeoutMs: LONG_REQUEST_TIMEOUT_MS + name.byteSize / SLOWEST_UPLOAD_BYTES_PER_MS },
  );
}
