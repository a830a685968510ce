import { TextField } from '../../core/ui/TextField.tsx';
import { LONGEST_RANGE_TEXT } from '../parseGroupRange.ts';

interface Props {
  readonly label: string;
  readonly value: string;
  readonly onChange: (text: string) => void;
}

/** Text field for tube numbers and ranges, such as "1–6, 9". */
export function RangeField({ label, value, onChange }: Props) {
  return (
    <TextField
      label={label}
      value={value}
      onChange={({ target }) => onChange(target.value)}
      maxLength={LONGEST_RANGE_TEXT}
      autoComplete="off"
      required
    />
  );
}
