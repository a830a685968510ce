import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Creates a closure in a known or a new manhole. */
export function NewMuffeScreen() {
  return <ComingScreen />;
}
