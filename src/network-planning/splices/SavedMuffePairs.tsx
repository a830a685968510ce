import { nameTube } from '../../core/display/nameTube.ts';
import { CollapsibleSection } from '../../core/ui/CollapsibleSection.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { nameFarEnds, namePlanningCable } from '../namePlanningCable.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';

type Props = Pick<MuffePlanningProps, 'muffeId' | 'workspace'>;

/** Lists the saved splices of a closure. */
export function SavedMuffePairs({ muffeId, workspace }: Props) {
  const { cables, tubes, assignments } = workspace;
  const { t } = useTexts();
  if (assignments.length === 0) return null;
  const cableById = new Map(cables.map((cable) => [cable.id, cable]));
  const names = new Map(cables.map((cable) => [cable.id, namePlanningCable(cable, muffeId, cables)]));
  const missing = namePlanningCable(undefined, muffeId, cables);
  const cableByTube = new Map(tubes.map(({ id, connectionId }) => [id, cableById.get(connectionId)]));
  return (
    <CollapsibleSection title={t('planningFlow.savedCount', { count: assignments.length })} onDemand>
      <ul className="rows">
        {assignments.map(({ id, sourceTube, targetTubeId, targetTube, evs, cassette, position }) => {
          const trunk = cableById.get(sourceTube.connectionId);
          const source = `${names.get(sourceTube.connectionId) ?? missing} · ${nameTube(sourceTube.number, trunk, 'source')}`;
          if (!targetTube) {
            const place = `EVS ${evs?.number ?? '—'} · ${cassette?.number ?? '—'} / ${position?.code ?? '—'}`;
            return <li key={id}>{`${source} → ${place}`}</li>;
          }
          const feeder = cableByTube.get(targetTubeId);
          const target = nameTube(targetTube.number, feeder, 'target');
          const place = feeder && nameFarEnds(feeder, muffeId);
          return <li key={id}>{`${source} → ${[place, target].filter(Boolean).join(' · ')}`}</li>;
        })}
      </ul>
    </CollapsibleSection>
  );
}
