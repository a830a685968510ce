import { nameState } from '../core/display/nameState.ts';
import { useTexts } from '../translations/useTexts.ts';

interface Props {
  readonly value: string;
  /** Replaces the status's own text, as a project's does. */
  readonly label?: string;
}

/** How far the building of an object or project has come. */
export function ConstructionStatusBadge({ value, label }: Props) {
  useTexts(); // so that another language renames it
  const style = value.toLowerCase();
  return (
    <span className={`badge construction-status ${style}`}>
      <span aria-hidden>●</span>
      {label ?? nameState(value)}
    </span>
  );
}
