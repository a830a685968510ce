import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function SchachtList(_props: { readonly projectId: string }) {
  return <ComingScreen />;
}
