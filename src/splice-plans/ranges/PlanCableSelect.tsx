import { useTexts } from '../../translations/useTexts.ts';
import { usePlanCableNames } from '../usePlanCableNames.ts';
import { type ContextCable, namePlanCable } from './planningContext.ts';

interface Props {
  readonly cables: readonly ContextCable[];
  readonly value: string;
  readonly onChange: (cableId: string) => void;
}

export function PlanCableSelect({ cables, value, onChange }: Props) {
  const { t } = useTexts();
  const { nameWithFarEnd } = usePlanCableNames();
  return (
    <label>
      {t('reziz.physicalCable')}
      <select value={value} onChange={({ target }) => onChange(target.value)} required>
        <option value="">{t('topology.choose')}</option>
        {cables.map((cable) => (
          <option key={cable.id} value={cable.id}>
            {nameWithFarEnd(cable.id, namePlanCable(cable))}
          </option>
        ))}
      </select>
    </label>
  );
}
