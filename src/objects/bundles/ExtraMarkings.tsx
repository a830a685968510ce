import { COLOR_CODES, ColorCode } from '../../core/contracts/enumerations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import './bundles.css';
import type { DuctMarking } from './extraMarkings.ts';

interface Props {
  readonly markings: readonly DuctMarking[];
  /** Whether to show which ones are missing or doubled. */
  readonly isChecked: boolean;
  readonly onChange: (marking: DuctMarking) => void;
}

/** The markings of the ducts after the twelfth, a line for each. */
export function ExtraMarkings({ markings, isChecked, onChange }: Props) {
  const { t } = useTexts();
  if (markings.length === 0) return null;
  const known = markings.map(({ identifier }) => identifier.trim());
  const isWrong = (index: number) => known[index] === '' || known.indexOf(known[index] ?? '') !== index;
  return (
    <section className="extra-markings">
      <h3>{t('reziz.extraIdentifier')}</h3>
      {markings.map((marking, index) => (
        <fieldset key={marking.duct} aria-label={`${t('reziz.duct')} ${marking.duct}`}>
          <b aria-hidden>{marking.duct}</b>
          <select
            aria-label={t('reziz.color')}
            value={marking.color}
            onChange={({ target }) => onChange({ ...marking, color: ColorCode.parse(target.value) })}
          >
            {COLOR_CODES.map((color) => (
              <option key={color} value={color}>
                {t(`reziz.colors.${color}`)}
              </option>
            ))}
          </select>
          <input
            aria-label={t('reziz.extraIdentifier')}
            aria-invalid={isChecked && isWrong(index)}
            value={marking.identifier}
            required
            maxLength={40}
            autoComplete="off"
            onChange={({ target }) => onChange({ ...marking, identifier: target.value })}
          />
        </fieldset>
      ))}
    </section>
  );
}
