interface Props {
  readonly label: string;
  readonly value: string;
  readonly cables: readonly { readonly id: string; readonly label: string }[];
  readonly onChange: (id: string) => void;
  /** What a value is called that isn't among the cables; it can be kept, not chosen. */
  readonly otherLabel?: string | undefined;
}

/** One of a few cables. A value that is none of them shows as such, and not as the first. */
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
