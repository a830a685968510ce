import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Creates a manhole. */
export function NewSchachtForm() {
  return <ComingScreen />;
}
