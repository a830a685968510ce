import { Check } from 'lucide-react';
import { useTexts } from '../../../translations/useTexts.ts';
import type { EvsSlot } from '../TopologyModel.ts';
import { nameSlot, nameSlotContent, summarizeSlot } from './describeSlot.ts';

interface Props {
  readonly slot: EvsSlot;
  readonly isSelected: boolean;
  /** Whether a splice at this position feeds the inspected node. */
  readonly isFeeding: boolean;
  readonly onChoose: () => void;
}

export function EvsSlotButton({ slot, isSelected, isFeeding, onChoose }: Props) {
  const { t } = useTexts();
  const { status, completed } = slot;
  const isDone = status === 'OCCUPIED' && completed;
  return (
    <button
      type="button"
      className="evs-slot"
      data-status={status}
      title={summarizeSlot(slot) || t('topologyCad.evs.free')}
      aria-pressed={isSelected}
      aria-current={isFeeding || undefined}
      onClick={onChoose}
    >
      <b>{nameSlot(slot)}</b>
      <span className="state">
        {t(`topologyCad.evs.status.${status}`)}
        {isDone && <Check size={16} role="img" aria-label={t('remaining.completed')} />}
      </span>
      <span className={`fibers ${isDone ? 'done' : ''}`} aria-hidden />
      <small>{nameSlotContent(slot)}</small>
    </button>
  );
}
