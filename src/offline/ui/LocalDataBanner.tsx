import { useParams } from 'react-router';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useOfflineData } from '../hooks/useOfflineData.ts';
import { describeExpiries } from '../packages/describeExpiry.ts';
import { summarizeQueue } from '../queue/summarizeQueue.ts';

/** Says how much data of the device the screen shows, and how old it is. Hidden while the server is used. */
export function LocalDataBanner() {
  const { t, locale } = useTexts();
  const { id: projectId } = useParams();
  const { localOnly, ready, packages, expired = [], operations } = useOfflineData();
  if (!localOnly) return null;
  if (!ready) return <p className="work-warning">{t('loading')}</p>;
  const objects = packages.reduce((sum, { objectCount }) => sum + objectCount, 0);
  const shown = packages.filter(({ project }) => project.id === projectId);
  const [oldest] = (shown.length > 0 ? shown : packages)
    .map(({ serverProgressAt, issuedAt }) => serverProgressAt ?? issuedAt)
    .sort();
  const parts = [
    t('offlineNav.localData', { count: objects }),
    t('offlineField.pending', { count: summarizeQueue(operations).unfinished }),
    oldest && t('offlineNav.asOf', { time: formatDateTime(oldest, locale) }),
    packages.some(({ preparation }) => !preparation?.complete) && t('deviceOffline.partialData'),
    packages.length === 0 && expired.length === 0 && t('offlineNav.noProjects'),
    projectId === undefined && expired.length > 0 && describeExpiries(expired),
  ];
  return (
    <p role="status" className="work-warning">
      {parts.filter(Boolean).join(' · ')}
    </p>
  );
}
