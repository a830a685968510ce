import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { nameTube } from '../../core/display/nameTube.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { CheckCell } from '../CheckCell.tsx';
import { describeTube, type PopCable } from './popCable.ts';

interface Props {
  readonly cable: PlanningCable;
  readonly popCable: PopCable;
  readonly active?: readonly string[];
  /** Ids of the tubes that can be ticked. */
  readonly choosable?: ReadonlySet<string>;
  /** Missing where nothing can be changed. */
  readonly onToggle?: (tubeId: string, isActive: boolean) => void;
}

const none: ReadonlySet<string> = new Set();

/** All tubes of a cable, ticked where the POP uses them. What was ticked can be unticked until somebody places it. */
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
