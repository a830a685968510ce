import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import type { MuffeWorkspaceProps } from './muffeWorkspaceProps.ts';

type Props = Pick<MuffeWorkspaceProps, 'muffeId' | 'workspace'>;

/** What the plan splices already. */
export function SavedMuffePairs({ muffeId, workspace: { cables, assignments } }: Props) {
  const { t } = useTexts();
  if (assignments.length === 0) return null;
  const names = new Map(cables.map((cable) => [cable.id, namePlanningCable(cable, muffeId)]));
  const missing = namePlanningCable(undefined, muffeId);
  return (
    <CollapsibleSection title={t('planningFlow.savedCount', { count: assignments.length })} onDemand>
      <ul className="rows">
        {assignments.map(({ id, sourceTube, targetTube }) => (
          <li key={id}>
            {names.get(sourceTube.connectionId) ?? missing}
            {` · HK-Bd ${sourceTube.number} → Bd ${targetTube.number}`}
          </li>
        ))}
      </ul>
    </CollapsibleSection>
  );
}
