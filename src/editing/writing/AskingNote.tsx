import { useLoadingText } from '../../core/ui/useLoadingText.ts';
import { SavingNote } from './SavingNote.tsx';

/** The same while the server only works something out, which can take minutes. */
export function AskingNote() {
  return <SavingNote label={useLoadingText()} />;
}
