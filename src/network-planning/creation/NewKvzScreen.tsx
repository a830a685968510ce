import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Creates a cabinet. */
export function NewKvzScreen() {
  return <ComingScreen />;
}
