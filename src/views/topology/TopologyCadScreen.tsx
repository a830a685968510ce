import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** A project's network as a drawing. */
export function TopologyCadScreen(_props: { readonly user: User }) {
  return <ComingScreen />;
}
