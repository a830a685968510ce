import { type ReactNode, useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

/** What comes at once must not flicker. */
const PAUSE_MS = 500;

interface Props {
  /** In place of saying that it is being saved. */
  readonly label?: string | undefined;
  readonly children?: ReactNode;
}

/** Tells at a choice that it isn't stored yet, in place of what else stands there. A quick save needs no word. */
export function SavingNote({ label, children }: Props) {
  const { t } = useTexts();
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), PAUSE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isLong ? <small role="status">{label ?? t('saving')}</small> : children;
}
