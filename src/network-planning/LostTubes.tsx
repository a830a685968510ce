import { X } from 'lucide-react';
import type { PlanningCable, PlanningTube } from '../core/contracts/networkPlanning.ts';
import { replaceTubeWord } from '../core/display/nameTube.ts';
import { focusParentOnUnmount } from '../core/ui/focusParentOnUnmount.ts';
import { useTexts } from '../translations/useTexts.ts';
import { namePlanningCable } from './namePlanningCable.ts';

interface Props {
  /** For what can't be done as long as there are any. */
  readonly id?: string;
  readonly cable: PlanningCable;
  /** The closure or POP. */
  readonly hereId: string;
  /** All that end there. */
  readonly cables: readonly PlanningCable[];
  readonly tubes: readonly PlanningTube[];
  readonly onDiscard: (tubeId: string) => void;
}

/** Chosen tubes of a cable that somebody else has taken since, each with the way to give it up. */
export function LostTubes({ id: listId, cable, hereId, cables, tubes, onDiscard }: Props) {
  const { t } = useTexts();
  if (tubes.length === 0) return null;
  const name = namePlanningCable(cable, hereId, cables);
  return (
    <ul id={listId} className="rows">
      {tubes.map(({ id, number }) => (
        <li key={id} ref={focusParentOnUnmount} className="record-row pair-row">
          <span className="grow fault">
            {replaceTubeWord(t('planningFlow.rowTaken', { cable: name, group: number }), cable)}
          </span>
          <button type="button" onClick={() => onDiscard(id)}>
            <X size={20} aria-hidden />
            {t('planningFlow.discardRow')}
          </button>
        </li>
      ))}
    </ul>
  );
}
