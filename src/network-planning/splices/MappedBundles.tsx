import { X } from 'lucide-react';
import { memo, type Ref } from 'react';
import type { MuffeWorkspace, PlanningCable, PlanningTube } from '../../core/contracts/networkPlanning.ts';
import { groupBy } from '../../core/display/groupBy.ts';
import { nameTube, tubeWord } from '../../core/display/nameTube.ts';
import { CableColorDot } from '../../splice-plans/CableColorDot.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import { findFaultyPairs } from './findFaultyPairs.ts';
import { listPartners, type Occupancy } from './hkMapping.ts';
import { listActiveTubes, type MuffeMapping } from './muffeMapping.ts';

interface Props extends Occupancy {
  /** Of the first cable. */
  readonly heading: Ref<HTMLHeadingElement> | undefined;
  readonly muffeId: string;
  readonly feeder: PlanningCable;
  readonly workspace: Pick<MuffeWorkspace, 'cables' | 'assignments'>;
  readonly onChange: (mapping: MuffeMapping) => void;
}

/** Which tubes of the feeder lead where, by the cable that they are spliced to. */
export const MappedBundles = memo(function MappedBundles(props: Props) {
  const { heading, muffeId, feeder, workspace, tubes, mapping, onChange } = props;
  const { t } = useTexts();
  // Those stand where they keep the plan from being saved.
  const faults = findFaultyPairs(mapping, props);
  const partners = listPartners(props);
  const pairs = listActiveTubes(feeder, tubes).flatMap((bundle) => {
    const partner = tubes.byId.get(partners.get(bundle.id) ?? '');
    return partner && !faults.has(bundle.id) ? [{ bundle, partner }] : [];
  });

  function discard({ id }: PlanningTube) {
    const { [id]: _discarded, ...others } = mapping;
    onChange(others);
  }

  return [...groupBy(pairs, ({ partner }) => partner.connectionId)].map(([cableId, rows], index) => {
    const cable = workspace.cables.find(({ id }) => id === cableId);
    const partnerWord = tubeWord(cable, 'source');
    return (
      <section key={cableId} className="mapped-bundles">
        <h4 ref={index === 0 ? heading : undefined} tabIndex={-1}>
          <CableColorDot color={cable?.cableColor} /> {namePlanningCable(cable, muffeId, workspace.cables)}
        </h4>
        <ul>
          {rows.map(({ bundle, partner }) => (
            <li key={bundle.id}>
              <span>
                <b>{nameTube(bundle.number, feeder)}</b>
                {` → ${partnerWord}\u00a0${partner.number}`}
              </span>
              {bundle.id in mapping && (
                <button type="button" className="icon" onClick={() => discard(bundle)}>
                  <X size={20} aria-hidden />
                  <span className="text">
                    {`${nameTube(bundle.number, feeder)}: ${t('planningFlow.discardRow')}`}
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
