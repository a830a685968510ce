import { ComingScreen } from '../../../core/ui/ComingScreen.tsx';

/** The prepared changes of the network, each applied or cancelled as a whole. */
export function TechnicalChangesPanel(_props: { readonly projectId: string }) {
  return <ComingScreen />;
}
