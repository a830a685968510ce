/*
 * Draws one trashed project: who deleted it and when, the days left, the work reported by devices,
 * and a button to restore it. The panel sends no request. It hands its own element to onRestore,
 * which lets the list check later whether the focus is still inside and find the neighbouring
 * panel.
 */
import { Upload } from 'lucide-react';
import { useId, useRef } from 'react';
import type { TrashedProject } from '../../core/contracts/projectTrash.ts';
import { toOneLine } from '../../core/contracts/toOneLine.ts';
import { formatDateTime } from '../../core/display/formatDateTime.ts';
import { GatedButton } from '../../core/ui/GatedButton.tsx';
import { useTexts } from '../../translations/useTexts.ts';

interface Props {
  readonly project: TrashedProject;
  /** Whether the list is still being refetched after a restore. */
  readonly isHeld: boolean;
  readonly onRestore: (panel: HTMLElement | null) => void;
}

/** One project in the trash, with the work that crews' devices still hold for it. */
export function TrashedProjectPanel({ project, isHeld, onRestore }: Props) {
  const { t, locale } = useTexts();
  // Without a deletedBy, the line under the name consists of the date alone, with no separator.
  // The button depends on canRestore, not on daysLeft.
  const { name, deletedAt, deletedBy, daysLeft, canRestore, offlineNotices } = project;
  // The section has a tabIndex of -1, so the list can focus it by script after a neighbour was
  // restored, while the Tab key skips it.
  const panel = useRef<HTMLElement>(null);
  // Each panel needs an id of its own, because the heading names the region and a page shows
  // several panels.
  const nameId = useId();
  return (
    <section ref={panel} tabIndex={-1} className="panel trashed-project" aria-labelledby={nameId}>
      <div>
        <h2 id={nameId} className="written">
          {toOneLine(name)}
        </h2>
        <p className="soft">
          {[formatDateTime(deletedAt, locale), deletedBy?.name].filter(Boolean).join(' · ')}
        </p>
        <p>{t('trash.days', { count: daysLeft })}</p>
      </div>
      {offlineNotices.length === 0 ? (
        <p className="soft">{t('trash.noNotice')}</p>
      ) : (
        <ul className="trash-notices">
          {offlineNotices.map(({ user, pendingCount, photoCount, reportedAt }) => (
            <li key={`${user.name} ${reportedAt}`}>
              {pendingCount > 0 && <Upload size={18} aria-hidden />}
              <span>
                <b>{user.name}</b> · {t('trash.blockedCounts', { pending: pendingCount, photos: photoCount })}{' '}
                · <time dateTime={reportedAt}>{new Date(reportedAt).toLocaleString()}</time>
              </span>
            </li>
          ))}
        </ul>
      )}
      <div className="actions">
        <GatedButton
          isRunning={isHeld}
          disabledReason={canRestore ? undefined : t('trash.expired')}
          onClick={() => onRestore(panel.current)}
        >
          {t('trash.restore')}
        </GatedButton>
      </div>
    </section>
  );
}
