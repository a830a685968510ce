import type { PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';

interface Props {
  readonly popId: string;
  readonly workspace: Pick<PopWorkspace, 'assignments' | 'cables'>;
}

/** Lists the saved positions of the tubes by cable. */
export function SavedPlacements({ popId, workspace: { assignments, cables } }: Props) {
  const { t } = useTexts();
  if (assignments.length === 0) return null;
  const byCable = [...groupBy(assignments, ({ sourceTube }) => sourceTube.connectionId)].sort(([a], [b]) =>
    a < b ? -1 : 1,
  );
  return (
    <CollapsibleSection title={t('planningFlow.savedCount', { count: assignments.length })}>
      {byCable.map(([cableId, placements]) => {
        const cable = cables.find(({ id }) => id === cableId);
        return (
          <section key={cableId} className="saved-placements">
            <h3>
              <ColoredName mark={<CableColorDot color={cable?.cableColor} />}>
                {namePlanningCable(cable, popId, cables)}
              </ColoredName>
            </h3>
            <ul>
              {placements
                .toSorted((a, b) => a.sourceTube.number - b.sourceTube.number)
                .map(({ id, sourceTube, evs, cassette, position }) => (
                  <li key={id}>
                    {nameTube(sourceTube.number, cable, 'source')} → EVS {evs?.number ?? '—'} /{' '}
                    {cassette?.number ?? '—'} / {position?.code ?? '—'}
                  </li>
                ))}
            </ul>
          </section>
        );
      })}
    </CollapsibleSection>
  );
}
