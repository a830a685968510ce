import type { ProjectDocument } from '../../core/contracts/documents.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function DocumentVersionsPanel(_: { readonly projectId: string; readonly document: ProjectDocument }) {
  return <ComingScreen />;
}
