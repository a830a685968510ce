import type { User } from '../core/contracts/accounts.ts';
import { ComingScreen } from '../core/ui/ComingScreen.tsx';

export function ProjectDocuments(_: { readonly projectId: string; readonly user: User }) {
  return <ComingScreen />;
}

export function DocumentPage(_: { readonly user: User }) {
  return <ComingScreen />;
}
