import { useEffect, useState } from 'react';
import { LoadingIndicator } from '../core/ui/LoadingIndicator.tsx';
import { useTexts } from '../translations/useTexts.ts';
import './savingNote.css';

/** Says why controls are off, unless the write is done in the blink of an eye. */
export function SavingNote({ isSaving }: { readonly isSaving: boolean }) {
  return isSaving && <LateNote />;
}

function LateNote() {
  const { t } = useTexts();
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), 1000);
    return () => clearTimeout(timer);
  }, []);
  if (!isLate) return null;
  return (
    <div className="panel saving-note">
      <LoadingIndicator label={t('saving')} />
    </div>
  );
}
