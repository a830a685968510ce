import { RotateCw } from 'lucide-react';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly query: { readonly isFetching: boolean; readonly refetch: () => Promise<unknown> };
}

/** Refetches an object without waiting for the next poll. */
export function RefreshButton({ query }: Props) {
  const { t } = useTexts();
  return (
    <button
      type="button"
      className="icon"
      aria-label={t('refresh')}
      title={t('refresh')}
      onClick={() => void query.refetch()}
    >
      <RotateCw size={22} className={query.isFetching ? 'spinning' : undefined} aria-hidden />
    </button>
  );
}
