import { RotateCw, TriangleAlert } from 'lucide-react';
import { useTexts } from '../translations/useTexts.ts';

/**
 * Replaces content that failed to render. Uses neither the router nor queries, since these may have failed, too.
 */
export function CrashNotice() {
  const { t } = useTexts();
  return (
    <section role="alert" className="panel crash">
      <TriangleAlert size={32} aria-hidden />
      <h1>{t('errors.UI_CRASH_TITLE')}</h1>
      <p>{t('errors.UI_CRASH_BODY')}</p>
      <div className="actions">
        <button type="button" className="primary" onClick={() => window.location.reload()}>
          <RotateCw size={20} aria-hidden />
          {t('retry')}
        </button>
        <a href="/home" className="button">
          {t('screenNav.home')}
        </a>
      </div>
    </section>
  );
}
