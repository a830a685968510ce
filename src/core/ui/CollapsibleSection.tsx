import { type ReactNode, useState } from 'react';

interface Props {
  readonly title: ReactNode;
  readonly open?: boolean;
  readonly className?: string;
  /** What is in it begins, and asks the server, only once it has been opened. */
  readonly onDemand?: boolean;
  readonly children: ReactNode;
}

export function CollapsibleSection(props: Props) {
  const { title, open = false, className = '', onDemand = false, children } = props;
  const [hasBegun, setHasBegun] = useState(!onDemand);
  return (
    <details open={open} className={`panel fold ${className}`} onToggle={() => setHasBegun(true)}>
      <summary>{title}</summary>
      {hasBegun && children}
    </details>
  );
}
