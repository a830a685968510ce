import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
}

export default function TopologyUI(_: Props) {
  return <ComingScreen />;
}
