import type { User } from '../../core/contracts/accounts.ts';
import {
  type MuffeSpliceAssignment,
  MuffeSpliceAssignmentPage,
  type MuffeSplicePlan,
} from '../../core/contracts/splicePlans.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { planKinds } from '../planKinds.ts';
import { namePlanTube } from '../planTubes.ts';
import { MuffeSpliceProgressToggle } from '../progress/MuffeSpliceProgressToggle.tsx';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { ApprovedReserveList } from './ApprovedReserveList.tsx';
import { AssignmentList } from './AssignmentList.tsx';
import { SpliceTools } from './SpliceTools.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: MuffeSplicePlan;
  readonly user: Pick<User, 'role'>;
  readonly comment: (scope: string, label: string) => void;
}

const columns = ['kvzCable', 'bd', 'trunk', 'hkBd', 'allocation', 'execution'] as const;

/** The splices of a closure's plan in a table, and the reserves below it. */
export function MuffeAssignments(props: Props) {
  const { projectId, plan } = props;
  const { t } = useTexts();
  const { nameWithFarEnd } = usePlanCableNames();
  const withReserve = plan.status === 'DRAFT' ? [] : plan.cables.filter(({ reserved }) => reserved > 0);
  return (
    <>
      <AssignmentList
        kind={planKinds.Muffe}
        projectId={projectId}
        plan={plan}
        contract={MuffeSpliceAssignmentPage}
      >
        {(rows) => (
          <table className="v-data-table splice-table">
            <thead>
              <tr>
                {columns.map((column) => (
                  <th key={column} scope="col">
                    {t(`pop.columns.${column}`)}
                  </th>
                ))}
              </tr>
            </thead>
            <tbody>
              {rows.map((assignment) => (
                <Row key={assignment.id} {...props} assignment={assignment} />
              ))}
            </tbody>
          </table>
        )}
      </AssignmentList>
      {withReserve.length > 0 && (
        <section className="panel plan-reserves">
          {withReserve.map(({ connectionId, cable }) => (
            <ApprovedReserveList
              key={connectionId}
              projectId={projectId}
              plan={plan}
              connectionId={connectionId}
              label={nameWithFarEnd(connectionId, cable.cableDesignation)}
            />
          ))}
        </section>
      )}
    </>
  );
}

function Row({
  projectId,
  plan,
  user,
  comment,
  assignment,
}: Props & { readonly assignment: MuffeSpliceAssignment }) {
  const { t } = useTexts();
  const { name, nameFarEnd } = usePlanCableNames();
  const { id, source, target, note } = assignment;
  const sourceCable = name(source.connectionId, source.cableLabel);
  const sourceTube = namePlanTube(plan.cables, source, 'source');
  const targetTube = namePlanTube(plan.cables, target, 'target');
  const label = `${sourceCable} / ${sourceTube} → ${targetTube}`;
  return (
    <tr>
      <td data-label={t('pop.columns.kvzCable')}>
        <span>
          {name(target.connectionId, target.cableLabel)} <small>{nameFarEnd(target.connectionId)}</small>
        </span>
      </td>
      <td data-label={t('pop.columns.bd')}>{targetTube}</td>
      <td data-label={t('pop.columns.trunk')}>
        <span>
          {sourceCable} <small>{nameFarEnd(source.connectionId)}</small>
        </span>
      </td>
      <td data-label={t('pop.columns.hkBd')}>{sourceTube}</td>
      <td data-label={t('pop.columns.allocation')}>{t('pop.spliceAllocation')}</td>
      <td data-label={t('pop.columns.execution')}>
        <div className="splice-state">
          <MuffeSpliceProgressToggle
            projectId={projectId}
            assignment={assignment}
            label={label}
            active={plan.active}
          />
          <SpliceTools
            projectId={projectId}
            plan={plan}
            assignment={assignment}
            label={label}
            user={user}
            onComment={() => comment(`assignment:${id}`, `${t('reziz.revision')} ${plan.revision}: ${label}`)}
          />
          {note && <p className="written">{note}</p>}
        </div>
      </td>
    </tr>
  );
}
