import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

export default function RecognitionUI(_: Props) {
  return <ComingScreen />;
}
