import { Navigate, useSearchParams } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { useIsOnline } from '../../core/platform/useIsOnline.ts';
import { isHouseDistribution } from '../../offline/work/isHouseDistribution.ts';
import { useTexts } from '../../translations/useTexts.ts';
import type { WorkIds } from '../object/findOpenWork.ts';
import { findRefusedWork } from '../object/findRefusedWork.ts';
import { ObjectTaskMenu } from '../object/ObjectTaskMenu.tsx';
import { ObjectWorkView } from '../object/ObjectWorkView.tsx';
import { RefusedWorkLink } from '../remaining/RefusedWorkLink.tsx';
import { type OpenProps, OpenWorkspace } from './OpenWorkspace.tsx';
import { StorageNote } from './StorageNote.tsx';

/** The URL parameters of the page of an object, cable or splice. */
export interface FieldRoute extends WorkIds {
  readonly projectId: string;
  readonly section?: string;
}

interface Props extends OpenProps {
  readonly route: FieldRoute;
  readonly role: User['role'];
}

/** The pages of an object: its start page with the task tiles, one of its sections, or a single cable or splice. */
export function ObjectPages({ route, role, identity, device, actions }: Props) {
  const { t } = useTexts();
  const isOnline = useIsOnline();
  const [parameters] = useSearchParams();
  const { projectId, objectId, cableId, assignmentId } = route;
  const isObject = cableId === undefined && assignmentId === undefined;
  const place = (cableId && parameters.get('object')) || undefined;
  return (
    <>
      <OpenWorkspace
        device={device}
        actions={actions}
        projectId={projectId}
        ids={{ objectId: objectId ?? place, cableId, assignmentId }}
        missingText={t('offlineNav.objectUnavailable')}
      >
        {(props) => {
          const { object, snapshot } = props.work;
          const { id, kind } = object;
          const asked = parameters.get('fieldWork') === '1' ? spliceSections[kind] : undefined;
          const section = isObject ? (route.section ?? asked) : undefined;
          // The topology links to the splice map of every closure, but a house distribution has no splices.
          if (section === 'splice-map' && isHouseDistribution(object, snapshot)) {
            return <Navigate replace to={objectPath(projectId, kind, id)} />;
          }
          if (isObject && section === undefined) {
            return <ObjectTaskMenu work={props.work} canOpenDetails={role === 'ADMIN' && isOnline} />;
          }
          const refused = findRefusedWork(props.work, section);
          return (
            <>
              <ObjectWorkView {...props} identity={identity} section={section} isRoute />
              {refused && <RefusedWorkLink operation={refused} projectId={projectId} />}
            </>
          );
        }}
      </OpenWorkspace>
      <StorageNote operations={device.operations} />
    </>
  );
}

/** The section that the URL parameter `fieldWork` opens. */
const spliceSections = { Kvz: undefined, Muffe: 'splice-map', Pop: 'splice-plan' } as const;
