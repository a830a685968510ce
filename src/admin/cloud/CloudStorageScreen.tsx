import { useQuery } from '@tanstack/react-query';
import { ChevronDown } from 'lucide-react';
import { useRef } from 'react';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import type { CloudConfig } from '../../core/contracts/cloudStorage.ts';
import { ErrorState } from '../../core/ui/ErrorState.tsx';
import { KeepMounted } from '../../core/ui/KeepMounted.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { VersionedForm } from '../../editing/forms/VersionedForm.tsx';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { CloudCommands } from './CloudCommands.tsx';
import { CloudJobLog } from './CloudJobLog.tsx';
import { CloudOutcomeLine } from './CloudOutcomeLine.tsx';
import { ConnectionSection } from './ConnectionSection.tsx';
import { cloudConfigQuery } from './cloudConfigQuery.ts';
import { ScheduleFields } from './ScheduleFields.tsx';
import { UploadCounters } from './UploadCounters.tsx';
import { useCloudForm } from './useCloudForm.ts';
import { useCloudOutcomes } from './useCloudOutcomes.ts';
import './cloud.css';

interface Props {
  readonly user: User;
}

/** Where the company's photos, reports and backups are stored in addition to the server. */
export function CloudStorageScreen({ user }: Props) {
  const { localOnly } = useOfflineData();
  if (user.role !== 'ADMIN') return <ErrorState error={new ApiError(403, 'FORBIDDEN')} />;
  return (
    <KeepMounted isAway={localOnly} notice={<ConnectionRequiredNotice />}>
      <CloudStorage />
    </KeepMounted>
  );
}

function CloudStorage() {
  const { localOnly } = useOfflineData();
  const reading = useQuery({ ...cloudConfigQuery(), enabled: !localOnly });
  return (
    <>
      {reading.data && <CloudPage config={reading.data} />}
      <QueryState query={reading} />
    </>
  );
}

function CloudPage({ config }: { readonly config: CloudConfig }) {
  const { t } = useTexts();
  const outcomes = useCloudOutcomes();
  const log = useRef<HTMLElement>(null);
  const form = useCloudForm(config, outcomes);
  return (
    <>
      <PageHeader title={t('cloudStorage.title')} description={t('cloudStorage.subtitle')} />
      {outcomes.last && <CloudOutcomeLine key={outcomes.last.number} outcome={outcomes.last} />}
      <button
        type="button"
        className="v-mobile-only cloud-jump"
        onClick={() => log.current?.scrollIntoView({ behavior: 'smooth' })}
      >
        <UploadCounters queue={config.queue} />
        <ChevronDown size={20} aria-hidden />
        <span className="read-out">{t('cloudStorage.jobsSection')}</span>
      </button>
      <div className="cloud-columns">
        <ConnectionSection form={form} config={config} />
        <section className="panel">
          <h2>{t('cloudStorage.automationSection')}</h2>
          {/* The outcome of a save is shown in the same place as that of a command. */}
          <VersionedForm
            form={{ ...form, isSaved: false }}
            saveLabel={t('cloudStorage.saveBtn')}
            showError={() => null}
          >
            <ScheduleFields form={form} />
          </VersionedForm>
          <CloudCommands config={config} chosenProvider={form.values.provider} outcomes={outcomes} />
        </section>
      </div>
      <CloudJobLog queue={config.queue} outcomes={outcomes} place={log} />
    </>
  );
}
