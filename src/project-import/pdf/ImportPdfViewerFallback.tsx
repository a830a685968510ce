import { X } from 'lucide-react';
import type { ComponentProps } from 'react';
import { IconButton } from '../../core/ui/IconButton.tsx';
import { LoadingIndicator } from '../../core/ui/LoadingIndicator.tsx';
import type { FallbackProps } from '../../core/ui/onDemand.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ImportPdfViewer } from './ImportPdfViewer.tsx';

/** Shown while the viewer is loading. It can be closed as well, since it covers the whole screen on a phone. */
export function ImportPdfViewerFallback(props: FallbackProps<ComponentProps<typeof ImportPdfViewer>>) {
  const { screen, hasFailed, onRetry } = props;
  const { t } = useTexts();
  return (
    <section aria-label={t('projectImport.pdfViewer.title')}>
      <div className="heading">
        <h2>{t('projectImport.pdfViewer.title')}</h2>
        {screen.onClose && (
          <IconButton icon={X} label={t('projectImport.pdfViewer.close')} onPress={screen.onClose} />
        )}
      </div>
      {hasFailed ? (
        <div role="alert" className="error-state">
          <p>{t('projectImport.pdfViewer.loadError')}</p>
          <button type="button" onClick={onRetry}>
            {t('retry')}
          </button>
        </div>
      ) : (
        <LoadingIndicator label={t('projectImport.pdfViewer.loading')} />
      )}
    </section>
  );
}
