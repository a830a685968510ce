import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

export default function ImportApplicationUI(_: Props) {
  return <ComingScreen />;
}
