import { type ReactNode, useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

/** The delay prevents flickering if the answer arrives quickly. */
const PAUSE_MS = 500;

interface Props {
  /** Replaces the text "saving". */
  readonly label?: string | undefined;
  readonly children?: ReactNode;
}

/** Replaces its children by a note that a choice isn't saved yet. Quick saves show no note. */
export function SavingNote({ label, children }: Props) {
  const { t } = useTexts();
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), PAUSE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isLong ? <small role="status">{label ?? t('saving')}</small> : children;
}
