import { SavingNote } from '../editing/writing/SavingNote.tsx';
import './savingBar.css';

/** Says why controls are off, in sight wherever in a list the press was. */
export function SavingBar({ isSaving }: { readonly isSaving: boolean }) {
  return (
    isSaving && (
      <div className="panel saving-bar">
        <SavingNote />
      </div>
    )
  );
}
