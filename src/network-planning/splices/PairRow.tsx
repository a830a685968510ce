import { X } from 'lucide-react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import type { PairFault } from './findFaultyPairs.ts';

interface Props {
  /** The feeder's tube. */
  readonly name: string;
  readonly muffeId: string;
  /** The trunk's cable, unless it is gone, and the number of its tube. */
  readonly trunk: PlanningCable | undefined;
  readonly group: string | number;
  readonly fault?: PairFault | undefined;
  /** Gives up a pair that isn't saved yet. */
  readonly onDiscard?: () => void;
}

/** A tube of a feeder and what it is spliced to, as a list item. A pair that can't be saved says why. */
export function PairRow({ name, muffeId, trunk, group, fault, onDiscard }: Props) {
  const { t } = useTexts();
  const cable = namePlanningCable(trunk, muffeId);
  return (
    <li className="record-row pair-row">
      <span className="grow">
        <b>{name}</b>
        <span>
          {'→ '}
          {cable}
          {` / HK-Bd ${group}`}
        </span>
        {fault && <span className="fault">{t(fault, { cable, group })}</span>}
      </span>
      {onDiscard && (
        <button type="button" className={fault ? undefined : 'icon'} onClick={onDiscard}>
          <X size={20} aria-hidden />
          <span className="text">
            <span className="read-out">{`${name}: `}</span>
            {t('planningFlow.discardRow')}
          </span>
        </button>
      )}
    </li>
  );
}
