import { useNavigate, useParams, useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import type { WorkObject, WorkObjectKind } from '../../core/contracts/work.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { LoadingState } from '../../core/ui/LoadingState.tsx';
import { PageHeader } from '../../core/ui/PageHeader.tsx';
import { useMissingText } from '../../offline/hooks/useMissingText.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { applyPendingOperations } from '../../offline/packages/applyPendingOperations.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';
import { ConnectionRequiredNotice } from '../../offline/ui/ConnectionRequiredNotice.tsx';
import { LocalDataBanner } from '../../offline/ui/LocalDataBanner.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ProjectMapScreen } from '../../views/map/ProjectMapScreen.tsx';
import { TopologyCadScreen } from '../../views/topology/TopologyCadScreen.tsx';
import { ProjectOverview } from '../ProjectOverview.tsx';
import { SmartObjectList } from '../remaining/SmartObjectList.tsx';
import { PackageActivity, PackageCables, PackageComments, PackageSplices } from './PackageRecords.tsx';

/** Shows a project from its package while the server can't be used. */
export function OfflineProjectScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { id = '', section } = useParams();
  const [parameters] = useSearchParams();
  const offline = useOfflineData();
  const tab = section ?? parameters.get('tab') ?? 'overview';
  const stored = findStoredPackage(offline, id);
  const missingText = useMissingText(id);
  if (!offline.ready) return <LoadingState />;
  if (!stored) {
    return (
      <>
        <PageHeader title={t('projects')} />
        <p role="status">{missingText}</p>
      </>
    );
  }
  if (tab === 'overview') {
    return (
      <>
        <LocalDataBanner />
        <ProjectOverview projectId={id} user={user} project={stored.project} />
      </>
    );
  }
  if (tab === 'topology') return <TopologyCadScreen user={user} />;
  if (tab === 'map') return <ProjectMapScreen user={user} />;
  return (
    <>
      <PageHeader title={stored.project.name ?? t('projects')} description={stored.project.locality} />
      <LocalDataBanner />
      <PackageSection stored={stored} tab={tab} />
    </>
  );
}

const listedKinds: Readonly<Record<string, readonly WorkObjectKind[] | undefined>> = {
  kvz: ['Kvz'],
  muffen: ['Muffe'],
  popEvs: ['Pop'],
  'work.title': ['Kvz', 'Muffe', 'Pop'],
};

function PackageSection({ stored, tab }: { readonly stored: StoredPackage; readonly tab: string }) {
  const { t } = useTexts();
  const { operations } = useOfflineData();
  const navigate = useNavigate();
  const open = ({ kind, id }: WorkObject) => void navigate(objectPath(stored.project.id, kind, id));
  const kinds = Object.hasOwn(listedKinds, tab) ? listedKinds[tab] : undefined;
  if (kinds) {
    return kinds.map((kind) => (
      <SmartObjectList
        key={kind}
        workPackage={stored}
        kind={kind}
        pageName={kinds.length > 1 ? `${kind}Page` : undefined}
        operations={operations}
        offline
        canonical
        onOpen={open}
      />
    ));
  }
  const records = listRecords(stored, tab, operations);
  if (!records) return <ConnectionRequiredNotice />;
  return (
    <>
      {!stored.preparation?.complete && <small>{t('remaining.offlineScope')}</small>}
      {records}
    </>
  );
}

function listRecords(stored: StoredPackage, tab: string, operations: readonly QueuedOperation[]) {
  switch (tab) {
    case 'cables':
      return <PackageCables stored={applyPendingOperations(stored, operations)} />;
    case 'splices':
      return <PackageSplices stored={stored} />;
    case 'comments':
      return <PackageComments stored={stored} />;
    case 'history':
      return <PackageActivity stored={stored} />;
    default:
      return undefined;
  }
}
