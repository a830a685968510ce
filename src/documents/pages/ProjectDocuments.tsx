import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { FilePlus2 } from 'lucide-react';
import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { apiPath } from '../../core/api/apiPath.ts';
import { searchChange } from '../../core/api/findWritten.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { serverWrite } from '../../core/api/serverWrite.ts';
import type { User } from '../../core/contracts/accounts.ts';
import {
  type ProjectDocument,
  ProjectDocumentPage,
  type UploadedDocument,
} from '../../core/contracts/documents.ts';
import type { VersionInput } from '../../core/contracts/fields.ts';
import { ConfirmDialog } from '../../core/ui/ConfirmDialog.tsx';
import { EmptyState } from '../../core/ui/EmptyState.tsx';
import { ErrorAlert } from '../../core/ui/ErrorAlert.tsx';
import { PagedList } from '../../core/ui/PagedList.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { useListPage } from '../../core/ui/useListPage.ts';
import { useServerWrite } from '../../editing/writing/useServerWrite.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { documentPath } from '../documentPaths.ts';
import { SavingBar } from '../SavingBar.tsx';
import { DocumentRow } from './DocumentRow.tsx';
import { nameDocument } from './describeDocument.ts';
import { allDocumentsQuery, documentQuery } from './documentQueries.ts';
import { UploadedNote } from './UploadedNote.tsx';
import { UploadPdf } from './UploadPdf.tsx';
import './documents.css';

interface Props {
  readonly projectId: string;
  readonly user: User;
}

/** The section of a project's page that lists its documents. */
export function ProjectDocuments({ projectId, user }: Props) {
  const { t } = useTexts();
  const isAdmin = user.role === 'ADMIN';
  const [page, setPage] = useListPage();
  const [isUploading, setIsUploading] = useState(false);
  const [uploaded, setUploaded] = useState<UploadedDocument>();
  const [withdrawn, setWithdrawn] = useState<ProjectDocument>();
  const uploadButton = useRef<HTMLButtonElement>(null);
  const write = useServerWrite('document');
  const query = useQuery({
    ...readQuery(
      queryKeys.documents(projectId, page),
      apiPath`/projects/${projectId}/documents?page=${page}`,
      ProjectDocumentPage,
    ),
    placeholderData: keepPreviousData,
  });

  function makePrimary({ id, version }: ProjectDocument) {
    const path = apiPath`/projects/${projectId}/documents/${id}/primary`;
    const search = searchChange(documentQuery(projectId, id), ({ isPrimary }) => isPrimary);
    const versionOf = documentPath(projectId, id);
    write.mutate(serverWrite<VersionInput>('PUT', path, { version }, search, { versionOf }));
  }
  function withdraw({ id, version }: ProjectDocument) {
    // Searches the list, since a withdrawn document can still be fetched by its id.
    const search = searchChange(allDocumentsQuery(projectId), (rows) => rows.every((row) => row.id !== id));
    write.mutate(serverWrite<VersionInput>('DELETE', documentPath(projectId, id), { version }, search), {
      onSuccess() {
        setUploaded((last) => (last?.id === id ? undefined : last));
        // The dialog may already be about another document.
        flushSync(() => setWithdrawn((last) => (last?.id === id ? undefined : last)));
        takeLostFocus(uploadButton.current);
      },
    });
  }

  // After a refusal, the list contains the document's current version.
  const asked = query.data?.items.find(({ id }) => id === withdrawn?.id) ?? withdrawn;
  return (
    <>
      <div className="heading">
        <h2>{t('documents.section')}</h2>
        {isAdmin && (
          <button ref={uploadButton} type="button" className="primary" onClick={() => setIsUploading(true)}>
            <FilePlus2 size={20} aria-hidden />
            {t('documents.upload')}
          </button>
        )}
      </div>
      {uploaded && <UploadedNote projectId={projectId} document={uploaded} />}
      <SavingBar isSaving={write.isPending && !withdrawn} />
      {write.error && !withdrawn && (
        <div className="write-error">
          <ErrorAlert error={write.error} />
        </div>
      )}
      <PagedList
        query={query}
        page={page}
        onPage={setPage}
        empty={<EmptyState title={t('documents.empty')} />}
      >
        {(documents) => (
          <ul className="panel rows">
            {documents.map((document) => (
              <DocumentRow
                key={document.id}
                projectId={projectId}
                document={document}
                office={
                  isAdmin
                    ? {
                        isBusy: write.isPending,
                        onPrimary: () => makePrimary(document),
                        onWithdraw() {
                          write.reset();
                          setWithdrawn(document);
                        },
                      }
                    : undefined
                }
              />
            ))}
          </ul>
        )}
      </PagedList>
      <p className="soft">{t('documents.scopeHint')}</p>
      {isUploading && (
        <UploadPdf
          projectId={projectId}
          onDone={(document) => {
            setUploaded(document);
            setIsUploading(false);
          }}
          onCancel={() => setIsUploading(false)}
        />
      )}
      {asked && (
        <ConfirmDialog
          title={t('manualPlanning.archivePdf')}
          busy={write.isPending}
          onConfirm={() => withdraw(asked)}
          onCancel={() => setWithdrawn(undefined)}
        >
          <p>
            <b>{nameDocument(asked)}</b>
          </p>
          <p>{t('manualPlanning.archiveHint')}</p>
          <ErrorAlert error={write.error} />
        </ConfirmDialog>
      )}
    </>
  );
}
