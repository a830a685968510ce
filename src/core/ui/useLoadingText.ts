import { useEffect, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';

const PATIENCE_MS = 6_000;

/** Whoever waits for what the server has to work out learns that it is still at it. */
export function useLoadingText(): string {
  const { t } = useTexts();
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setIsLong, PATIENCE_MS, true);
    return () => clearTimeout(timer);
  }, []);
  return t(isLong ? 'frame.stillLoading' : 'loading');
}
