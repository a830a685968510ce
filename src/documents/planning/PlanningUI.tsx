import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export default function PlanningUI(_: { readonly projectId: string; readonly admin: boolean }) {
  return <ComingScreen />;
}
