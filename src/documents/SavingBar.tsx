import { AskingNote } from '../editing/writing/AskingNote.tsx';
import { SavingNote } from '../editing/writing/SavingNote.tsx';
import './savingBar.css';

interface Props {
  readonly isSaving: boolean;
  /** Nothing is stored by it. */
  readonly isAsking?: boolean;
}

/** Says why controls are off, in sight wherever in a list the press was. */
export function SavingBar({ isSaving, isAsking = false }: Props) {
  if (!isSaving && !isAsking) return null;
  return <div className="panel saving-bar">{isAsking ? <AskingNote /> : <SavingNote />}</div>;
}
