import type { MuffeWorkspace, PopWorkspace } from '../core/contracts/networkPlanning.ts';
import { useTexts } from '../translations/useTexts.ts';
import { listTakenTubes } from './listTakenTubes.ts';
import { describeCable } from './namePlanningCable.ts';

interface Props {
  /** Id of the closure or POP. */
  readonly ownerId: string;
  readonly workspace: MuffeWorkspace | PopWorkspace;
}

/** Lists the cables with tubes that the plan doesn't cover, such as a cable laid after the approval. */
export function OpenCables({ ownerId, workspace }: Props) {
  const { t } = useTexts();
  const { cables, tubes } = workspace;
  const taken = listTakenTubes(workspace);
  const open = new Set(tubes.flatMap(({ id, connectionId }) => (taken.has(id) ? [] : connectionId)));
  if (open.size === 0) return null;
  return (
    <div role="status" className="work-warning">
      <b>{t('planningFlow.leftOut')}</b>
      <ul>
        {cables
          .filter(({ id }) => open.has(id))
          .map((cable) => ({ id: cable.id, ...describeCable(cable, ownerId, cables) }))
          .map(({ id, name, place }) => (
            <li key={id}>{[name, place].filter(Boolean).join(' → ')}</li>
          ))}
      </ul>
    </div>
  );
}
