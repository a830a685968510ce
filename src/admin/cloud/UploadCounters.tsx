import type { CloudConfig } from '../../core/contracts/cloudStorage.ts';
import { useTexts } from '../../translations/useTexts.ts';

export function UploadCounters({ queue }: { readonly queue: CloudConfig['queue'] }) {
  const { t } = useTexts();
  return (
    <span className="cloud-counters">
      <span>
        {t('cloudStorage.queuePending')} <b>{queue.pending + queue.processing}</b>
      </span>
      <span>
        {t('cloudStorage.queueSucceeded')} <b>{queue.succeeded}</b>
      </span>
      <span className={queue.failed > 0 ? 'bad' : undefined}>
        {t('cloudStorage.queueFailed')} <b>{queue.failed}</b>
      </span>
    </span>
  );
}
