import { useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

const PATIENCE_MS = 6_000;

/** The text for loading. It changes after a while, to show that the server is still working. */
export function useLoadingText(): string {
  const { t } = useTexts();
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setIsLong, PATIENCE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return t(isLong ? 'frame.stillLoading' : 'loading');
}
