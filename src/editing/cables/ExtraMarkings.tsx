import { COLOR_CODES, ColorCode } from '../../core/contracts/enumerations.ts';
import { useTexts } from '../../translations/useTexts.ts';
import '../editing.css';
import { type DuctMarking, findUnclearDucts, type TypedMarking } from './listExtraMarkings.ts';

interface Props<Marking extends TypedMarking> {
  readonly markings: readonly DuctMarking<Marking>[];
  /** Returns the name of a duct by its number. */
  readonly nameDuct: (duct: number) => string;
  /** Whether to mark missing and duplicate markings as invalid. */
  readonly isChecked: boolean;
  readonly onChange: (marking: DuctMarking<Marking>) => void;
}

/** Inputs for the markings of the ducts beyond the twelfth, one line for each duct. */
export function ExtraMarkings<Marking extends TypedMarking>(props: Props<Marking>) {
  const { markings, nameDuct, isChecked, onChange } = props;
  const { t } = useTexts();
  if (markings.length === 0) return null;
  const unclear = isChecked ? findUnclearDucts(markings) : [];
  return (
    <section className="extra-markings">
      <h3>{t('reziz.extraIdentifier')}</h3>
      {markings.map((marking) => (
        <fieldset key={marking.duct} aria-label={nameDuct(marking.duct)}>
          <b aria-hidden>{marking.duct}</b>
          <select
            aria-label={t('reziz.color')}
            aria-invalid={isChecked && marking.color === ''}
            value={marking.color}
            onChange={({ target }) => onChange({ ...marking, color: ColorCode.parse(target.value) })}
          >
            {marking.color === '' && <option value="">{t('reziz.color')}</option>}
            {COLOR_CODES.map((color) => (
              <option key={color} value={color}>
                {t(`reziz.colors.${color}`)}
              </option>
            ))}
          </select>
          <input
            aria-label={t('reziz.extraIdentifier')}
            aria-invalid={unclear.includes(marking.duct)}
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
