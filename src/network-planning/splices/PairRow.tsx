import { X } from 'lucide-react';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { namePlanningCable } from '../namePlanningCable.ts';
import type { PairFault } from './findFaultyPairs.ts';

interface Props {
  /** Name of the feeder's tube. */
  readonly name: string;
  readonly muffeId: string;
  /** All cables at the closure. */
  readonly cables: readonly PlanningCable[];
  /** The trunk cable, or undefined if it no longer exists. `group` is the number of its tube. */
  readonly trunk: PlanningCable | undefined;
  readonly group: string | number;
  readonly fault: PairFault;
  readonly onDiscard: () => void;
}

/** List item for a selected pair that can't be saved: shows the reason, and a button to discard the pair. */
export function PairRow({ name, muffeId, cables, trunk, group, fault, onDiscard }: Props) {
  const { t } = useTexts();
  const cable = namePlanningCable(trunk, muffeId, cables);
  return (
    <li className="record-row pair-row">
      <span className="grow">
        <b>{name}</b>
        <span>
          {'→ '}
          {cable}
          {` / ${nameTube(group, trunk, 'source')}`}
        </span>
        <span className="fault">{t(fault, { cable, group })}</span>
      </span>
      <button type="button" onClick={onDiscard}>
        <X size={20} aria-hidden />
        <span>
          <span className="read-out">{`${name}: `}</span>
          {t('planningFlow.discardRow')}
        </span>
      </button>
    </li>
  );
}
