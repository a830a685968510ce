import type { ReactNode } from 'react';
import { ProgressBar } from './ProgressBar.tsx';
import { StatusBadge } from './StatusBadge.tsx';

interface Props {
  readonly eyebrow?: ReactNode;
  readonly title: ReactNode;
  readonly subtitle?: ReactNode;
  readonly status?: string;
  readonly statusLabel?: string;
  /** Null shows that the progress is unknown. If absent, no progress is shown. */
  readonly progress?: number | null;
  readonly progressLabel?: string;
  /**
   * Work recorded on the device that status and progress don't include yet. Shown beside `eyebrow`, so that nothing
   * moves when this appears or disappears.
   */
  readonly delivery?: ReactNode;
  readonly actions?: ReactNode;
  readonly children?: ReactNode;
  readonly testId?: string;
}

/** The header of the page of a project or object. */
export function ObjectHeader(props: Props) {
  const { eyebrow, title, subtitle, status, statusLabel, progress, progressLabel, delivery } = props;
  const { actions, children } = props;
  return (
    <header className="nrv-object-header" data-testid={props.testId}>
      <div className="about">
        {(eyebrow || delivery) && (
          <p className="eyebrow">
            <span>{eyebrow}</span>
            {delivery}
          </p>
        )}
        <div className="heading">
          <h1>{title}</h1>
          {status && <StatusBadge status={status} label={statusLabel} />}
        </div>
        {subtitle && <p className="soft">{subtitle}</p>}
        {progress !== undefined && <ProgressBar value={progress} label={progressLabel} />}
        {children}
      </div>
      {actions && <div className="actions">{actions}</div>}
    </header>
  );
}
