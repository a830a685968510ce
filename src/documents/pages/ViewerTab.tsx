import type { User } from '../../core/contracts/accounts.ts';
import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { PdfViewer } from '../viewer/onDemand.ts';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  readonly user: User;
}

export function ViewerTab({ projectId, document, user }: Props) {
  return (
    <PdfViewer
      projectId={projectId}
      documentId={document.id}
      pageCount={document.pageCount}
      admin={user.role === 'ADMIN'}
      regions={[]}
      focusedRegion={null}
    />
  );
}
