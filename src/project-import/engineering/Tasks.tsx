import { useState } from 'react';
import type {
  EngineeringGroup,
  EngineeringReview,
  SavedImpact,
} from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useIsWide } from '../../core/platform/useIsWide.ts';
import { ChoiceButtons } from '../../core/ui/ChoiceButtons.tsx';
import { cutPage } from '../../core/ui/PagedList.tsx';
import { PAGE_SIZE, Pagination } from '../../core/ui/Pagination.tsx';
import { useTexts } from '../../translations/useTexts.ts';
import { StatusLine } from '../finish/StatusLine.tsx';
import { useImportPlace } from '../shared/useImportInput.ts';
import type { OpenedEditor } from './openedEditor.ts';
import { TaskCard } from './TaskCard.tsx';
import type { TaskFixes } from './useTaskFixes.ts';

interface Props {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  readonly fixes: TaskFixes;
  /** Whether an editor is open above the tasks. */
  readonly isEditing: boolean;
  /** Runs a step that closes a form among the tasks, after the user has agreed to discard unsaved input. */
  readonly askBefore: (step: () => void) => void;
  readonly onOpenEditor: (editor: OpenedEditor) => void;
  readonly onOpenRows: (task: EngineeringGroup, sheet: string) => void;
  readonly onDeferred: (session: ImportSession, review: EngineeringReview, impact: SavedImpact) => void;
}

const SEVERITIES = ['ALL', 'BLOCKER', 'REVIEW_REQUIRED', 'INFO'] as const;
type Filter = (typeof SEVERITIES)[number];

/** Lists the tasks, with a filter for their severity. */
export function Tasks({ review, isEditing, askBefore, onDeferred, ...tools }: Props) {
  const { t } = useTexts();
  const isWide = useIsWide();
  const [filter, setFilter] = useState<Filter>('ALL');
  const [askedPage, setAskedPage] = useState(1);
  const [deferredId, setDeferredId] = useImportPlace<string | undefined>('deferred-task', () => undefined);
  const shown = review.groups.filter(({ severity }) => filter === 'ALL' || severity === filter);
  const page = Math.min(askedPage, Math.max(1, Math.ceil(shown.length / PAGE_SIZE)));

  const severities = SEVERITIES.map((value) => ({
    value,
    label: t(`projectImport.engineering.severity.${value}`),
  }));
  const isFree = !isEditing && deferredId === undefined && tools.fixes.heldWish === undefined;
  const next = isFree ? shown.find(({ resolutionState }) => resolutionState === 'OPEN') : undefined;

  function turn(nextFilter: Filter, nextPage: number) {
    askBefore(() => {
      setFilter(nextFilter);
      setAskedPage(nextPage);
      setDeferredId(undefined);
    });
  }

  return (
    <section className="import-tasks">
      <div className="heading">
        <h3>{t('projectImport.engineering.whatToCheck')}</h3>
        {isWide ? (
          <ChoiceButtons
            label={t('projectImport.engineering.whatToCheck')}
            items={severities}
            value={filter}
            onChange={(value) => turn(value, 1)}
          />
        ) : (
          <select
            aria-label={t('projectImport.engineering.whatToCheck')}
            value={filter}
            onChange={({ target }) =>
              turn(SEVERITIES.find((severity) => severity === target.value) ?? 'ALL', 1)
            }
          >
            {severities.map(({ value, label }) => (
              <option key={value} value={value}>
                {label}
              </option>
            ))}
          </select>
        )}
      </div>
      {shown.length === 0 && <StatusLine isGood text={t('projectImport.engineering.allChecked')} />}
      {cutPage(shown, page).items.map((group) => (
        <TaskCard
          key={group.id}
          {...tools}
          group={group}
          review={review}
          isNext={group === next}
          isDeferring={group.id === deferredId}
          onDefer={(isDeferring) => askBefore(() => setDeferredId(isDeferring ? group.id : undefined))}
          onDeferred={(nextSession, nextReview, impact, keepsInput) => {
            if (!keepsInput) setDeferredId(undefined);
            onDeferred(nextSession, nextReview, impact);
          }}
        />
      ))}
      <Pagination page={page} total={shown.length} onPage={(next) => turn(filter, next)} />
    </section>
  );
}
