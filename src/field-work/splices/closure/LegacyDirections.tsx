import { Link } from 'react-router';
import type { FieldPlan, PackageCable } from '../../../core/contracts/offlinePackage.ts';
import type { WorkAssignment } from '../../../core/contracts/work.ts';
import { cableLabelFromObject } from '../../../core/display/cableLabelFromObject.ts';
import { cleanLabel } from '../../../core/display/cleanLabel.ts';
import type { formatReading } from '../../../core/display/decimals.ts';
import { formatMetres } from '../../../core/display/formatMetres.ts';
import { groupBy } from '../../../core/display/groupBy.ts';
import { nameSplicedTube } from '../../../core/display/nameSplicedTube.ts';
import { cableMarkerLength } from '../../../editing/cables/cableEnds.ts';
import { useTexts } from '../../../translations/useTexts.ts';
import { countSplices } from '../../object/countSplices.ts';
import type { BlockProps } from '../../object/ObjectWork.ts';
import { SpliceWorkCard } from '../../object/SpliceWorkCard.tsx';
import { directionCableOf, groupLegacyCables, type LegacyCable } from './groupLegacyCables.ts';

/** Lists the splices by cable. Replaces the diagram if the package contains too little data for it. */
export function LegacyDirections(props: BlockProps) {
  const { t } = useTexts();
  const { object, snapshot, remaining } = props.work;
  const { assignments = [] } = object;
  const { cables } = remaining;
  const groups = groupLegacyCables(assignments, cables);
  const elsewhere = assignments.filter((assignment) => {
    const directionId = directionCableOf(assignment, cables);
    return !cables.some(({ id }) => id === directionId);
  });
  return (
    <>
      {snapshot.fieldPlan === null && <p className="panel soft">{t('fieldPlan.noPlan')}</p>}
      {groups.map(([groupId, ofGroup]) => (
        <LegacyGroup key={groupId} {...props} groupId={groupId} cables={ofGroup} isFew={groups.length <= 2} />
      ))}
      {elsewhere.length > 0 && (
        <section className="panel">
          {elsewhere.map((assignment) => (
            <SpliceWorkCard key={assignment.id} {...props} assignment={assignment} />
          ))}
        </section>
      )}
      <ReservesByCable reserves={snapshot.fieldPlan?.reserves ?? []} cables={cables} objectId={object.id} />
      {snapshot.fieldPlan === undefined && <p className="panel soft">{t('fieldPlan.oldPackage')}</p>}
    </>
  );
}

interface GroupProps extends BlockProps {
  readonly groupId: string;
  readonly cables: readonly LegacyCable[];
  readonly isFew: boolean;
}

function LegacyGroup({ groupId, cables, isFew, ...props }: GroupProps) {
  const { t } = useTexts();
  const { object, snapshot, latest, remaining } = props.work;
  const [first, ...others] = cables;
  if (!first) return null;
  const assignments = [...new Set(cables.flatMap((entry) => entry.assignments))];
  const { done, total } = countSplices(assignments, latest);
  const peer = first.cable.endpoints?.find((endpoint) => endpoint && endpoint.id !== object.id);
  const peerName = [cleanLabel(peer?.label, ''), cleanLabel(peer?.address, '')].filter(Boolean).join(' · ');
  const cableName = cableLabelFromObject(first.cable, object.id, remaining.cables);
  const isAnyHere = cables.some(({ cable, assignments: ofCable }) =>
    ofCable.some((assignment) => directionCableOf(assignment, remaining.cables) === cable.id),
  );
  const isSingle = others.length === 0;
  const reserves = (snapshot.fieldPlan?.reserves ?? []).filter(({ connectionId }) =>
    cables.some(({ cable }) => cable.id === connectionId),
  );
  return (
    <details
      id={isSingle ? `field-direction-${first.cable.id}` : `field-${groupId.replace(':', '-')}`}
      className="panel fold"
      open={isFew && isAnyHere}
    >
      <summary>
        <span>
          <b>{isSingle ? cableName : peerName || cableName}</b> · {t('fieldPlan.welded')}{' '}
          {snapshot.fieldPlan ? `${done}/${total}` : '—'}
          {isSingle && <CableState {...props} cable={first.cable} />}
          {!isSingle && reserves.length > 0 && ` · ${t('fieldPlan.reserve')} ${reserves.length}`}
        </span>
      </summary>
      {cables.map((entry) => (
        <div key={entry.cable.id} id={isSingle ? undefined : `field-direction-${entry.cable.id}`}>
          {!isSingle && (
            <h3>
              {cableLabelFromObject(entry.cable, object.id, remaining.cables)}
              <CableState {...props} cable={entry.cable} />
            </h3>
          )}
          <FieldDirectionDetails {...props} entry={entry} />
        </div>
      ))}
    </details>
  );
}

/** Shows whether the cable is prepared for splicing, and how many of its tubes are kept in reserve. */
function CableState({ work, cable }: Pick<BlockProps, 'work'> & { readonly cable: PackageCable }) {
  const { t } = useTexts();
  const snapshot = work.remaining.snapshot ?? work.snapshot;
  const direction = snapshot.works?.find(({ connectionId }) => connectionId === cable.id);
  const reserves = snapshot.fieldPlan?.reserves.filter(({ connectionId }) => connectionId === cable.id) ?? [];
  const parts = [
    direction && t(direction.prepared ? 'fieldPlan.prepared' : 'fieldPlan.unprepared'),
    direction?.local && t('compactWork.pending'),
    reserves.length > 0 && `${t('fieldPlan.reserve')} ${reserves.length}`,
  ];
  return parts.filter((part) => part).map((part) => ` · ${part}`);
}

function FieldDirectionDetails({ entry, ...props }: BlockProps & { readonly entry: LegacyCable }) {
  const { t } = useTexts();
  const { object, stored, remaining } = props.work;
  const { cable, assignments } = entry;
  const project = `/projects/${stored.project.id}`;
  const length = cableMarkerLength(cable);
  const metres = (value: Parameters<typeof formatReading>[0]) =>
    value === null || value === undefined || value === '' ? t('notSpecified') : formatMetres(value);
  const isHere = (assignment: WorkAssignment) => directionCableOf(assignment, remaining.cables) === cable.id;
  const nameOther = (assignment: WorkAssignment) => {
    const otherId = directionCableOf(assignment, remaining.cables);
    return cableLabelFromObject(
      remaining.cables.find(({ id }) => id === otherId),
      object.id,
      remaining.cables,
    );
  };
  return (
    <>
      <p>
        <Link to={`${project}/cables/${cable.id}`}>{t('fieldPlan.meter')}</Link> · {metres(length)}
      </p>
      {cable.ends.map((end) => (
        <p key={end.id} className="soft">
          {t(end.side === 'A' ? 'offlineField.markerStart' : 'offlineField.markerEnd')} · {metres(end.marker)}{' '}
          · {t(end.physicalLabelInstalled ? 'fieldPlan.labelInstalled' : 'fieldPlan.labelMissing')}
        </p>
      ))}
      {assignments
        .filter((assignment) => !isHere(assignment))
        .map((assignment) => (
          <p key={assignment.id}>
            {nameSplicedTube(assignment, 'source', remaining.cables)} → {nameOther(assignment)} ·{' '}
            {nameSplicedTube(assignment, 'target', remaining.cables)}{' '}
            <Link to={`${project}/splices/${assignment.id}`}>{t('work.openTask')}</Link>
          </p>
        ))}
      {assignments.filter(isHere).map((assignment) => (
        <SpliceWorkCard key={assignment.id} {...props} assignment={assignment} />
      ))}
    </>
  );
}

interface ReservesProps {
  readonly reserves: FieldPlan['reserves'];
  readonly cables: readonly PackageCable[];
  readonly objectId: string;
}

function ReservesByCable({ reserves, cables, objectId }: ReservesProps) {
  const { t } = useTexts();
  if (reserves.length === 0) return null;
  return (
    <section className="panel">
      <h2>{t('fieldPlan.reserves')}</h2>
      {[...groupBy(reserves, ({ connectionId }) => connectionId ?? '')].map(([connectionId, ofCable]) => (
        <p key={connectionId}>
          {cableLabelFromObject(
            cables.find(({ id }) => id === connectionId),
            objectId,
            cables,
          )}{' '}
          · {t('fieldPlan.groups')}{' '}
          {ofCable
            .map(({ number }) => number ?? 0)
            .sort((a, b) => a - b)
            .join(', ')}
        </p>
      ))}
    </section>
  );
}
