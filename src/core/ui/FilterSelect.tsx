import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  /** What the list is filtered by. */
  readonly label: string;
  /** The text of the option that turns the filter off. */
  readonly allLabel?: string;
  /** Empty if the filter is off. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly options: readonly { readonly value: string; readonly label: string }[];
}

/** A filter with a few options, in a row of filters above a list. */
export function FilterSelect({ label, allLabel, value, onChange, options }: Props) {
  const { t } = useTexts();
  return (
    <select aria-label={label} value={value} onChange={({ target }) => onChange(target.value)}>
      <option value="">{allLabel ?? `${label}: ${t('stage322.all')}`}</option>
      {options.map((option) => (
        <option key={option.value} value={option.value}>
          {option.label}
        </option>
      ))}
    </select>
  );
}
