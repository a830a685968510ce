import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function WorkBoard(_props: { readonly projectId: string; readonly user: User }) {
  return <ComingScreen />;
}
