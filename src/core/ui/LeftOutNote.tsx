import { useQueryClient } from '@tanstack/react-query';
import { useCallback, useSyncExternalStore } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import { countLeftOut } from '../api/readAnswerForQuery.ts';

/** Tells on every screen how many records of its lists this version couldn't read. */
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
