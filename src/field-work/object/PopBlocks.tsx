import { Link } from 'react-router';
import type { WorkAssignment } from '../../core/contracts/work.ts';
import { nameSplicedCable } from '../../core/display/nameSplicedCable.ts';
import { nameSplicedTube } from '../../core/display/nameSplicedTube.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { CompletedFold } from '../../core/ui/CompletedFold.tsx';
import { useOpenLines } from '../../core/ui/useOpenLines.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { countSplices } from './countSplices.ts';
import { FieldChecks } from './FieldChecks.tsx';
import { groupByEvs } from './groupByEvs.ts';
import { describePopInstallation } from './listFieldChecks.ts';
import type { BlockProps } from './ObjectWork.ts';
import { SpliceWorkCard } from './SpliceWorkCard.tsx';

export function PopInstallation(props: BlockProps) {
  const { object, snapshot } = props.work;
  const { t } = useTexts();
  return (
    <section className="panel">
      <h2>{t('screenNav.popTiles.installation')}</h2>
      <FieldChecks {...props} checks={[describePopInstallation(object, snapshot)]} />
    </section>
  );
}

/** The splices of a POP by EVS, cassette and position. */
export function EvsSplices(props: BlockProps) {
  const { t } = useTexts();
  const { object, stored, latest } = props.work;
  const assignmentsByEvs = groupByEvs(object.assignments ?? []);
  const lines = (object.assignments ?? []).map(({ id, progress }) => ({
    id,
    completed: progress.completed || latest('SPLICE_COMPLETE', id) !== undefined,
  }));
  const { isOpen } = useOpenLines(lines, object.id);
  return (
    <section className="panel">
      <h2>{t('screenNav.popTiles.evs')}</h2>
      {assignmentsByEvs.length === 0 && <p className="soft">{t('ui339.empty')}</p>}
      {assignmentsByEvs.map(([evs, assignments]) => {
        const { done, total } = countSplices(assignments, latest);
        return (
          <details key={evs} className="fold" open={assignmentsByEvs.length === 1}>
            <summary>
              EVS {evs} · {t('fieldPlan.structure')} · {t('fieldPlan.welded')} {done}/{total}
            </summary>
            {[1, 2, 3].map((cassette) => (
              <Cassette
                key={cassette}
                {...props}
                cassette={cassette}
                isOpen={isOpen}
                assignments={assignments.filter((assignment) => assignment.cassette === cassette)}
              />
            ))}
          </details>
        );
      })}
      <Link className="button" to={`${objectPath(stored.project.id, object.kind, object.id)}/splice-plan`}>
        {t('screenNav.popTiles.splicePlan')}
      </Link>
    </section>
  );
}

interface CassetteProps extends BlockProps {
  readonly cassette: number;
  readonly assignments: readonly WorkAssignment[];
  /** Whether to show the splice unfolded. Splices that were done before the page was opened are folded away. */
  readonly isOpen: (splice: WorkAssignment) => boolean;
}

const positions = [
  { code: 'A', name: 'A · 1–12' },
  { code: 'B', name: 'B · 13–24' },
] as const;

function Cassette({ cassette, assignments, isOpen, ...props }: CassetteProps) {
  const { t } = useTexts();
  const { cables } = props.work.stored;
  const nameSplice = (assignment: WorkAssignment) =>
    `${nameSplicedCable(assignment, 'source', cables)} · ${nameSplicedTube(assignment, 'source', cables)}`;
  return (
    <section className="evs-cassette">
      <h3>
        {t('fieldPlan.cassette')} {cassette}
      </h3>
      {positions.map(({ code, name }) => {
        const here = assignments.filter(({ position }) => position === code);
        return (
          <div key={code}>
            <p className="soft">
              {name}
              {here.length === 0 && ` · ${t('pop.notAssigned')}`}
            </p>
            {here.map((assignment) => (
              <CompletedFold
                key={assignment.id}
                completed={!isOpen(assignment)}
                label={nameSplice(assignment)}
              >
                <SpliceWorkCard {...props} assignment={assignment} />
              </CompletedFold>
            ))}
          </div>
        );
      })}
    </section>
  );
}
