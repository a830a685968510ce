import { nameDifference } from '../../core/display/cableTwins.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { nameFarEnds } from '../namePlanningCable.ts';
import type { MuffePlanningProps } from './muffeWorkspaceProps.ts';
import { PairRow } from './PairRow.tsx';

type Props = Pick<MuffePlanningProps, 'muffeId' | 'workspace' | 'tubes' | 'planning'>;

/** Chosen pairs that can't be saved, of whatever feeder, each with the way to give it up. */
export function FaultyPairs({ muffeId, workspace: { cables }, tubes, planning }: Props) {
  const { t } = useTexts();
  const { draft, faults, change } = planning;
  if (faults.size === 0) return null;

  function nameBundle(bundleId: string): string {
    const bundle = tubes.byId.get(bundleId);
    const feeder = cables.find(({ id }) => id === bundle?.connectionId);
    return [
      feeder && nameFarEnds(feeder, muffeId),
      feeder && nameDifference(feeder, cables),
      nameTube(bundle?.number ?? '?', feeder, 'target'),
    ]
      .filter(Boolean)
      .join(' · ');
  }

  function discard(bundleId: string) {
    change(({ mapping: { [bundleId]: _given, ...mapping } }) => ({ mapping }));
  }

  return (
    <>
      <p role="alert">{t('planningFlow.fixChoices')}</p>
      <ul className="rows">
        {[...faults].map(([bundleId, fault]) => (
          <PairRow
            key={bundleId}
            name={nameBundle(bundleId)}
            muffeId={muffeId}
            cables={cables}
            trunk={cables.find(({ id }) => id === draft.mapping[bundleId]?.cable)}
            group={draft.mapping[bundleId]?.group ?? ''}
            fault={fault}
            onDiscard={() => discard(bundleId)}
          />
        ))}
      </ul>
    </>
  );
}
