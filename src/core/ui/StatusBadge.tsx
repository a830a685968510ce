import { useTexts } from '../../translations/useTexts.ts';
import { nameState } from '../display/nameState.ts';

interface Props {
  readonly status: string;
  /** Replaces the usual text of the status, but not its colour. */
  readonly label?: string;
}

export function StatusBadge({ status, label }: Props) {
  useTexts(); // rerenders when the language changes
  return <span className={`badge ${status.toLowerCase()}`}>{label ?? nameState(status)}</span>;
}
