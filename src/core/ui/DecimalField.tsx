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
  /** The typed text. `readDecimal` with the same limits converts it to a number, null or 'invalid'. */
  readonly value: string;
  readonly onChange: (typed: string) => void;
  readonly limits: DecimalLimits;
  /** The stored text, which may not be a number. It isn't marked as invalid, since the user didn't type it. */
  readonly stored?: string;
  /** Whether something other than the number itself is wrong. */
  readonly isInvalid?: boolean;
  /** Whether a number outside the limits is replaced by the nearest allowed one when the field loses the focus. */
  readonly clamps?: boolean;
  /** Called when the field loses the focus, for fields with additional rules. */
  readonly onLeave?: () => void;
  readonly hint?: string;
  /** Numbers that users often enter. */
  readonly suggestions?: readonly number[];
  readonly placeholder?: string;
  readonly disabled?: boolean;
  readonly required?: boolean;
  readonly testId?: string;
}

/**
 * Use this field for all numbers. The browser's own number field returns an empty text for numbers that it can't
 * read ("120,5" on an English device), and saving the form would then erase the stored value.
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

/**
 * Whether the text may still become a number, like "-" or "120,". Marking it as invalid would only flicker while
 * the user types.
 */
function isBegun(typed: string, { inMetres }: DecimalLimits): boolean {
  return (inMetres ? /^[\s\d.]*,?$/ : /^\s*[+-]?\d*[.,]?$/).test(typed);
}

/** The decimal keyboards of phones have no minus sign, and the numeric ones have no decimal mark either. */
function keyboardFor({ min, places }: DecimalLimits) {
  if (min < 0) return 'text';
  return places === 0 ? 'numeric' : 'decimal';
}
