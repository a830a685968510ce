import { X } from 'lucide-react';
import { memo, type Ref } from 'react';
import type { MuffeWorkspace, PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { nameTube, tubeWord } from '../../core/display/nameTube.ts';
import { ColoredName } from '../../core/ui/ColoredName.tsx';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { findFaultyPairs } from './findFaultyPairs.ts';
import { listPartners, type Occupancy } from './hkMapping.ts';
import { listActiveTubes, type MuffeMapping } from './muffeMapping.ts';

interface Props extends Occupancy {
  /** Ref for the heading of the first cable. */
  readonly heading: Ref<HTMLHeadingElement> | undefined;
  readonly muffeId: string;
  readonly feeder: PlanningCable;
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  readonly onChange: (mapping: MuffeMapping) => void;
}

/** Lists the spliced tubes of the feeder, grouped by the cable that they are spliced to. */
export const MappedFeederTubes = memo(function MappedFeederTubes(props: Props) {
  const { heading, muffeId, feeder, workspace, tubes, mapping, onChange } = props;
  const { t } = useTexts();
  // Faulty pairs are left out here, since `FaultyPairs` lists them next to the save button.
  const faults = findFaultyPairs(mapping, props);
  const partners = listPartners(props);
  const saved = new Set(
    workspace.assignments.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]),
  );
  const active = new Set(listActiveTubes(feeder, tubes));
  const pairs = tubes.ofCable(feeder.id).flatMap((feederTube) => {
    const partner = tubes.byId.get(partners.get(feederTube.id) ?? '');
    if (!partner || faults.has(feederTube.id)) return [];
    return [{ feederTube, partner, isSaved: saved.has(feederTube.id) }];
  });

  function discard(pair: readonly PlanningTube[]) {
    const ids = pair.map(({ id }) => id);
    onChange(Object.fromEntries(Object.entries(mapping).filter(([id]) => !ids.includes(id))));
  }

  return [...groupBy(pairs, ({ partner }) => partner.connectionId)].map(([cableId, rows], index) => {
    const cable = workspace.cables.find(({ id }) => id === cableId);
    const partnerWord = tubeWord(cable, 'source');
    const cableName = namePlanningCable(cable, muffeId, workspace.cables);
    return (
      <section key={cableId} className="mapped-bundles">
        <h4 ref={index === 0 ? heading : undefined} tabIndex={-1}>
          <ColoredName mark={<CableColorDot color={cable?.cableColor} />}>{cableName}</ColoredName>
        </h4>
        <ul>
          {rows.map(({ feederTube, partner, isSaved }) => (
            <li key={feederTube.id}>
              <span>
                <b>{nameTube(feederTube.number, feeder)}</b>
                {` → ${partnerWord}\u00a0${partner.number}`}
                {!active.has(feederTube) && <small className="due">{t('popCheckbox.cabinetReserve')}</small>}
              </span>
              {!isSaved && (
                <button type="button" className="icon" onClick={() => discard([feederTube, partner])}>
                  <X size={20} aria-hidden />
                  <span className="text">
                    {`${nameTube(feederTube.number, feeder)}: ${t('planningFlow.discardRow')}`}
                  </span>
                </button>
              )}
            </li>
          ))}
        </ul>
      </section>
    );
  });
});
