import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';
import { namePlanningCable } from './namePlanningCable.ts';

interface Props {
  readonly label?: TextKey;
  readonly cables: readonly PlanningCable[];
  /** All cables at the object, if `cables` contains only some of them. */
  readonly known?: readonly PlanningCable[];
  /** Id of the object at which the cables end. The options show where they lead from there. */
  readonly hereId: string;
  /** Id of the selected cable. Empty if none is selected. */
  readonly value: string;
  readonly onChange: (cableId: string) => void;
}

/** Selects a cable. Each option shows the cable's name and where it leads. */
export function PlanningCableSelect({
  label = 'reziz.physicalCable',
  cables,
  known = cables,
  hereId,
  value,
  onChange,
}: Props) {
  const { t } = useTexts();
  return (
    <label>
      {t(label)}
      <select value={value} onChange={({ target }) => onChange(target.value)}>
        <option value="">{t('topology.choose')}</option>
        {cables.map((cable) => (
          <option key={cable.id} value={cable.id}>
            {namePlanningCable(cable, hereId, known)}
          </option>
        ))}
      </select>
    </label>
  );
}
