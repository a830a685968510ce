import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  /** What the list is narrowed by. */
  readonly label: string;
  /** Stands there while it isn't. */
  readonly allLabel?: string;
  /** Empty for all. */
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly options: readonly { readonly value: string; readonly label: string }[];
}

/** Narrows a list to one of a few, in a row of such filters above it. */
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
