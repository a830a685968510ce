import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

/** The cables of a cabinet, with the plans at their far ends. */
export function KvzCablesScreen() {
  return <ComingScreen />;
}
