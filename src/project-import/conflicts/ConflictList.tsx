import { type ReactNode, useState } from 'react';
import type { ConflictSet, DecisionKind, UniversalConflict } from '../../core/contracts/importWorkbook.ts';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import { useFocusOnChange } from '../../core/ui/useFocusOnChange.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { ConflictCard } from './ConflictCard.tsx';

export interface OpenDecision {
  readonly conflictId: string;
  readonly actionKind: DecisionKind;
}

interface Props {
  readonly set: ConflictSet;
  readonly opened: OpenDecision | undefined;
  /**
   * Undefined closes the open form. `andThen` runs afterwards, unless the user keeps unsaved input in that form.
   */
  readonly onOpen: (decision: OpenDecision | undefined, andThen?: () => void) => void;
  readonly form: (conflict: UniversalConflict, actionKind: DecisionKind) => ReactNode;
  readonly canDecide: boolean;
}

/** Lists the conflicts that the user has to decide, a page at a time. */
export function ConflictList({ set, opened, onOpen, form, canDecide }: Props) {
  const { t } = useTexts();
  const { conflicts, summary, singlePopLabel, multiPopBlocked } = set;
  const [chosenPage, setChosenPage] = useState(1);
  const openedAt = conflicts.findIndex(({ conflictId }) => conflictId === opened?.conflictId);
  const lastPage = Math.max(1, Math.ceil(conflicts.length / PAGE_SIZE));
  // The page with the open form is always shown.
  const page = openedAt >= 0 ? Math.floor(openedAt / PAGE_SIZE) + 1 : Math.min(chosenPage, lastPage);
  const heading = useFocusOnChange<HTMLHeadingElement>(chosenPage);
  return (
    <section className="import-conflict-list">
      <div className="heading">
        <h3 ref={heading} tabIndex={-1}>
          {t('projectImport.conflicts.heading')}
        </h3>
        <span className="import-conflict-badges">
          {singlePopLabel && <span className="badge">PoP: {singlePopLabel}</span>}
          <span className={`badge ${summary.totalConflicts > 0 ? 'pending' : 'completed'}`}>
            {t('projectImport.conflicts.openCount', { count: summary.totalConflicts })}
          </span>
          {!multiPopBlocked && (
            <span className="badge">
              {t('projectImport.conflicts.freeSlotsBadge', { count: summary.freeEvsSlotCount })}
            </span>
          )}
        </span>
      </div>
      {conflicts.length === 0 && <p className="soft">{t('projectImport.conflicts.allResolved')}</p>}
      {cutPage(conflicts, page).items.map((conflict) => (
        <ConflictCard
          key={conflict.conflictId}
          conflict={conflict}
          openKind={opened?.conflictId === conflict.conflictId ? opened.actionKind : undefined}
          onOpen={(actionKind) => onOpen({ conflictId: conflict.conflictId, actionKind })}
          canDecide={canDecide}
        >
          {(actionKind) => form(conflict, actionKind)}
        </ConflictCard>
      ))}
      <Pagination
        page={page}
        total={conflicts.length}
        onPage={(next) => onOpen(undefined, () => setChosenPage(next))}
      />
    </section>
  );
}
