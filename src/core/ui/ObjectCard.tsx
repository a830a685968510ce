import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { StatusBadge } from './StatusBadge.tsx';

interface Props {
  readonly title: string;
  readonly description?: ReactNode;
  readonly to: string;
  readonly status?: string;
  readonly statusLabel?: string;
  /** Shown beside the status: work recorded on the device that the status doesn't include yet. */
  readonly delivery?: ReactNode;
  readonly children?: ReactNode;
}

export function ObjectCard(props: Props) {
  const { title, description, to, status, statusLabel, delivery, children } = props;
  return (
    <article className="panel object-card">
      <div className="heading">
        <Link to={to}>
          <h2>{title}</h2>
          {description && <p className="soft">{description}</p>}
        </Link>
        <span className="states">
          {status && <StatusBadge status={status} label={statusLabel} />}
          {delivery}
        </span>
      </div>
      {children}
    </article>
  );
}
