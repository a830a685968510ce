import { type ReactNode, useState } from 'react';

interface Props {
  readonly title: ReactNode;
  readonly open?: boolean;
  readonly className?: string;
  /** Whether the content is mounted, and its data fetched, only once the section has been opened. */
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
