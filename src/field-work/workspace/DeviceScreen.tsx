import { ArrowLeft } from 'lucide-react';
import { Link } from 'react-router';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { ObjectWorkView } from '../object/ObjectWorkView.tsx';
import { QueueTab } from '../queue/QueueTab.tsx';
import { DeviceActions } from './DeviceActions.tsx';
import { DeviceFacts } from './DeviceFacts.tsx';
import { DeviceLinks } from './DeviceLinks.tsx';
import { type OpenProps, OpenWorkspace } from './OpenWorkspace.tsx';
import { PackagesTab } from './PackagesTab.tsx';
import { FIELD_TABS, type FieldAddress } from './useFieldAddress.ts';

interface Props extends OpenProps {
  readonly address: FieldAddress;
}

/**
 * The device screen at `/offline`: the stored projects, the queue and its conflicts, or one object with all its
 * work on one page.
 */
export function DeviceScreen({ identity, device, actions, address }: Props) {
  const { t } = useTexts();
  const { operations, packages } = device;
  const { projectId, objectId, cableId, assignmentId, tab } = address;
  const isAtObject = tab === 'packages' && Boolean(objectId ?? cableId ?? assignmentId);
  const isTrashed = packages.some(({ project, deleted }) => project.id === projectId && deleted);
  const ofDevice = (
    <>
      <DeviceActions operations={operations} {...actions} />
      <DeviceFacts identity={identity} />
    </>
  );
  return (
    <>
      <FilterTabs
        items={FIELD_TABS.map((value) => ({ value, label: t(`offlineField.tabs.${value}`) }))}
        value={tab}
        onChange={address.openTab}
      />
      {isTrashed && !isAtObject && <p role="alert">{t('trash.offlineBlocked')}</p>}
      {tab !== 'packages' && <QueueTab key={tab} tab={tab} {...device} {...actions} />}
      {tab === 'packages' && !isAtObject && (
        <PackagesTab userId={identity.id} device={device} address={address} {...actions} />
      )}
      {isAtObject && (
        <>
          <Link className="button" to={`/offline?project=${projectId ?? ''}`}>
            <ArrowLeft size={20} aria-hidden />
            {t('offlineField.openPackage')}
          </Link>
          <OpenWorkspace
            device={device}
            actions={actions}
            projectId={projectId}
            ids={{ objectId, cableId, assignmentId }}
            missingText={t('offlineField.objectUnavailable')}
          >
            {(props) => <ObjectWorkView {...props} identity={identity} section={undefined} isRoute={false} />}
          </OpenWorkspace>
        </>
      )}
      {isDeviceFolded(address) ? (
        <CollapsibleSection title={t('offlineNav.storage')}>
          <div className="actions">
            <DeviceLinks identity={identity} />
          </div>
          {ofDevice}
        </CollapsibleSection>
      ) : (
        <section className="panel">{ofDevice}</section>
      )}
    </>
  );
}

/**
 * Whether everything about the device itself is folded away, since the screen is about a project, an object or the
 * queue.
 */
export function isDeviceFolded({ tab, projectId, objectId, cableId, assignmentId }: FieldAddress): boolean {
  return tab !== 'packages' || Boolean(projectId ?? objectId ?? cableId ?? assignmentId);
}
