import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useSyncExternalStore } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { countLeftOut } from '../api/readAnswerForQuery.ts';

/**
 * Shows on every screen how many rows of its lists were skipped, because this version of the app couldn't read
 * them.
 */
export function LeftOutNote() {
  const { t } = useTexts();
  const cache = useQueryClient();
  const subscribe = useCallback((onChange: () => void) => cache.getQueryCache().subscribe(onChange), [cache]);
  const count = useSyncExternalStore(subscribe, () => countLeftOut(cache));
  return (
    count > 0 && (
      <p role="status" className="work-warning">
        {t('frame.leftOut', { count })}
      </p>
    )
  );
}
