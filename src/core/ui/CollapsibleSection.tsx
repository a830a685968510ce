import type { ReactNode } from 'react';

interface Props {
  readonly title: ReactNode;
  readonly open?: boolean;
  readonly className?: string;
  readonly children: ReactNode;
}

export function CollapsibleSection({ title, open = false, className = '', children }: Props) {
  return (
    <details open={open} className={`panel fold ${className}`}>
      <summary>{title}</summary>
      {children}
    </details>
  );
}
