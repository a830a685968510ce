import type { ComponentProps } from 'react';
import { COLOR_CODES } from '../../core/contracts/enumerations.ts';
import { useTexts } from '../../translations/useTexts.ts';

/** The colour of a new cable; empty while nobody knows it. */
export function CableColorSelect(attributes: ComponentProps<'select'>) {
  const { t } = useTexts();
  return (
    <label>
      {t('simplePlanning.color')}
      <select {...attributes}>
        <option value="">{t('simplePlanning.unknownColor')}</option>
        {COLOR_CODES.map((code) => (
          <option key={code} value={code}>
            {t(`reziz.colors.${code}`)}
          </option>
        ))}
      </select>
    </label>
  );
}
