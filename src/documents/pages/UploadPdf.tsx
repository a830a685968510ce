import type { ProjectDocument, UploadedDocument } from '../../core/contracts/documents.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  /** The document that this one is a new version of. */
  readonly previous?: ProjectDocument;
  readonly onDone: (document: UploadedDocument) => void;
  readonly onCancel: () => void;
}

export function UploadPdf(_: Props) {
  return <ComingScreen />;
}
