import type { MuffeWorkspace, PopWorkspace } from '../core/contracts/networkPlanning.ts';
import { PlanErrors } from '../splice-plans/PlanErrors.tsx';
import { type PlanKind, planKinds } from '../splice-plans/planKinds.ts';
import { useTexts } from '../translations/useTexts.ts';
import { isPlanEditable } from './isPlanEditable.ts';
import { listObstacles } from './listObstacles.ts';
import { OpenCables } from './OpenCables.tsx';

interface Props {
  readonly kind: PlanKind;
  /** Id of the closure or POP. */
  readonly ownerId: string;
  readonly workspace: MuffeWorkspace | PopWorkspace;
}

/** Explains why a saved draft can't be approved yet. */
export function PlanObstacles({ kind, ownerId, workspace }: Props) {
  const { t } = useTexts();
  const { plan, validation } = workspace;
  if (!plan || !isPlanEditable(plan) || !validation || validation.valid) return null;
  const obstacles = listObstacles(workspace);
  if (obstacles.length > 0) {
    return (
      <div role="status" className="work-warning">
        <b>{t('planningFlow.settleFirst')}</b>
        <PlanErrors errorTexts={planKinds[kind].errorTexts} errors={obstacles} />
      </div>
    );
  }
  return (
    <>
      <p className="soft">{t('planningFlow.notReady')}</p>
      {/* The screen of a closure already shows the progress of each cable. */}
      {kind === 'Pop' && <OpenCables ownerId={ownerId} workspace={workspace} />}
    </>
  );
}
