interface Props {
  /** The select's value. */
  readonly value: string;
  /** The values of its other options. */
  readonly known: readonly string[];
}

/**
 * The option of a stored code that this version doesn't know yet. Without it, the select would show its first option as
 * chosen.
 */
export function UnknownOption({ value, known }: Props) {
  return known.includes(value) ? null : <option value={value}>{value}</option>;
}
