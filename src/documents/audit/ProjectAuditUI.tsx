import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export default function ProjectAuditUI(_: { readonly projectId: string }) {
  return <ComingScreen />;
}
