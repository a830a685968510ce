import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  /** What was created, where the address doesn't say. */
  readonly kind?: string;
}

/** After an object was created: the next one, or one more. */
export function ObjectSavedScreen(_props: Props) {
  return <ComingScreen />;
}
