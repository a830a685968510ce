import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

export function NewSchachtPage() {
  return <ComingScreen />;
}
