import { useQuery } from '@tanstack/react-query';
import { Link, useParams } from 'react-router';
import { ApiError } from '../../core/api/ApiError.ts';
import type { User } from '../../core/contracts/accounts.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { nameCable, nameCableBesideEnds } from '../../core/display/nameCable.ts';
import { ObjectHeader } from '../../core/ui/ObjectHeader.tsx';
import { QueryState } from '../../core/ui/QueryState.tsx';
import { BackLink } from '../../editing/BackLink.tsx';
import { CableEndPanel } from '../../editing/cables/CableEndPanel.tsx';
import { CableLabel } from '../../editing/cables/CableLabel.tsx';
import { cableQuery } from '../../editing/cables/cableQueries.ts';
import { useCablesAt } from '../../editing/cables/useCablesAt.ts';
import { ObjectEditTools } from '../../editing/dialog/ObjectEditTools.tsx';
import { useShownRecord } from '../../editing/useShownRecord.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { RouteTracePanel } from '../../views/trace/RouteTracePanel.tsx';
import { TopologyChangeEditor } from './topology/TopologyChangeEditor.tsx';
import '../objects.css';
import { CableAllocationPanel } from './CableAllocationPanel.tsx';
import { CableConstruction } from './CableConstruction.tsx';
import { CableLengthPanel } from './CableLengthPanel.tsx';
import { CableTubes } from './CableTubes.tsx';
import { TransferToPop } from './TransferToPop.tsx';

export function CableScreen({ user }: { readonly user: User }) {
  const { t } = useTexts();
  const { id: projectId = '', connectionId = '' } = useParams();
  const query = useQuery({
    ...cableQuery({ projectId, id: connectionId }),
    refetchInterval: 30_000,
  });
  const cable = useShownRecord(query);
  const beside = useCablesAt(projectId, cable?.ends[0]?.endpoint);
  if (!cable) {
    const isGone = query.error instanceof ApiError && query.error.status === 404;
    return (
      <>
        <QueryState query={query} />
        {isGone && <FormerCable projectId={projectId} id={connectionId} />}
      </>
    );
  }

  const isAdmin = user.role === 'ADMIN';
  const formerLine = cable.legacyLabel && cleanLabel(cable.lineIdentifier, '');
  return (
    <>
      <BackLink to={`/projects/${projectId}?tab=muffen`} label="backToProject" />
      <ObjectHeader
        eyebrow={t('reziz.physicalCable')}
        title={nameCable(cable, beside)}
        subtitle={<CableLabel cable={cable} withoutName />}
      >
        {formerLine && (
          <p className="soft">
            {t('reziz.legacy')}: {formerLine}
          </p>
        )}
        <QueryState query={query} />
      </ObjectHeader>
      <CableLengthPanel cable={cable} />
      <CableAllocationPanel cable={cable} name={nameCableBesideEnds(cable, beside)} />
      <RouteTracePanel projectId={projectId} kind="CableConnection" objectId={cable.id} />
      {isAdmin && <CableConstruction cable={cable} />}
      {isAdmin && <TransferToPop cable={cable} />}
      <div className="cable-ends">
        {cable.ends.map((end) => (
          <CableEndPanel key={end.id} projectId={projectId} cable={cable} end={end} user={user} />
        ))}
      </div>
      <CableTubes cable={cable} canName={isAdmin} />
      {isAdmin && <TopologyChangeEditor projectId={projectId} cable={cable} />}
      <ObjectEditTools projectId={projectId} kind="CableConnection" id={cable.id} canEdit={isAdmin} />
    </>
  );
}

/**
 * Links to the history of a cable that was removed or replaced: the stock or a bookmark may still lead to its page.
 */
function FormerCable({ projectId, id }: { readonly projectId: string; readonly id: string }) {
  const { t } = useTexts();
  return (
    <Link
      className="button"
      to={`/projects/${projectId}?tab=history&entityId=${id}&entityType=CableConnection`}
    >
      {t('stage322.fullHistory')}
    </Link>
  );
}
