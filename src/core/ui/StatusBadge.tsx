import { useTexts } from '../../translations/useTexts.ts';
import { nameState } from '../display/nameState.ts';

interface Props {
  readonly status: string;
  /** Replaces the status's own text; its colour stays. */
  readonly label?: string;
}

export function StatusBadge({ status, label }: Props) {
  useTexts(); // so that another language renames it
  return <span className={`badge ${status.toLowerCase()}`}>{label ?? nameState(status)}</span>;
}
