import type { ReactNode } from 'react';

interface Props {
  readonly from: ReactNode;
  readonly to: ReactNode;
  readonly action?: ReactNode;
}

/** What goes on to what. */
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
