import { useLoadingText } from '../../core/ui/useLoadingText.ts';
import { SavingNote } from './SavingNote.tsx';

/** Like `SavingNote`, for a request that saves nothing but may take the server minutes. */
export function AskingNote() {
  return <SavingNote label={useLoadingText()} />;
}
