interface Props {
  readonly label: string;
  readonly value: string;
  readonly cables: readonly { readonly id: string; readonly label: string }[];
  readonly onChange: (id: string) => void;
  /** The label of a `value` that isn't one of the cables. Such a value can be kept, but not chosen. */
  readonly otherLabel?: string | undefined;
}

/** Selects one of a few cables. A value that isn't among them is shown as it is, not as the first cable. */
export function CableSelect({ label, value, cables, onChange, otherLabel }: Props) {
  return (
    <label>
      {label}
      <select value={value} onChange={({ target }) => onChange(target.value)}>
        {!cables.some(({ id }) => id === value) && <option value={value}>{otherLabel || '—'}</option>}
        {cables.map((cable) => (
          <option key={cable.id} value={cable.id}>
            {cable.label}
          </option>
        ))}
      </select>
    </label>
  );
}
