import { AskingNote } from '../editing/writing/AskingNote.tsx';
import { SavingNote } from '../editing/writing/SavingNote.tsx';
import './savingBar.css';

interface Props {
  readonly isSaving: boolean;
  /** Whether the server only computes something, such as a preview, and stores nothing. */
  readonly isAsking?: boolean;
}

/** Explains why controls are disabled. Stays in view, even if the clicked button is far down in a list. */
export function SavingBar({ isSaving, isAsking = false }: Props) {
  if (!isSaving && !isAsking) return null;
  return <div className="panel saving-bar">{isAsking ? <AskingNote /> : <SavingNote />}</div>;
}
