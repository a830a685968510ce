import { FilePlus2, Pencil } from 'lucide-react';
import { useState } from 'react';
import type { User } from '../../core/contracts/accounts.ts';
import type { ProjectDocument, UploadedDocument } from '../../core/contracts/documents.ts';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { DocumentDataForm } from './DocumentDataForm.tsx';
import { currencyOf } from './describeDocument.ts';
import { FileSummary } from './FileSummary.tsx';
import { UploadedNote } from './UploadedNote.tsx';
import { UploadPdf } from './UploadPdf.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly user: User;
}

/** Shows the data of a document. Administrators can edit it and upload a new version of the file. */
export function DocumentHeader({ projectId, document, user }: Props) {
  const { t } = useTexts();
  const [open, setOpen] = useState<'data' | 'upload'>();
  const [uploaded, setUploaded] = useState<UploadedDocument>();
  const { title, documentVersion, status, originalName, description } = document;
  const close = () => setOpen(undefined);
  return (
    <>
      <div className="document-head">
        <PageHeader
          title={title}
          description={[documentVersion, t(`documents.statuses.${status}`), t(currencyOf(document))].join(
            ' · ',
          )}
          actions={
            user.role === 'ADMIN' && (
              <>
                <button
                  type="button"
                  aria-label={t('documents.editMetadata')}
                  title={t('documents.editMetadata')}
                  onClick={() => setOpen('data')}
                >
                  <Pencil size={20} aria-hidden />
                  <span>{t('documents.editMetadata')}</span>
                </button>
                {document.isCurrent && (
                  <button
                    type="button"
                    aria-label={t('documents.uploadVersion')}
                    title={t('documents.uploadVersion')}
                    onClick={() => setOpen('upload')}
                  >
                    <FilePlus2 size={20} aria-hidden />
                    <span>{t('documents.uploadVersion')}</span>
                  </button>
                )}
              </>
            )
          }
        />
        <p className="soft">
          {originalName} · <FileSummary {...document} />
        </p>
        {description && <p className="written">{description}</p>}
      </div>
      {uploaded && <UploadedNote projectId={projectId} document={uploaded} />}
      {open === 'data' && <DocumentDataForm projectId={projectId} document={document} onClose={close} />}
      {open === 'upload' && (
        <UploadPdf
          projectId={projectId}
          previous={document}
          onDone={(next) => {
            setUploaded(next);
            close();
          }}
          onCancel={close}
        />
      )}
    </>
  );
}
