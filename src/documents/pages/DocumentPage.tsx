import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { TabRow } from '../TabRow.tsx';
import { useDocumentAddress } from '../useDocumentAddress.ts';
import { PdfViewer } from '../viewer/onDemand.ts';
import { DocumentHeader } from './DocumentHeader.tsx';
import { DocumentTab, type DocumentTabName, tabsOf } from './DocumentTab.tsx';
import { documentQuery } from './documentQueries.ts';
import './documents.css';

/** The page of a document with all its tabs. Opening another document resets its state. */
export function DocumentPage({ user }: { readonly user: User }) {
  const { id = '', documentId = '' } = useParams();
  return <DocumentScreen key={`${id}/${documentId}`} projectId={id} documentId={documentId} user={user} />;
}

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly user: User;
}

function DocumentScreen({ projectId, documentId, user }: Props) {
  const { t } = useTexts();
  const { tab, change } = useDocumentAddress();
  const query = useQuery(documentQuery(projectId, documentId));
  // Preloads the viewer, since most tabs show it.
  useEffect(() => void PdfViewer.load().catch(() => undefined), []);
  const { data: document } = query;
  const tabs = tabsOf(user);
  const shown = tabs.find((name) => name === tab);
  return (
    <>
      <div className="document-top" data-tab={shown}>
        <BackLink to={`/projects/${projectId}?tab=documents`} label="documents.back" />
        {document && <DocumentHeader projectId={projectId} document={document} user={user} />}
      </div>
      {document && (
        <>
          <TabRow<DocumentTabName>
            items={tabs.map((name) => ({ value: name, label: t(`documents.tabs.${name}`) }))}
            value={shown ?? ''}
            onChange={(next) => change({ tab: next })}
          />
          {shown && <DocumentTab tab={shown} projectId={projectId} document={document} user={user} />}
        </>
      )}
      <QueryState query={query} />
    </>
  );
}
