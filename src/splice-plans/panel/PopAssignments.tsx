import type { User } from '../../core/contracts/accounts.ts';
import {
  type PopSpliceAssignment,
  PopSpliceAssignmentPage,
  type PopSplicePlan,
} from '../../core/contracts/splicePlans.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { planKinds } from '../planKinds.ts';
import { namePlanTube } from '../planTubes.ts';
import { SpliceProgressToggle } from '../progress/SpliceProgressToggle.tsx';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { AssignmentList } from './AssignmentList.tsx';
import { SpliceTools } from './SpliceTools.tsx';

interface Props {
  readonly projectId: string;
  readonly plan: PopSplicePlan;
  readonly user: Pick<User, 'role'>;
  readonly comment: (assignment: PopSpliceAssignment) => void;
}

/** The splices of a POP's plan, each with its position on an EVS. */
export function PopAssignments(props: Props) {
  const { projectId, plan } = props;
  return (
    <AssignmentList
      kind={planKinds.Pop}
      projectId={projectId}
      plan={plan}
      contract={PopSpliceAssignmentPage}
      hasSearch
    >
      {(rows) => (
        <div className="splice-cards">
          {rows.map((assignment) => (
            <Card key={assignment.id} {...props} assignment={assignment} />
          ))}
        </div>
      )}
    </AssignmentList>
  );
}

function Card({
  projectId,
  plan,
  user,
  comment,
  assignment,
}: Props & { readonly assignment: PopSpliceAssignment }) {
  const { t } = useTexts();
  const { name } = usePlanCableNames();
  const { cable, sourceTube, evs, cassette, position, rezizFrom, rezizTo, note, source } = assignment;
  const unclear = t('pop.requiresClarification');
  const title = `${name(cable.id, cable.cableDesignation)} · ${namePlanTube(plan.cables, sourceTube, 'source')}`;
  const place = [
    `EVS ${evs?.number ?? unclear}`,
    `${t('pop.cassette')} ${cassette?.number ?? unclear}`,
    `${t('pop.position')} ${position?.code ?? unclear}`,
  ];
  return (
    <article className="panel">
      <h3>{title}</h3>
      <p>{place.join(' · ')}</p>
      {rezizFrom !== null && rezizTo !== null && (
        <p className="soft">{t('pop.rezizRange', { from: rezizFrom, to: rezizTo })}</p>
      )}
      {assignment.needsClarification && <p className="field-error">{unclear}</p>}
      <div className="splice-state">
        <SpliceProgressToggle
          projectId={projectId}
          assignment={assignment}
          label={title}
          active={plan.active}
        />
        <SpliceTools
          projectId={projectId}
          plan={plan}
          assignment={assignment}
          label={title}
          user={user}
          onComment={() => comment(assignment)}
        />
      </div>
      {note && <p className="written">{note}</p>}
      {source?.sourceDocumentId && (
        <small>
          {t('pop.sourcePage')}: {source.sourcePage ?? t('notSpecified')} · {source.sourceReference}
        </small>
      )}
    </article>
  );
}
