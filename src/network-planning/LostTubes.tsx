import { X } from 'lucide-react';
import type { PlanningCable, PlanningTube } from '../core/contracts/networkPlanning.ts';
import { replaceTubeWord } from '../core/display/nameTube.ts';
import { focusParentOnUnmount } from '../core/ui/focusParentOnUnmount.ts';
import { useTexts } from '../translations/useTexts.ts';
import { namePlanningCable } from './namePlanningCable.ts';

interface Props {
  /** Id of the list, for the `aria-describedby` of a button that is disabled because of these tubes. */
  readonly id?: string;
  readonly cable: PlanningCable;
  /** Id of the closure or POP. */
  readonly hereId: string;
  /** All cables that end at the closure or POP. */
  readonly cables: readonly PlanningCable[];
  readonly tubes: readonly PlanningTube[];
  readonly onDiscard: (tubeId: string) => void;
}

/** Lists selected tubes of a cable that another user has taken since, each with a button to deselect it. */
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
