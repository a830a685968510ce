import type { User } from '../core/contracts/accounts.ts';
import { ComingScreen } from '../core/ui/ComingScreen.tsx';

export default function ProjectImportWizard(_: { readonly user: User }) {
  return <ComingScreen />;
}
