import { useId, useState } from 'react';
import { useTexts } from '../../translations/useTexts.ts';
import {
  clampDecimal,
  type DecimalLimits,
  formatReading,
  listMeanings,
  readDecimal,
} from '../display/decimals.ts';
import { formatMetres } from '../display/formatMetres.ts';
import { focusParentOnUnmount } from './focusParentOnUnmount.ts';

interface Props {
  readonly label: string;
  /** What is typed. `readDecimal` with the same limits tells what it comes to: a number, null or 'invalid'. */
  readonly value: string;
  readonly onChange: (typed: string) => void;
  readonly limits: DecimalLimits;
  /** As the record has it, perhaps in words. That is nobody's mistake here. */
  readonly stored?: string;
  /** Whether something beside the number itself is wrong with it. */
  readonly isInvalid?: boolean;
  /** Takes the nearest number within the limits in place of one beyond them, once the field is left. */
  readonly clamps?: boolean;
  /** Where a field has a rule of its own for what stands in it by then. */
  readonly onLeave?: () => void;
  readonly hint?: string;
  /** Numbers that are often meant. */
  readonly suggestions?: readonly number[];
  readonly placeholder?: string;
  readonly disabled?: boolean;
  readonly required?: boolean;
  readonly testId?: string;
}

/**
 * The one field for numbers. The browser's own gives an empty text for a number that it can't read ("120,5" on an
 * English device), and a form would then erase what is stored.
 */
export function DecimalField(props: Props) {
  const { label, value, onChange, limits, clamps = false, hint, placeholder, disabled, required } = props;
  const { t, locale } = useTexts();
  const hintId = useId();
  const suggestionsId = useId();
  const [hasFocus, setHasFocus] = useState(false);
  const meanings = listMeanings(value, limits);
  const isDoubtful = meanings.length > 1;
  const isUnreadable =
    readDecimal(value, limits) === 'invalid' &&
    value !== props.stored &&
    !(hasFocus && isBegun(value, limits)) &&
    !isDoubtful;
  const isInvalid = isUnreadable || isDoubtful || props.isInvalid === true;

  function leave() {
    setHasFocus(false);
    const clamped = clamps ? clampDecimal(value, limits, locale) : value;
    if (clamped !== value) onChange(clamped);
    props.onLeave?.();
  }

  return (
    <div className="field">
      <label>
        {label}
        <input
          inputMode={keyboardFor(limits)}
          autoComplete="off"
          value={value}
          placeholder={placeholder}
          list={props.suggestions && suggestionsId}
          disabled={disabled}
          required={required}
          aria-invalid={isInvalid}
          aria-describedby={hintId}
          onChange={(event) => onChange(event.target.value)}
          onFocus={() => setHasFocus(true)}
          onBlur={leave}
          data-testid={props.testId}
        />
      </label>
      {props.suggestions && (
        <datalist id={suggestionsId}>
          {props.suggestions.map((number) => (
            <option key={number} value={number} />
          ))}
        </datalist>
      )}
      <small id={hintId}>{isDoubtful ? t('metres.whichMeant') : isUnreadable ? t('validation') : hint}</small>
      {isDoubtful && (
        <fieldset ref={focusParentOnUnmount} aria-label={t('metres.whichMeant')} disabled={disabled}>
          {meanings.map((meaning) => (
            <button key={meaning} type="button" onClick={() => onChange(formatReading(meaning, locale))}>
              {formatMetres(meaning)}
            </button>
          ))}
        </fieldset>
      )}
    </div>
  );
}

/** "-" and "120," become numbers with the next key; a mark that comes and goes would only startle. */
function isBegun(typed: string, { inMetres }: DecimalLimits): boolean {
  return (inMetres ? /^[\s\d.]*,?$/ : /^\s*[+-]?\d*[.,]?$/).test(typed);
}

/** The number keys of phones have no minus, and the whole numbers' no decimal mark. */
function keyboardFor({ min, places }: DecimalLimits) {
  if (min < 0) return 'text';
  return places === 0 ? 'numeric' : 'decimal';
}
