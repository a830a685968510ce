import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Where the objects of a project stand. */
export function ProjectMapScreen(_props: { readonly user: User }) {
  return <ComingScreen />;
}
