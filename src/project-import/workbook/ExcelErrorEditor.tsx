import { useMemo, useRef } from 'react';
import type { EngineeringGroup } from '../../core/contracts/engineeringReview.ts';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useGuardedPart } from '../../editing/forms/useGuardedPart.ts';
import { UniversalConflictPanel } from '../conflicts/UniversalConflictPanel.tsx';
import { EngineeringImportReview } from '../engineering/EngineeringImportReview.tsx';
import { OutcomeBanner } from '../engineering/OutcomeBanner.tsx';
import { useImportPlace } from '../shared/useImportInput.ts';
import { BackToTask } from './BackToTask.tsx';
import { Diagnostics } from './Diagnostics.tsx';
import { ImportState } from './ImportState.tsx';
import { locateIssueSource, searchForIssue } from './locateIssueSource.ts';
import { locateTask } from './locateTask.ts';
import { type AskedSource, openSource, startView } from './rowView.ts';
import { SourceRows } from './SourceRows.tsx';
import { listSheets } from './sheetNames.ts';
import { useWorkbookWrites } from './useWorkbookWrites.ts';
import './workbook.css';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

/** Shows the errors in a workbook, and lets the user correct them. */
export function ExcelErrorEditor(props: Props) {
  const { session } = props;
  const sheets = useMemo(() => listSheets(session.sourceMetadata), [session.sourceMetadata]);
  const writes = useWorkbookWrites(props);
  const { success, failure, forgetOutcome } = writes;
  const [latestView, setView] = useImportPlace('source-rows', () => startView(sheets[0]));
  const view = sheets.includes(latestView.sheet) ? latestView : startView(sheets[0]);
  const forms = useGuardedPart();
  const issuesHeading = useRef<HTMLHeadingElement>(null);
  /**
   * Elements that get the focus when the open row is closed, by priority: the button that opened it, then the next
   * tasks.
   */
  const waysBack = useRef<readonly Element[]>([]);

  function open(source: AskedSource) {
    const ways = listWaysBack(document.activeElement);
    forms.askBefore(() => {
      waysBack.current = ways;
      forgetOutcome();
      setView(openSource(view, source));
    });
  }

  function openIssue(issue: ImportIssue) {
    const { sheet, row, column } = locateIssueSource(issue, sheets);
    if (row === undefined) open({ sheet, column, rows: [], search: searchForIssue(issue) });
    else open({ sheet, column, rows: [row] });
  }

  function openTask(task: EngineeringGroup, sheetName: string) {
    const { errors, warnings, infos } = session;
    const source = locateTask(task, [...errors, ...warnings, ...infos], sheets, sheetName);
    if (source) open(source);
  }

  function openSourceRow(name: string, row?: number, column?: string) {
    const sheet = sheets.find((known) => known === name) ?? view.sheet;
    open({ sheet, column, rows: row === undefined ? [] : [row] });
  }

  function goBack() {
    const target = waysBack.current.find(({ isConnected }) => isConnected) ?? issuesHeading.current;
    if (target instanceof HTMLElement) target.focus();
  }

  function leaveRows() {
    forms.askBefore(() => {
      forgetOutcome();
      setView(startView(view.sheet));
      goBack();
    });
  }

  return (
    <>
      <EngineeringImportReview {...props} onOpenRows={openTask} />
      <OutcomeBanner success={success} failure={failure} onClose={forgetOutcome}>
        {view.hasOpener && <BackToTask onPress={leaveRows} />}
      </OutcomeBanner>
      <ImportState session={session} />
      <Diagnostics
        session={session}
        sheets={sheets}
        writes={writes}
        heading={issuesHeading}
        onOpenIssue={openIssue}
        conflicts={<UniversalConflictPanel {...props} onOpenSourceRow={openSourceRow} />}
      />
      <SourceRows
        session={session}
        sheets={sheets}
        writes={writes}
        view={view}
        onView={setView}
        forms={forms}
        onBack={goBack}
        onLeave={leaveRows}
      />
    </>
  );
}

/** Once a task is resolved, its button is gone. The user then continues with the next task. */
function listWaysBack(pressed: Element | null): readonly Element[] {
  if (pressed === null) return [];
  const task = pressed.closest('.import-tasks > article');
  if (task === null) return [pressed];
  const tasks = [...(task.parentElement?.querySelectorAll(':scope > article') ?? [])];
  const at = tasks.indexOf(task);
  const workspace = task.closest('section[tabindex]');
  return [pressed, ...tasks.slice(at), ...tasks.slice(0, at).reverse(), ...(workspace ? [workspace] : [])];
}
