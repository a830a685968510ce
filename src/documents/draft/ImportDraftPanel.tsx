import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function ImportDraftPanel(_: { readonly projectId: string; readonly documentId: string }) {
  return <ComingScreen />;
}
