import { Loader } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';

/** Stands for a whole page or list while it loads, and takes about the room that it will take. */
export function LoadingState() {
  const { t } = useTexts();
  return (
    <div className="loading-state">
      <p role="status" className="loading">
        <Loader size={22} className="spinning" aria-hidden />
        {t('loading')}
      </p>
      <span className="skeleton" />
      <span className="skeleton" />
      <span className="skeleton" />
    </div>
  );
}
