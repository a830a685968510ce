import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Creates a POP. */
export function NewPopScreen() {
  return <ComingScreen />;
}
