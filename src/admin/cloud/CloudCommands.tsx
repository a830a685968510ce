import { apiPath } from '../../core/api/apiPath.ts';
import {
  type CloudConfig,
  CloudJobAnswer,
  CloudTestResult,
  PhotoUploadResult,
} from '../../core/contracts/cloudStorage.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { type CloudOutcomes, useCloudCommand } from './useCloudOutcomes.ts';

interface Props {
  readonly config: CloudConfig;
  /** In the form; perhaps not saved yet. */
  readonly chosenProvider: string;
  readonly outcomes: CloudOutcomes;
}

/** They all work with what is stored, whatever stands in the form. */
export function CloudCommands({ config, chosenProvider, outcomes }: Props) {
  const { t } = useTexts();
  const { tell } = outcomes;
  const isInUse = config.enabled && config.provider !== 'NONE';

  const test = useCloudCommand(outcomes, CloudTestResult, ({ ok, details, error }) =>
    tell(
      ok ? withReason(t('cloudStorage.testOk'), details) : withReason(t('cloudStorage.testFailed'), error),
      !ok,
    ),
  );
  const uploadPhotos = useCloudCommand(outcomes, PhotoUploadResult, (counts) =>
    tell(t('cloudStorage.syncPhotosResult', counts), counts.failed > 0),
  );
  const backUp = useCloudCommand(outcomes, CloudJobAnswer, ({ job }) =>
    job.status === 'SUCCEEDED'
      ? tell(t('cloudStorage.backupNowSuccess', { path: job.remotePath }))
      : tell(withReason(t('cloudStorage.backupNowFailed'), job.lastError), true),
  );

  return (
    <div className="cloud-commands">
      <div className="actions">
        <button
          type="button"
          disabled={test.isPending || chosenProvider === 'NONE'}
          onClick={() => test.run(apiPath`/cloud/test`)}
        >
          {t(test.isPending ? 'loading' : 'cloudStorage.testBtn')}
        </button>
        <button
          type="button"
          disabled={uploadPhotos.isPending || !isInUse}
          aria-busy={uploadPhotos.isPending}
          onClick={() => uploadPhotos.run(apiPath`/cloud/sync/photos`)}
        >
          {t('cloudStorage.syncPhotosBtn')}
        </button>
        <button
          type="button"
          disabled={backUp.isPending || !isInUse}
          aria-busy={backUp.isPending}
          onClick={() => backUp.run(apiPath`/cloud/backup/now`)}
        >
          {t('cloudStorage.backupNowBtn')}
        </button>
      </div>
      <LastTest config={config} />
    </div>
  );
}

function LastTest({ config }: { readonly config: CloudConfig }) {
  const { t, locale } = useTexts();
  const { lastTestAt, lastTestStatus, lastTestError } = config;
  if (!lastTestAt) return null;
  const summary = t('cloudStorage.lastTestSummary', {
    status: lastTestStatus ?? '—',
    date: formatDateTime(lastTestAt, locale, REPORT_TIME_ZONE),
  });
  return <p className="soft">{lastTestError ? `${summary} · ${lastTestError}` : summary}</p>;
}

function withReason(text: string, reason: string | null | undefined): string {
  return reason ? `${text}: ${reason}` : text;
}
