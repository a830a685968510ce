import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { describeTube, type PopCable } from './popCable.ts';

interface Props {
  readonly cable: PlanningCable;
  readonly popCable: PopCable;
  readonly active?: readonly string[];
  /** Ids of the tubes that can be selected. */
  readonly choosable?: ReadonlySet<string>;
  /** Undefined if nothing can be changed. */
  readonly onToggle?: (tubeId: string, isActive: boolean) => void;
}

const none: ReadonlySet<string> = new Set();

/**
 * Shows all tubes of a cable, and checks those that the POP uses. A selected tube can be deselected until its
 * position has been saved.
 */
export function TubeCells({ cable, popCable, active = [], choosable = none, onToggle }: Props) {
  const { t } = useTexts();
  const { tubes, placed } = popCable;
  const chosen = new Set(active);
  return (
    <div className="check-cells">
      {tubes.map(({ id, number }) => (
        <CheckCell
          key={id}
          id={id}
          name={nameTube(number, cable)}
          state={t(describeTube(popCable, id, chosen.has(id)))}
          isChecked={chosen.has(id) || placed.has(id)}
          isDisabled={!onToggle || placed.has(id) || !(choosable.has(id) || chosen.has(id))}
          onToggle={onToggle ?? ignore}
        />
      ))}
    </div>
  );
}

function ignore() {}
