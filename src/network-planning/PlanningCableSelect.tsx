import type { PlanningCable } from '../core/contracts/networkPlanning.ts';
import type { TextKey } from '../translations/translate.ts';
import { useTexts } from '../translations/useTexts.ts';
import { namePlanningCable } from './namePlanningCable.ts';

interface Props {
  readonly label?: TextKey;
  readonly cables: readonly PlanningCable[];
  /** All at the object, where not all can be chosen. */
  readonly known?: readonly PlanningCable[];
  /** The object from which one sees them. */
  readonly hereId: string;
  /** Empty for none. */
  readonly value: string;
  readonly onChange: (cableId: string) => void;
}

/** The choice of a cable, each by where it leads to. */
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
