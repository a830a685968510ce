import { ChevronRight, Route } from 'lucide-react';
import { memo } from 'react';
import { Link } from 'react-router';
import type { User } from '../../core/contracts/accounts.ts';
import type { UserRef } from '../../core/contracts/fields.ts';
import { buildMapLink } from '../../core/contracts/mapLink.ts';
import type { WorkObject } from '../../core/contracts/work.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { formatPercent } from '../../core/display/formatPercent.ts';
import { nameObjectState } from '../../core/display/nameState.ts';
import { objectPath } from '../../core/display/objectPath.ts';
import { CommittedSelect } from '../../core/ui/CommittedSelect.tsx';
import { RunButton } from '../../core/ui/RunButton.tsx';
import { StatusBadge } from '../../core/ui/StatusBadge.tsx';
import { takeLostFocus } from '../../core/ui/takeLostFocus.ts';
import { SavingNote } from '../../editing/writing/SavingNote.tsx';
import { useKnownDetail } from '../../offline/hooks/useKnownDetail.ts';
import { WorkDelivery } from '../../offline/ui/WorkDelivery.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import type { ChangeObject } from './useBoardWrites.ts';

interface Props {
  readonly projectId: string;
  readonly object: WorkObject;
  readonly user: User;
  readonly people: readonly UserRef[];
  /** Whether to show the controls. They need the server's current data. */
  readonly isOffered: boolean;
  /** Whether the controls are enabled: not without a connection or while a change is being saved. */
  readonly canChange: boolean;
  /** Whether the user's last change is still being saved. */
  readonly isSaving: boolean;
  readonly onChange: ChangeObject;
}

/** One object on the board. Memoized, so that a poll only rerenders the objects that have changed. */
export const BoardCard = memo(function BoardCard(props: Props) {
  const { projectId, object, user, people, isOffered, canChange, isSaving, onChange } = props;
  const { t } = useTexts();
  const { id, kind, label, address, assignee = null, installationComplete = false } = object;
  const to = objectPath(projectId, kind, id);
  const name = cleanLabel(label, kind);
  const installed = `${t('work.popInstalled')} · ${t(installationComplete ? 'yes' : 'no')}`;
  return (
    <li className="panel board-card" aria-busy={isSaving}>
      <Link to={to} className="name">
        <b>{name}</b>
        <span className="soft">{cleanLabel(address, '—')}</span>
      </Link>
      <span className="state">
        <BoardState projectId={projectId} object={object} />
        <span className="percent">{formatPercent(object.progress.percent)}</span>
        <WorkDelivery projectId={projectId} objectId={id} />
      </span>
      {isOffered && (
        <span className="who">
          {user.role === 'ADMIN' ? (
            <AssigneeSelect
              label={`${t('work.assignee')}: ${name}`}
              people={people}
              assignee={assignee}
              disabled={!canChange}
              onChange={(chosen) => onChange(object, { type: 'assign', assignee: chosen })}
            />
          ) : assignee ? (
            // The name replaces the button that the user has just clicked, so it takes over the focus.
            <span tabIndex={-1} ref={isSaving ? takeLostFocus : undefined}>
              {assignee.name}
            </span>
          ) : (
            <RunButton
              aria-label={`${t('work.claim')}: ${name}`}
              disabled={!canChange}
              onClick={() => onChange(object, { type: 'assign', assignee: { id: user.id, name: user.name } })}
            >
              {t('work.claim')}
            </RunButton>
          )}
          {kind === 'Pop' && (
            <RunButton
              aria-label={`${installed}: ${name}`}
              disabled={!canChange}
              onClick={() => onChange(object, { type: 'install', isDone: !installationComplete })}
            >
              {installed}
            </RunButton>
          )}
          {isSaving && <SavingNote />}
        </span>
      )}
      <span className="ways">
        {address && (
          <a
            href={buildMapLink('route', { ...object, address })}
            target="_blank"
            rel="noreferrer"
            className="button icon"
            aria-label={`${t('route')}: ${name}`}
            title={t('route')}
          >
            <Route size={20} aria-hidden />
          </a>
        )}
        <Link
          to={to}
          className="button icon"
          aria-label={`${t('work.openTask')}: ${name}`}
          title={t('work.openTask')}
        >
          <ChevronRight size={22} aria-hidden />
        </Link>
      </span>
    </li>
  );
});

/** The state by which the server filters and counts. Problems that only the device knows get a separate badge. */
function BoardState({ projectId, object }: Pick<Props, 'projectId' | 'object'>) {
  const { t } = useTexts();
  const { snapshot, isBlocked } = useKnownDetail(projectId, object);
  const hasIssues = isBlocked || snapshot?.status === 'COMPLETED_WITH_ISSUES';
  return (
    <>
      <StatusBadge status={object.status} label={nameObjectState(object.status)} />
      {hasIssues && object.status !== 'BLOCKED' && <StatusBadge status="BLOCKED" label={t('openIssues')} />}
    </>
  );
}

interface SelectProps {
  readonly label: string;
  readonly people: readonly UserRef[];
  readonly assignee: UserRef | null;
  readonly disabled: boolean;
  readonly onChange: (assignee: UserRef | null) => void;
}

function AssigneeSelect({ label, people, assignee, disabled, onChange }: SelectProps) {
  const { t } = useTexts();
  // The list always contains the current assignee, even if no more work can be assigned to this user.
  const offered = !assignee || people.some(({ id }) => id === assignee.id) ? people : [assignee, ...people];
  return (
    <CommittedSelect
      label={label}
      isLabelOnlyRead
      value={assignee?.id ?? ''}
      disabled={disabled}
      onChange={(chosen) => onChange(offered.find(({ id }) => id === chosen) ?? null)}
    >
      <option value="">{t('work.unassigned')}</option>
      {offered.map(({ id, name }) => (
        <option key={id} value={id}>
          {name}
        </option>
      ))}
    </CommittedSelect>
  );
}
