import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly status: string;
  /** Replaces the status's own text; its colour stays. */
  readonly label?: string;
}

export function StatusBadge({ status, label }: Props) {
  const { tFirst } = useTexts();
  return (
    <span className={`badge ${status.toLowerCase()}`}>
      {label ?? tFirst([`work.states.${status}`, `statuses.${status}`]) ?? status}
    </span>
  );
}
