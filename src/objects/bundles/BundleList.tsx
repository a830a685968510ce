import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function BundleList(_props: { readonly projectId: string; readonly user: User }) {
  return <ComingScreen />;
}
