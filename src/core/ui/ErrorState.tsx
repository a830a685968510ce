import { RotateCw } from 'lucide-react';
import { useTexts } from '../../translations/useTexts.ts';
import { focusParentOnUnmount } from './focusParentOnUnmount.ts';
import { useErrorText } from './useErrorText.ts';

interface Props {
  readonly error?: unknown;
  readonly onRetry?: () => void;
  readonly isRetrying?: boolean;
  /** The key below which the screen has its own error texts, if any. */
  readonly ownTexts?: string;
}

/** Replaces a page or list that couldn't be loaded. */
export function ErrorState({ error, onRetry, isRetrying = false, ownTexts }: Props) {
  const { t } = useTexts();
  const errorText = useErrorText(ownTexts);
  return (
    <section ref={focusParentOnUnmount} role="alert" className="error-state">
      <p>{errorText(error)}</p>
      {onRetry && (
        <button type="button" aria-busy={isRetrying} onClick={onRetry}>
          <RotateCw size={20} className={isRetrying ? 'spinning' : undefined} aria-hidden />
          {t('retry')}
        </button>
      )}
    </section>
  );
}
