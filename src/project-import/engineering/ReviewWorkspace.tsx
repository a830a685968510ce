import { useContext, useRef, useState } from 'react';
import type {
  EngineeringGroup,
  EngineeringReview,
  SavedImpact,
} from '../../core/contracts/engineeringReview.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { FilterTabs } from '../../core/ui/FilterTabs.tsx';
import { DirtyFlagContext } from '../../core/ui/useDirtyFlag.ts';
import { useFocusWhenLost } from '../../core/ui/useFocusWhenLost.ts';
import { useReturningFocus } from '../../core/ui/useReturningFocus.ts';
import { LeaveGuardContext } from '../../editing/forms/LeaveGuardContext.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { useTexts } from '../../translations/useTexts.ts';
import { useImportPlace } from '../shared/useImportInput.ts';
import { useCorrector } from '../wizard/CorrectorContext.ts';
import { EditorSwitch } from './EditorSwitch.tsx';
import './engineering.css';
import { OutcomeBanner } from './OutcomeBanner.tsx';
import { chooseEditor, isTargetThere, type OpenedEditor } from './openedEditor.ts';
import { ReviewHead } from './ReviewHead.tsx';
import { ReviewHistory } from './ReviewHistory.tsx';
import { Tasks } from './Tasks.tsx';
import { useTaskFixes } from './useTaskFixes.ts';
import { useUndo } from './useUndo.ts';

interface Props {
  readonly session: ImportSession;
  readonly review: EngineeringReview;
  readonly online: boolean;
  /** Receives the session and the review that a write has returned. */
  readonly onReviewed: (session: ImportSession, review: EngineeringReview) => void;
  readonly onOpenRows: (task: EngineeringGroup, sheet: string) => void;
}

type Tab = 'TASKS' | 'OBJECTS' | 'RESERVES' | 'HISTORY';

/** What is shown below the tabs. */
interface View {
  readonly tab: Tab;
  readonly editor?: OpenedEditor | undefined;
  /** Incremented whenever something is opened, so that each editor starts afresh. */
  readonly opening: number;
}

const tabEditors: Partial<Record<Tab, OpenedEditor>> = {
  OBJECTS: { kind: 'OBJECT_EDITOR' },
  RESERVES: { kind: 'RESERVE_EDITOR' },
};

export function ReviewWorkspace({ session, review, online, onReviewed, onOpenRows }: Props) {
  const { t } = useTexts();
  const { canCorrect } = useCorrector();
  const { askBefore } = useContext(LeaveGuardContext);
  const editorInput = useGuardedPart();
  const taskInput = useGuardedPart();
  const [view, setView] = useImportPlace<View>('review', () => ({ tab: 'TASKS', opening: 0 }));
  const [told, setTold] = useState({ text: '', version: 0 });
  // The message disappears after a later change in another panel, which reports its own result.
  const success = told.version >= session.version ? told.text : '';
  const content = useRef<HTMLElement>(null);
  useReturningFocus(content, !canCorrect);
  useFocusWhenLost(content, told.text);
  const { metrics, workspace, history } = review;

  const fixes = useTaskFixes({ session, review, online, onApplied: apply });
  const undo = useUndo({
    session,
    review,
    online,
    onUndone(nextSession, nextReview, summary) {
      take(nextSession, nextReview, t('projectImport.engineering.undoneBanner', { summary }), true);
    },
  });

  function take(
    nextSession: ImportSession,
    nextReview: EngineeringReview,
    text: string,
    keepsInput: boolean,
  ) {
    onReviewed(nextSession, nextReview);
    const closes = !keepsInput || !editorInput.holdsInput();
    // An editor that the user has opened since the request was sent stays open.
    setView((latest) =>
      closes && latest.opening === view.opening ? { tab: latest.tab, opening: latest.opening + 1 } : latest,
    );
    tell(text, nextSession.version);
  }

  function apply(
    nextSession: ImportSession,
    nextReview: EngineeringReview,
    { summary }: SavedImpact,
    keepsInput = false,
  ) {
    const remaining = nextReview.metrics.blockerCount;
    const text = t('projectImport.engineering.appliedBanner', { summary, remaining });
    take(nextSession, nextReview, text, keepsInput);
  }

  function show(tab: Tab, editor?: OpenedEditor) {
    setView((latest) => ({ tab, editor, opening: latest.opening + 1 }));
  }

  function tell(text: string, version = 0) {
    fixes.forgetFailure();
    undo.forgetFailure();
    setTold({ text, version });
  }

  function open(asked: OpenedEditor) {
    editorInput.askBefore(() => {
      tell('');
      show('TASKS', chooseEditor(asked, workspace));
    });
  }

  const tabs = [
    ['TASKS', 'tasks', metrics.blockerCount + metrics.reviewRequiredCount],
    ...(workspace.isUniversal
      ? ([
          ['OBJECTS', 'objects', undefined],
          ['RESERVES', 'reserves', metrics.reservesCount],
        ] as const)
      : []),
    ['HISTORY', 'history', history.length],
  ] as const;
  // Input for an object that no longer exists must not be applied to another one.
  const isOpenedThere = view.editor && isTargetThere(view.editor, workspace);
  const editor = isOpenedThere ? view.editor : tabEditors[view.tab];
  return (
    <section
      ref={content}
      tabIndex={-1}
      className="import-engineering"
      aria-label={t('projectImport.engineering.title')}
    >
      <ReviewHead
        session={session}
        review={review}
        undo={undo}
        onUndo={() => {
          tell('');
          undo.run();
        }}
      />
      <OutcomeBanner success={success} failure={fixes.errorText ?? undo.errorText} onClose={() => tell('')} />
      <FilterTabs
        items={tabs.map(([value, name, count]) => ({
          value,
          label: t(`projectImport.engineering.tabs.${name}`) + (count === undefined ? '' : ` (${count})`),
        }))}
        value={view.tab}
        onChange={(tab) => {
          if (tab !== view.tab) {
            askBefore(() => show(tab), editorInput.holdsInput() || taskInput.holdsInput());
          }
        }}
      />
      {editor && (
        <DirtyFlagContext value={editorInput.report}>
          <EditorSwitch
            // The lists of objects and reserves aren't remounted after a save, so that the user can continue in
            // them.
            key={view.tab === 'TASKS' ? view.opening : view.tab}
            session={session}
            review={review}
            online={online}
            editor={editor}
            groupId={editor.groupId}
            onApplied={apply}
            onClose={() => editorInput.askBefore(() => show('TASKS'))}
            onOpenEditor={(kind, target) => open({ kind, target })}
          />
        </DirtyFlagContext>
      )}
      {view.tab === 'TASKS' && (
        <DirtyFlagContext value={taskInput.report}>
          <Tasks
            session={session}
            review={review}
            online={online}
            fixes={fixes}
            isEditing={editor !== undefined}
            askBefore={taskInput.askBefore}
            onOpenEditor={open}
            onOpenRows={onOpenRows}
            onDeferred={(nextSession, nextReview, { summary }) => {
              onReviewed(nextSession, nextReview);
              tell(summary, nextSession.version);
            }}
          />
        </DirtyFlagContext>
      )}
      {view.tab === 'HISTORY' && <ReviewHistory history={history} />}
    </section>
  );
}
