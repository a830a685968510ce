import { useMemo, useRef } from 'react';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import type { ImportSession } from '../../core/contracts/projectImports.ts';
import { useGuardedPart } from '../../editing/useGuardedPart.ts';
import { UniversalConflictPanel } from '../conflicts/UniversalConflictPanel.tsx';
import { EngineeringImportReview } from '../engineering/EngineeringImportReview.tsx';
import { OutcomeBanner } from '../engineering/OutcomeBanner.tsx';
import { useImportPlace } from '../shared/useImportInput.ts';
import { Diagnostics } from './Diagnostics.tsx';
import { ImportState } from './ImportState.tsx';
import { locateIssueSource, type SourceLocation, searchForIssue } from './locateIssueSource.ts';
import { openSource, startView } from './rowView.ts';
import { SourceRows } from './SourceRows.tsx';
import { listSheets } from './sheetNames.ts';
import { useWorkbookWrites } from './useWorkbookWrites.ts';
import './workbook.css';

interface Props {
  readonly session: ImportSession;
  readonly online: boolean;
  readonly onUpdated: (session: ImportSession) => void;
}

/** Tells what is wrong with a workbook, and mends it. */
export function ExcelErrorEditor(props: Props) {
  const { session } = props;
  const sheets = useMemo(() => listSheets(session.sourceMetadata), [session.sourceMetadata]);
  const writes = useWorkbookWrites(props);
  const { success, failure, forgetOutcome } = writes;
  const [latestView, setView] = useImportPlace('source-rows', () => startView(sheets[0]));
  const view = sheets.includes(latestView.sheet) ? latestView : startView(sheets[0]);
  const forms = useGuardedPart();
  const issuesHeading = useRef<HTMLHeadingElement>(null);
  /** What the open row was asked for with. */
  const opener = useRef<Element>(null);

  function open(source: SourceLocation, search?: string) {
    const pressed = document.activeElement;
    forms.askBefore(() => {
      opener.current = pressed;
      forgetOutcome();
      setView(openSource(view, source, search));
    });
  }

  function openIssue(issue: ImportIssue) {
    const source = locateIssueSource(issue, sheets);
    open(source, source.row === undefined ? searchForIssue(issue) : undefined);
  }

  function openSourceRow(name: string, row?: number, column?: string) {
    open({ sheet: sheets.find((known) => known === name) ?? view.sheet, row, column });
  }

  /** Whoever has settled an issue goes on with the next. */
  function goBack() {
    const target = opener.current?.isConnected ? opener.current : issuesHeading.current;
    if (target instanceof HTMLElement) target.focus();
  }

  return (
    <>
      <EngineeringImportReview {...props} />
      <OutcomeBanner success={success} failure={failure} onClose={forgetOutcome} />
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
      />
    </>
  );
}
