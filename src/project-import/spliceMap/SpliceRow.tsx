import type { ReactNode } from 'react';

interface Props {
  readonly from: ReactNode;
  readonly to: ReactNode;
  readonly action?: ReactNode;
}

/** Shows the two ends of a splice. */
export function SpliceRow({ from, to, action }: Props) {
  return (
    <li>
      <span>{from}</span>
      <span>→</span>
      <span>{to}</span>
      {action}
    </li>
  );
}
