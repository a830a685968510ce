import { type ReactNode, useState } from 'react';

interface Props {
  readonly title: ReactNode;
  readonly open?: boolean;
  readonly className?: string;
  /** What is in it begins, and asks the server, only once it has been opened. */
  readonly onDemand?: boolean;
  readonly onToggle?: (isOpen: boolean) => void;
  readonly children: ReactNode;
}

export function CollapsibleSection(props: Props) {
  const { title, open = false, className = '', onDemand = false, onToggle, children } = props;
  const [hasBegun, setHasBegun] = useState(open || !onDemand);
  return (
    <details
      open={open}
      className={`panel fold ${className}`}
      onToggle={({ currentTarget }) => {
        setHasBegun(true);
        onToggle?.(currentTarget.open);
      }}
    >
      <summary>{title}</summary>
      {hasBegun && children}
    </details>
  );
}
