import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly document: ProjectDocument;
  /** Whether it tells how good a run is, in place of the references themselves. */
  readonly quality?: boolean;
}

export default function ReferenceUI(_: Props) {
  return <ComingScreen />;
}
