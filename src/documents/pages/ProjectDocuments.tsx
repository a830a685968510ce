import type { User } from '../../core/contracts/accounts.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** The documents of a project, as a section of its page. */
export function ProjectDocuments(_: { readonly projectId: string; readonly user: User }) {
  return <ComingScreen />;
}
