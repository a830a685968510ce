import type { ImportEntry } from '../../core/contracts/importEntries.ts';
import { ComingScreen } from '../../core/ui/ComingScreen.tsx';

interface Props {
  readonly projectId: string;
  readonly documentId: string;
  readonly revisionId: string;
  /** None for a new one. */
  readonly entry: ImportEntry | null;
  readonly onClose: () => void;
}

/** Types, compares and reviews one entry of an import draft. */
export function EntryEditor(_: Props) {
  return <ComingScreen />;
}
