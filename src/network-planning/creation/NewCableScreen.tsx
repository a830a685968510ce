import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** Lays a cable between two points of the network. */
export function NewCableScreen() {
  return <ComingScreen />;
}
