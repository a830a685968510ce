import { useId } from 'react';
import { apiPath } from '../../core/api/apiPath.ts';
import {
  type CloudConfig,
  CloudJobAnswer,
  CloudTestResult,
  hasSucceeded,
  PhotoUploadResult,
} from '../../core/contracts/cloudStorage.ts';
import { REPORT_TIME_ZONE } from '../../core/display/berlinDay.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { searchCloudJob } from './searchCloudJob.ts';
import { type CloudOutcomes, useCloudCommand, withDetail } from './useCloudOutcomes.ts';

interface Props {
  readonly config: CloudConfig;
  /** The provider selected in the form. It may not be saved yet. */
  readonly chosenProvider: string;
  readonly outcomes: CloudOutcomes;
}

const searchBackup = searchCloudJob(({ kind }) => kind === 'BACKUP');

/** Commands for the cloud. They use the stored settings, even if the form contains others. */
export function CloudCommands({ config, chosenProvider, outcomes }: Props) {
  const { t } = useTexts();
  const { tell } = outcomes;
  const isInUse = config.enabled && config.provider !== 'NONE';
  const reasonId = useId();
  const describedBy = isInUse ? undefined : reasonId;

  const test = useCloudCommand(outcomes, CloudTestResult, ({ ok, details, error }) =>
    tell(
      ok ? withDetail(t('cloudStorage.testOk'), details) : withDetail(t('cloudStorage.testFailed'), error),
      !ok,
    ),
  );
  const uploadPhotos = useCloudCommand(outcomes, PhotoUploadResult, (counts) =>
    tell(t('cloudStorage.syncPhotosResult', counts), counts.failed > 0),
  );
  const backUp = useCloudCommand(outcomes, CloudJobAnswer, ({ job }) =>
    hasSucceeded(job)
      ? tell(t('cloudStorage.backupNowSuccess', { path: job.remotePath }))
      : tell(withDetail(t('cloudStorage.backupNowFailed'), job.lastError), true),
  );

  return (
    <div className="cloud-commands">
      <div className="actions">
        <RunButton
          isRunning={test.isPending}
          disabled={chosenProvider === 'NONE'}
          aria-describedby={describedBy}
          onClick={() => test.run(apiPath`/cloud/test`, 'repeatable', { changesNothing: true })}
        >
          {t(test.isPending ? 'loading' : 'cloudStorage.testBtn')}
        </RunButton>
        <RunButton
          isRunning={uploadPhotos.isPending}
          disabled={!isInUse}
          aria-describedby={describedBy}
          onClick={() => uploadPhotos.run(apiPath`/cloud/sync/photos`, 'repeatable')}
        >
          {t('cloudStorage.syncPhotosBtn')}
        </RunButton>
        <RunButton
          isRunning={backUp.isPending}
          disabled={!isInUse}
          aria-describedby={describedBy}
          onClick={() => backUp.run(apiPath`/cloud/backup/now`, searchBackup)}
        >
          {t('cloudStorage.backupNowBtn')}
        </RunButton>
        {!isInUse && (
          <small id={reasonId} className="off-reason">
            {t('cloudStorage.errors.CLOUD_PROVIDER_NOT_CONFIGURED')}
          </small>
        )}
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
