import { nameState } from '../core/display/nameState.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly value: string;
  /** Replaces the usual name of the status, for projects: their statuses have other names. */
  readonly label?: string;
}

/** The construction status of an object or project. */
export function ConstructionStatusBadge({ value, label }: Props) {
  useTexts(); // re-renders the badge when the language changes
  const style = value.toLowerCase();
  return (
    <span className={`badge construction-status ${style}`}>
      <span aria-hidden>●</span>
      {label ?? nameState(value)}
    </span>
  );
}
