import { nameTwinMark } from '../../core/display/cableTwins.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameFarEnds } from '../namePlanningCable.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';
import { PairRow } from './PairRow.tsx';

type Props = Pick<MuffePlanningProps, 'muffeId' | 'workspace' | 'tubes' | 'planning'>;

/** Lists the selected pairs of all feeders that can't be saved, each with a button to discard it. */
export function FaultyPairs({ muffeId, workspace: { cables }, tubes, planning }: Props) {
  const { t } = useTexts();
  const { draft, faults, change } = planning;
  if (faults.size === 0) return null;

  function nameFeederTube(feederTubeId: string): string {
    const feederTube = tubes.byId.get(feederTubeId);
    const feeder = cables.find(({ id }) => id === feederTube?.connectionId);
    return [
      feeder && nameFarEnds(feeder, muffeId),
      feeder && nameTwinMark(feeder, cables),
      nameTube(feederTube?.number ?? '?', feeder, 'target'),
    ]
      .filter(Boolean)
      .join(' · ');
  }

  function discard(feederTubeId: string) {
    change(({ mapping: { [feederTubeId]: _given, ...mapping } }) => ({ mapping }));
  }

  return (
    <>
      <p role="alert">{t('planningFlow.fixChoices')}</p>
      <ul className="rows">
        {[...faults].map(([feederTubeId, fault]) => (
          <PairRow
            key={feederTubeId}
            name={nameFeederTube(feederTubeId)}
            muffeId={muffeId}
            cables={cables}
            trunk={cables.find(({ id }) => id === draft.mapping[feederTubeId]?.cable)}
            group={draft.mapping[feederTubeId]?.group ?? ''}
            fault={fault}
            onDiscard={() => discard(feederTubeId)}
          />
        ))}
      </ul>
    </>
  );
}
