import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function EvsScreen(_props: { readonly user: User }) {
  return <ComingScreen />;
}
