import type { ComponentProps } from 'react';
import { COLOR_CODES } from '../../core/contracts/enumerations.ts';
import { TextField } from '../../core/ui/TextField.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly color: ComponentProps<'select'>;
  readonly designation: ComponentProps<'input'>;
}

/** Fields for the colour and name of a new cable. Both may stay empty if they aren't known yet. */
export function CableLookFields({ color, designation }: Props) {
  const { t } = useTexts();
  return (
    <>
      <label>
        {t('simplePlanning.color')}
        <select {...color}>
          <option value="">{t('simplePlanning.unknownColor')}</option>
          {COLOR_CODES.map((code) => (
            <option key={code} value={code}>
              {t(`reziz.colors.${code}`)}
            </option>
          ))}
        </select>
      </label>
      <TextField
        label={`${t('reziz.designation')} · ${t('projectCreation.optional')}`}
        {...designation}
        maxLength={200}
        autoComplete="off"
      />
    </>
  );
}
