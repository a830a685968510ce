import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { StatusBadge } from './StatusBadge.tsx';

interface Props {
  readonly title: string;
  readonly description?: ReactNode;
  readonly to: string;
  readonly status?: string;
  readonly statusLabel?: string;
  readonly children?: ReactNode;
}

export function ObjectCard({ title, description, to, status, statusLabel, children }: Props) {
  return (
    <article className="panel object-card">
      <div className="heading">
        <Link to={to}>
          <h2>{title}</h2>
          {description && <p className="soft">{description}</p>}
        </Link>
        {status && <StatusBadge status={status} label={statusLabel} />}
      </div>
      {children}
    </article>
  );
}
